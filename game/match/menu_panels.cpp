/*
 * Builds two panels of the match's menu. The option panel reads the saved switches and writes each
 * change back; the talk panel scrolls through packs and fills a list of phrase buttons for the one
 * it stops at. Taps leave as events, and whether a phrase can be tapped depends on isOwned_ and
 * isSilent_ together.
 */
#include "game/match/menu_panels.h"

#include "game/base/cache.h"
#include "game/frame/audio.h"
#include "game/general/circle_list.h"
#include "game/general/config_talk.h"

#include <algorithm>

using gameui::Button;
using gameui::Label;

namespace {
constexpr double silenceTime = 5;
constexpr double packHeight = 45;

// Saves the choice, which the next option panel reads when it is built, and applies it at once.
void setSwitch(const char* key, bool isOn) {
    cache::saveValueWithKey("option", key, isOn);
    GameAudio::applySwitches();
}

class Widget_talkPack : public GameWidget {
  public:
    Widget_talkPack(gameui::UIBase& father, const std::string& id) : GameWidget("slt_talkPack", father) {
        get<Label>("txt_talkPack").setText(Config_talk::getTalkPackData(id)["basicData"]["name"].text());
    }
};
} // namespace

Widget_menuOption::Widget_menuOption(gameui::UIBase& father) : GameWidget("unit_menuOption", father) {
    const Value option = cache::getData("option");
    for (const char* key : {"sound", "music"}) {
        const std::string box = std::string("ckb_menuOption_") + key;
        // A switch that was never saved counts as on.
        get<gameui::Switch>(box).setState(option[key].isNothing() || option[key].truth());
        // The listeners keep only the pointer, which is enough: it points to a literal that
        // outlives the loop.
        listen({{box + "_evOn", [key] { setSwitch(key, true); }},
                {box + "_evOff", [key] { setSwitch(key, false); }}});
    }
    listen({{"btn_menuOption_exit_evTapped", [this] { evExitGame(); }}});
}

void Widget_menuOption::setExitBtnState(bool isEnabled) {
    get<Button>("btn_menuOption_exit").setEnabled(isEnabled);
}

class Widget_menuTalk::TalkBtn : public GameWidget {
  public:
    TalkBtn(gameui::UIBase& father, const std::string& phrase) : GameWidget("slt_talkBtn", father) {
        get<Label>("txt_talkBtn_name").setText(Config_talk::getSoundData(phrase)["basicData"]["name"].text());
        listen({{"btn_talkBtn_evTapped", [this, phrase] { evTalk(phrase); }}});
    }

    Event<const std::string&> evTalk;
    void setTalkState(bool isEnabled) { get<Button>("btn_talkBtn").setEnabled(isEnabled); }
};

Widget_menuTalk::Widget_menuTalk(gameui::UIBase& father, const std::vector<std::string>& ownedPacks)
    : GameWidget("unit_menuTalk", father), ownedPacks_(ownedPacks) {
    gameui::UIBase& place = get("cont_menuTalk_slt_talkPack");
    const auto create = [this, &place](int pack) {
        return make<Widget_talkPack>(place, packAt(pack))->rootNode().getNode();
    };
    const int count = Config_talk::getTalkPackIDList().size();
    packs_ = make<TestCircleList>(place, get("slide_menuTalk_talkPack"), count, create,
                                  TestCircleList::Settings{packHeight, TestCircleList::Axis::y, 0.1, 0.1});
    on(packs_->evMoveEnd, [this](int pack) { showPack(pack); });
    // Places count from 1, as packAt expects, while the start position is one less: the third pack
    // starts at 2. Without a pack of their own the player sees the first.
    const int first = ownedPacks.empty() ? 1 : Config_talk::getTalkPackIdx(ownedPacks[0]);
    packs_->setStartPosition(first - 1);
    showPack(first);
}

std::string Widget_menuTalk::packAt(int place) const {
    return Config_talk::getTalkPackIDList()[place][1].text();
}

void Widget_menuTalk::showPack(int place) {
    const std::string pack = packAt(place);
    isOwned_ = std::find(ownedPacks_.begin(), ownedPacks_.end(), pack) != ownedPacks_.end();
    const Value& phrases = Config_talk::getTalkPackData(pack)["talkData"];
    // The old pack's buttons must go before the new ones are added, or setButtons would go on
    // switching them.
    buttons_.clear();
    get<gameui::ListViewPanel2>("ver_menuTalk_slt_talkBtn")
        .fill(phrases, [this](gameui::UIBase& father, const Value& phrase) {
            const auto button = make<TalkBtn>(father, phrase.text());
            on(button->evTalk, [this](const std::string& said) { evTalk(said); });
            return buttons_.emplace_back(button);
        });
    // New buttons need their state as well, so changing packs doesn't end a silence.
    setButtons();
}

void Widget_menuTalk::setButtons() {
    for (const auto& button : buttons_) button->setTalkState(isOwned_ && !isSilent_);
}

void Widget_menuTalk::slient() {
    isSilent_ = true;
    setButtons();
    // A further call starts the time anew: silenced at 0 and again at 3 seconds, the buttons
    // return at 8.
    silence_.cancel();
    silence_ = rtAgent->after(silenceTime, [this] {
        isSilent_ = false;
        setButtons();
    });
}
