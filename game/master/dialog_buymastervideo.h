// The master offers to show the ideal shot: of this level, or of the whole city.
#pragma once

#include "game/frame/audio.h"
#include "game/frame/dialog.h"

class Dialog_buyMasterVideo : public GameDialog {
  public:
    explicit Dialog_buyMasterVideo(const std::string& levelId);

    // This level's. The dialog stays open until it is bought.
    Event<> evBuy;

  private:
    void speak();
    void showPrices(const std::string& levelId);
    void onShown() override;
    void release() override;

    std::string words_; // the file of what he says
    OnceSound voice_;
};

// All films of the level's city were paid for at once: each is bought without a question.
bool isPackBought(const std::string& levelId);
// And this one hasn't been looked at.
bool isPackUnused(const std::string& levelId);
