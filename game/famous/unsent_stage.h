// Stages that were played to their end while the server didn't answer: their shots are kept until it has them.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>

namespace unsentStage {
void keep(const std::string& stageId, const Value& shots);
void forget(const std::string& stageId);
// Whether that answer is the server's last word on a record: it has taken it, or nobody can have played like that. All
// other errors pass, and the record may be sent again.
bool isJudged(const Value& error);
// Sends what an earlier evening has left, silently. Told when the player has come on by that.
void send(std::function<void()> passed);
} // namespace unsentStage
