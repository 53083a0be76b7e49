// The testers' requests as a wall of buttons. Key G shows and hides it, over whatever is there.
#pragma once

#include "engine/core/removable.h"
#include "engine/view/stage.h"
#include "game/testers/test_net.h"

class GmPanel : public Removable {
  public:
    GmPanel();

  protected:
    void onRemove() override;

  private:
    void addButton(size_t place, const std::string& label, std::function<void()> tapped);
    void send(const TestOrder& order);

    const StagePtr stage_;
    const NodePtr root_;
};

// One is open, or none.
void toggleGmPanel();
