/*
 * Shows a player's name, head, ring and badge, a talk bubble, and a sign for the computer playing
 * in his place. TitleCard does the work for both sides: who_ is put into the names of the symbols,
 * and newBubble() lets each side choose its bubble. Taps go out as events, and so does the end of
 * a bubble, however it came about.
 */
#include "game/match/titles/title_card.h"

#include "engine/core/app.h"
#include "game/frame/action.h"
#include "game/frame/data.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/general/talk_bubble.h"
#include "game/rules/first_cue.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"

namespace {
constexpr double headScale = 0.5;
} // namespace

// A head that nods while the computer plays for somebody, and looks about while it waits.
class Action_AIAutoTurn : public GameAction {
  public:
    explicit Action_AIAutoTurn(gameui::UIBase& father) : GameAction("ani_aiTrusteeship", father) {}

    void setAIAuto(bool flag) {
        // Setting the same flag again doesn't restart the motion.
        if (std::exchange(isAuto_, flag) == flag) return;
        if (flag)
            playAction("act_ai_in", [this] { setAIState(isOwnTurn_); });
        else
            playAction("act_ai_out", [this] { hide(); });
    }
    // The turn is remembered even while the computer doesn't play. While waiting, one of four
    // motions is drawn at random, and its end calls this again for the next; that chain stops once
    // isAuto_ is false.
    void setAIState(bool isOwnTurn) {
        isOwnTurn_ = isOwnTurn;
        if (!isAuto_) return;
        if (isOwnTurn) return repeatAction("act_ai_start");
        playAction("act_ai_stay_" + std::to_string(static_cast<int>(app().random.whole(1, 4))),
                   [this] { setAIState(false); });
    }

  private:
    bool isAuto_ = false, isOwnTurn_ = false;
};

// who_ has to be declared before auto_, whose place is found through part(), which reads it.
TitleCard::TitleCard(const char* who, gameui::UIBase& father)
    : GameWidget(std::string("unit_") + who, father), who_(who),
      auto_(make<Action_AIAutoTurn>(part("cont_", "_aiTrusteeship"))) {
    listen({{"btn_" + who_ + "_info_evTapped", [this] { evInfo(); }},
            {"btn_" + who_ + "_ring_evTapped", [this] { evRingTalk(); }}});
    gameui::UIBase& ring = part("cut_", "_ring");
    ring.getNode()->setScissor(ring.getLocalRect());
}

void TitleCard::setInfo(const Value& player) {
    get<gameui::Label>("txt_" + who_ + "_name").setPlainText(player["nickname"].text());
    if (const Value& level = player["vipLv"]; !level.isNothing())
        showPicture(part("cont_", "_icon_vip"), Net_vipSystem::getSmallVipIconByLv(level));
    setHead(player["head"], player["headImgUrl"]);
}

void TitleCard::setHead(const Value& id, const Value& url) {
    Config_head::getHeadData(id, url).createIcon(part("cont_", "_head_icon"), headScale);
}

void TitleCard::setRingByID(const std::string& id) {
    // An empty id stands for the plain ring.
    const Value& ring = GameConfig::readDataByID(id.empty() ? plainRing : id);
    showPicture(part("cont_", "_ring"), ring["textureData"]["icon"]);
    part("btn_", "_ring").show();
}

void TitleCard::talkShow(const Value& tips, double seconds) {
    talkRemove();
    bubble_ = newBubble();
    bubble_->showTips(tips, seconds, [this] { talkRemove(); });
}

void TitleCard::talkRemove() {
    // Taken out of bubble_ first: a second call then does nothing, and handlers of evTalkEnd find
    // testTalkIsOver() true. The local pointer keeps the bubble alive even when its own end has
    // called this.
    const auto bubble = std::exchange(bubble_, nullptr);
    if (!bubble) return;
    bubble->remove();
    evTalkEnd();
}

void TitleCard::setAIAuto(bool flag) {
    auto_->setAIAuto(flag);
}

void TitleCard::setAIState(bool isOwnTurn) {
    auto_->setAIState(isOwnTurn);
}

Widget_titlePlayer::Widget_titlePlayer(gameui::UIBase& father) : TitleCard("titlePlayer", father) {
    // The event brings only the id; the address of the picture is read from the user's data.
    on(userInfo().evHead, [this](const std::string& id) { setHead(id, userInfo().get("headImgUrl")); });
}

std::shared_ptr<TalkBubble> Widget_titlePlayer::newBubble() {
    return make<Widget_talkPlayer>(get("cont_titlePlayer_talkPlayer"));
}

std::shared_ptr<TalkBubble> Widget_titleEnemy::newBubble() {
    auto bubble = make<Widget_talkEnemy>(get("cont_titleEnemy_talkEnemy"));
    bubble->leaveMiddleFree();
    return bubble;
}
