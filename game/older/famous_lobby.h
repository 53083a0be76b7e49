// The older campaign's map: the sixteen levels of a city, the box that they fill, and three lights for those before it.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/logic.h"
#include "game/older/famous_model.h"
#include "game/player/ready_scene.h"

#include <array>
#include <memory>
#include <vector>

class Action_famousBox;
class Action_famousBoxBar;
class Action_famousBoxLight;
class BallRow;
class GameAction;
class Logic_generalCitys;

namespace older {
class Widget_famousLevel : public GameWidget {
  public:
    enum class State { passed, selected, locked };

    Widget_famousLevel(gameui::UIBase& father, int level);

    void setState(State state);
    void showScore(double score); // in place of its number, until the next state
    Event<> evSelect;

  private:
    const int level_;
    std::shared_ptr<GameAction> light_;
};

class Scene_famousReady : public ReadyScene {
  public:
    Scene_famousReady();

    const std::shared_ptr<Logic_generalCitys> citysLogic;
    const std::shared_ptr<BallRow> lifeGroups;
    const std::shared_ptr<Action_famousBoxBar> boxBarAction;
    const std::shared_ptr<Action_famousBox> boxAction;
    std::array<std::shared_ptr<Action_famousBoxLight>, 3> boxLightGroups;
    std::vector<std::shared_ptr<Widget_famousLevel>> levelGroups;

    Event<int> evLevel;
    Event<> evGetBox, evReset;

    void setResetState(bool canReset);
    void setLevelPosition(int level);
    void initBoxLight(int count);

  private:
    void levelOrInfoShow(bool isInfo);

    std::shared_ptr<GameAction> resetFXAction_;
};

// What a box shows of itself.
struct BoxLook {
    int level = 0;
    double part = 0; // of the way to the next one
};

// The lobby over either model. Opened with true when a level was just won: then its points flow into the box.
class FamousLobby : public Logic {
  public:
    void start(const Args& args) override;

  protected:
    virtual FamousRequests& campaign() = 0;
    virtual const char* key() const = 0;
    virtual int city() = 0;
    virtual void setCity(int city) = 0;
    virtual int level() = 0;
    virtual BoxState boxState() = 0;
    virtual const std::string& boxId() = 0;
    virtual BoxLook box(double missing) = 0; // as it was so many points ago
    virtual bool needsLife() { return true; }
    // A box of the highest level stays, and shakes once it is empty; all others go.
    virtual bool keepsFullBox() { return false; }

  private:
    void fill();
    void showLevels();
    void showBox(const BoxLook& look);
    void setBoxState();
    void grow();
    void gather(size_t light);

    void select(int level);
    void enter();
    void moreLives();
    void openBox();
    void showRewards(const Value& rewards, bool isFull);
    void askReset();
    bool isWaiting() { return boxState() != BoxState::undone; }

    std::shared_ptr<Scene_famousReady> scene_;
    Handle growth_;
    ui::TouchLock lock_;
};

// "olderFamous"
class Logic_famousReady : public FamousLobby {
    FamousRequests& campaign() override { return net<Net_famous>(); }
    const char* key() const override { return "olderFamous"; }
    int city() override { return net<Net_famous>().getCurCity(); }
    void setCity(int city) override { net<Net_famous>().setCurCity(city); }
    int level() override { return net<Net_famous>().getCurLevel(); }
    BoxState boxState() override { return net<Net_famous>().checkIsCanGetBox(); }
    const std::string& boxId() override { return net<Net_famous>().getCurBoxID(); }
    BoxLook box(double missing) override;
};

// "olderFamousTest"
class Logic_famousReadyTest : public FamousLobby {
    FamousRequests& campaign() override { return net<Net_famousTest>(); }
    const char* key() const override { return "olderFamousTest"; }
    int city() override { return net<Net_famousTest>().getLevelData().curCity; }
    void setCity(int city) override { net<Net_famousTest>().setCurCity(city); }
    int level() override { return net<Net_famousTest>().getLevelData().curLevel(); }
    BoxState boxState() override { return net<Net_famousTest>().getLevelData().boxState(); }
    const std::string& boxId() override;
    BoxLook box(double missing) override;
    bool needsLife() override { return level() % FamousBox::ofBox != 0; } // puzzles cost none
    bool keepsFullBox() override { return true; }
};
} // namespace older
