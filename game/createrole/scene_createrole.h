// A new player gives the role a name, or takes the first cue.
#pragma once

#include "engine/core/value.h"
#include "engine/host/textview.h"
#include "framework/touch/tree.h"
#include "game/cueshow/action_newcueshow.h"
#include "game/frame/functions.h"
#include "game/frame/game_view.h"
#include "game/general/circle_list.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

class Action_guideGeneral;
class Widget_newCueDesc;
class Widget_newCueProperty;

class Scene_createrole : public GameScene {
  public:
    Scene_createrole();

    // The host comes in and asks for a name, and calls back when she has; or the first cues lie there.
    void initSurface(bool naming, std::function<void()> asked = nullptr);

    // What is wrong with the name; an empty text takes the last one away.
    void setTipsInfo(const std::string& text);

    Event<const std::string&> evTyped; // a name that isn't finished
    Event<std::string> evEnsureNickname;

    // The first cues, beginning with that one. Arrows and strokes across it lead to others.
    void initCues(const CuePtr& cue);
    void changeCue(const CuePtr& cue);
    // Moves the lit dot on by so many places; one that runs out at an end comes in at the other.
    void changeDotPos(int places);
    void initEquipBtn();
    // The first cities, each with the voice that comes from it, in place of who made the cue.
    void initCitys();
    int getCurCity() const { return citys_ ? citys_->getSelected() : 1; }
    // From the whole cue to its parts, or back.
    void changeStep(int from, int to);
    // The host says a phrase.
    void talk(const Value& phrase);
    Event<> evNextCue, evLastCue;
    Event<> evSeeEquip, evLast; // nearer, to the parts; back again
    Event<> evTalk;
    Event<std::string> evTalkPack; // the voice of the city in the middle
    Event<> evEnter;               // the player has seen enough

  private:
    void release() override;
    void proposeName();
    void stepBtnShowOrHide(int step);
    void showTalkPack();
    void changeCityDot();
    void setCue(const CuePtr& cue);
    void rest();
    void showProperty(bool property);
    void selectPart(int position);
    void movePart();
    void seeParts(std::function<void()> seen);
    void leaveParts(std::function<void()> left);

    std::shared_ptr<GameAction> naming_, action_;
    TextViewPtr field_;
    std::optional<TextCover> fieldComes_; // until the player can write in it

    CuePtr cue_;
    std::shared_ptr<Action_newCueShow> cueShow_;
    std::shared_ptr<Widget_newCueProperty> property_;
    std::shared_ptr<Widget_newCueDesc> desc_, descOfParts_;
    std::shared_ptr<Action_guideGeneral> host_;
    std::optional<publicFuncs::addSwitch> equipBtns_;
    int part_ = 0, chosen_ = 0;     // the part that is open, and the one that the player wants to see
    bool isMoving_ = false;         // from one to the other
    std::function<void()> arrived_; // what waits for it
    double strokeFrom_ = 0;
    double dot_ = 0; // where the lit one belongs
    Handle dotMoving_;
    ui::TouchLock dotLock_, stepLock_;
    std::shared_ptr<TestCircleList> citys_;
    Handle cityDotMoving_;
};
