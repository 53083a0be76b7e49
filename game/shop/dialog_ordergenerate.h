// An order is on its way to the store.
#pragma once

#include "game/frame/dialog.h"

class Dialog_orderGenerate : public GameDialog {
  public:
    Dialog_orderGenerate()
        : GameDialog("pop_orderGenerate", {"act_oderGenerate_in", "act_oderGenerate_out", "act_oderGenerate_stay"}) {}
};
