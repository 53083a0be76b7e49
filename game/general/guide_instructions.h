// Something explained in pictures, page by page. It can be closed on the last one.
#pragma once

#include "game/frame/dialog.h"

class Dialog_guideInstructions : public GameDialog {
  public:
    // The id of a guide whose record has pages.
    explicit Dialog_guideInstructions(const Args& args);

  private:
    void turnTo(int page);

    const Value& record_;
    const int pages_;
    int page_ = 1;
};
