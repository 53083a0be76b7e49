// Which pieces of a backpack were gained and not looked at since, by the server's numbers for them. Kept on
// this phone.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"

#include <cstdint>
#include <string>

class NewMarks : public Removable {
  public:
    explicit NewMarks(std::string cacheKey);

    bool isNew(int64_t index) const { return marks_.table()->get(Value(index)).truth(); }
    // Written once a frame, however many change in it; and by whoever ends before.
    void setIsNew(int64_t index, bool isNew);
    void save();

  private:
    std::string cacheKey_, folder_;
    Value marks_; // true by index
    bool isChanged_ = false;
};
