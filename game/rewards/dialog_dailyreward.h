// What the first visit of a day brings.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/dialog.h"

#include <functional>

// It only shows the amounts, by their currencies: whoever opens it books them.
class Dialog_dailyReward : public GameDialog {
  public:
    explicit Dialog_dailyReward(const Value& amounts);
    // {amounts}; those of the record when there are none.
    explicit Dialog_dailyReward(const Args& args);

    // Told with the amounts when the player has taken them and the closing clip has ended.
    Event<const Value&> evGet;
    Dialog_dailyReward& withGetReward(std::function<void(const Value& amounts)> taken);
    // The amounts that it will tell; what is shown stays.
    void setInfo(const Value& amounts) { setAnswer(amounts_ = amounts); }

  private:
    Value amounts_;
};
