/*
 * Marks lessons as learnt here before telling the server, and opens the pictures of a guide.
 */
#include "game/cue/cue_lessons.h"

#include "framework/log/log_manager.h"
#include "game/frame/by_key.h"
#include "game/general/config_guide.h"
#include "game/session/net_guide.h"
#include "game/session/user_info.h"

void finishLesson(const std::string& guideId, std::function<void()> reported) {
    userInfo().setFinishGuides(guideId);
    net<Net_guide>().finishGameGuide(
        guideId, [guideId, reported = std::move(reported)](const Value& error, const Value&) {
            // An error is only logged: the local mark stays, and reported still runs.
            if (error.truth()) print(Category::LOGIC, Level::ERROR, "guide ", guideId, ": ", error);
            if (reported) reported();
        });
}

void showInstructions(const std::string& guideId, std::function<void()> closed) {
    // closed is called at once when there are no pictures, so it must not be empty.
    if (!Config_guide::getGuideData(guideId)["textureData"]["icon"].isTable()) return closed();
    openDialog("Dialog_guideInstructions", {guideId}, std::move(closed));
}
