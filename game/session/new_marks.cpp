/*
 * Keeps the marks in memory and writes them to the cache on the next tick after a first change.
 */
#include "game/session/new_marks.h"

#include "engine/core/app.h"
#include "game/base/cache.h"

NewMarks::NewMarks(std::string cacheKey)
    : cacheKey_(std::move(cacheKey)), folder_(cache::getPath()), marks_(cache::getData(cacheKey_)) {}

void NewMarks::setIsNew(int64_t index, bool isNew) {
    if (this->isNew(index) == isNew) return;
    marks_.set(index, isNew ? Value(true) : Value());
    if (!std::exchange(isChanged_, true)) own(app().root()->nextTick(bound([this] { save(); })));
}

// Another player may have come meanwhile, who has marks of their own.
void NewMarks::save() {
    // The flag is cleared even if the folder has changed; those changes are then dropped.
    if (std::exchange(isChanged_, false) && folder_ == cache::getPath()) cache::saveData(cacheKey_, marks_);
}
