/*
 * Shows the phone-fee sessions as cards in a carousel, with a panel about the selected one. The
 * layer builds a card for each position, passes taps on to its owner, and moves the panel to the
 * new session before it reports a selection. Rank entries and entry counts come from outside,
 * through the panel's setters and showEntries. The player's entry also names the running board,
 * which the panel remembers for its rank button. create has to run before infoWidget or
 * showEntries are of use.
 */
#include "game/grand/layer_phonefeelist.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/session/net_vipsystem.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr double dotTravel = 48;
constexpr const char* noBoard = "err"; // in place of the board that runs
// Half the room of a card that stands beside the lamp: of its words, and of all with its shadow.
constexpr double halfWords = 141, halfCard = 160;

void showHead(gameui::UIBase& place, const Value& info) {
    Config_head::getHeadData(info["head"], info["headImgUrl"]).createIcon(place);
}
} // namespace

// A card of the carousel. It holds only a reference to the session's rules, so the session must
// outlive the card.
class Widget_phoneFeeReadySession : public Widget_contestSession {
  public:
    Widget_phoneFeeReadySession(gameui::UIBase& father, const PhoneFeeSession& session)
        : Widget_contestSession("slt_mainPhonefee", "btn_mainPhonefee_start", father), rules_(session.rules) {
        showPicture(get("cont_mainPhonefee_title"), session.titleIcon);
        showPicture(get("cont_mainPhonefee_icon"), session.icon);
        get<Label>("txt_mainPhonefee_desc").setText(session.rewardDesc);
    }

    // Exactly one of three is seen: the closed notice, the price, or the free entry. An open
    // session whose fee after `used` entries is 0 shows the free one, a fee of 500 the price.
    void showEntry(int used) {
        const int fee = rules_.feeAfter(used);
        get("txt_mainPhonefee_desc_2").setVisible(!rules_.isOpen);
        get("area_mainPhonefee_pirce").setVisible(rules_.isOpen && fee > 0);
        get("txt_mainPhonefee_desc_1").setVisible(rules_.isOpen && fee == 0);
        get<Label>("fnt_mainPhonefee_number_1").setText(format("%'d", {fee}));
        // More entries than free ones would count below zero: with 2 free and 3 used this starts
        // with 0, not -1.
        get<Label>("fnt_mainPhonefee_number_2")
            .setText(std::to_string(std::max(0, rules_.freeFrequency - used)) + "/2");
    }

  private:
    const PhoneFeeRules& rules_;
};

// The label's text is read before anything is written to it, because it serves as the pattern for
// the leader's points from then on.
Widget_phoneFeeInfo::Widget_phoneFeeInfo(gameui::UIBase& father, const PhoneFeeSession& session)
    : GameWidget("unit_mainPhonefee_info", father), session_(&session),
      points_(get<Label>("txt_mainPhonefee_info_number").getText()) {
    // Both handlers read the members when tapped, so a change of session needs no new listeners.
    listen({{"btn_mainPhonefee_info_rank_evTapped", [this] { evRank(*session_, rankIndex_); }},
            {"btn_mainPhonefee_info_rule_evTapped", [this] { evRule(*session_); }}});
    update(session);
}

// Sessions are told apart by address, and only the pointer is kept. Another session forgets the
// remembered board, so that evRank can't pair it with a board of the former one; updating with the
// same session keeps it.
void Widget_phoneFeeInfo::update(const PhoneFeeSession& session) {
    if (std::exchange(session_, &session) != &session) rankIndex_.clear();
    get("spi_mainPhonefee_info").setVisible(!session.rules.isOpen);
    get("area_mainPhonefee_info").setVisible(session.rules.isOpen);
    showPicture(get("cont_mainPhonefee_info_title"), session.titleIcon);
}

void Widget_phoneFeeInfo::setFirstRankInfo(const Value& entry) {
    const bool isThere = entry.isTable();
    get("area_mainPhonefee_info_1").setVisible(isThere);
    get("txt_mainPhonefee_info_number").setVisible(isThere);
    get("spi_mainPhonefee_head_icon").setVisible(!isThere);
    get("cont_mainPhonefee_info_vip").setVisible(isThere);
    Label& name = get<Label>("txt_mainPhonefee_info_name");
    // Nobody leads yet, so the fields of an entry must not be read; the parts that would show them
    // are hidden above.
    if (!isThere) return name.setText("${PHONEFEE_NOBODY}");
    const Value& info = entry["info"];
    showHead(get("cont_mainPhonefee_info_head_1"), info);
    showPicture(get("cont_mainPhonefee_info_vip"), Net_vipSystem::getSmallVipIconByLv(info["vipLv"]));
    // A nickname is a player's own text, so it is set as plain text, unlike the text key above.
    name.setPlainText(info["nickname"].text());
    // Formatting starts from the kept pattern, not from the label's present text, which already
    // holds the last number.
    get<Label>("txt_mainPhonefee_info_number").setText(format(points_, {entry["rankValue"].number()}));
}

void Widget_phoneFeeInfo::setPlayerRankInfo(const Value& entry) {
    showHead(get("cont_mainPhonefee_info_head_2"), entry["info"]);
    // Places count from 1. An index below that, such as the fallback -1, reads as not ranked.
    const int place = entry["index"].whole(-1);
    get<Label>("txt_mainPhonefee_info_desc_1")
        .setText(place < 1 ? "${PHONEFEE_NOT_RANKED}" : std::to_string(place));
    get<Label>("txt_mainPhonefee_info_number_1")
        .setText("${PHONEFEE_SCORE}" + format("%'d", {entry["rankValue"].number()}));
    showTime(entry["settleId"].text());
}

// Chooses between the opening hours and the period of the running board. The id comes with the
// player's rank entry, so the time changes only when setPlayerRankInfo is called.
void Widget_phoneFeeInfo::showTime(const std::string& settleId) {
    const bool isClosed = settleId == noBoard;
    get("txt_mainPhonefee_info_time").setVisible(!isClosed);
    get("txt_mainPhonefee_info_time_1").setVisible(isClosed);
    get("spi_mainPhonefee_info_close").setVisible(isClosed);
    const PhoneFeeRules& rules = session_->rules;
    // A start of 10 and an end of 22 read "10:00-22:00". The remembered board stays, so the rank
    // button still leads to the last one shown.
    if (isClosed)
        return get<Label>("txt_mainPhonefee_info_time_1")
            .setText("${PHONEFEE_OPEN}" + format("%d:00-%d:00", {rules.startTime, rules.endTime}));
    const auto found = rules.rankTime.find(settleId);
    // An id the rules don't list changes neither the period's text nor the remembered board.
    if (found == rules.rankTime.end()) return;
    rankIndex_ = settleId;
    get<Label>("txt_mainPhonefee_info_time")
        .setText(format("${PHONEFEE_PERIOD}", {found->second.first, found->second.second}));
}

Layer_phoneFeeList::Layer_phoneFeeList(const gameui::Symbols& symbols)
    : GameObject(symbols["cont_mainPhonefee"].getRtAgent()), symbols_(symbols),
      action_(make<GameAction>("layer_mainPhonefee", symbols)) {}

void Layer_phoneFeeList::create(int current) {
    const double half = symbols_["area_mainPhonefee"].getSize().width / 2;
    SessionCarousel::Cards cards;
    for (int position = 1; position <= Config_phoneFee::shown(); ++position) {
        sessions_.push_back(
            make<Widget_phoneFeeReadySession>(symbols_["cont_mainPhonefee"], Config_phoneFee::at(position)));
        // The next cards are seen whole, or not at all: no word is cut.
        const Size card = sessions_.back()->getSize();
        // With half the room at 420, a card 300 wide falls short of 300 + 141 = 441 and becomes
        // 420 + 160 = 580 wide. With half at 450 it keeps its 300.
        if (half < card.width + halfWords) sessions_.back()->setSize(half + halfCard, card.height);
        cards.push_back(sessions_.back());
    }
    carousel_ =
        make<SessionCarousel>(symbols_["area_mainPhonefee"], symbols_["cont_mainPhonefee"], std::move(cards),
                              symbols_["spi_mainPhonefee_page_point"], dotTravel, current);
    // The panel asks the carousel for its position instead of using the argument, so that card and
    // panel agree from the start.
    info_ = make<Widget_phoneFeeInfo>(symbols_["cont_mainPhonefee_info"],
                                      Config_phoneFee::at(carousel_->current()));
    on(carousel_->evStart, [this](int session) { evStart(session); });
    on(carousel_->evSelect, [this](int session) {
        // The panel changes first: whoever hears evSelect may fill it at once, and must find the
        // new session in it.
        info_->update(Config_phoneFee::at(session));
        evSelect(session);
        action_->playAction("act_mainPhonefee_info_in");
    });
}

void Layer_phoneFeeList::showEntries(const std::map<std::string, int>& used) {
    for (size_t i = 0; i < sessions_.size(); ++i) {
        // The vector counts from 0 and positions from 1, so card 0 belongs to position 1. An id
        // missing from the map counts as no entries today.
        const auto entries = used.find(Config_phoneFee::at(static_cast<int>(i) + 1).id);
        sessions_[i]->showEntry(entries == used.end() ? 0 : entries->second);
    }
}

void Layer_phoneFeeList::enter() {
    symbols_["CSD_mainPhonefee"].show();
    action_->playAction("act_mainPhonefee_in");
}

void Layer_phoneFeeList::leave() {
    action_->playAction("act_mainPhonefee_out", [this](bool played) {
        // Hidden only if the action reports that it was played. Hiding regardless could blank a
        // layer that enter has shown again in the meantime.
        if (played) symbols_["CSD_mainPhonefee"].hide();
    });
}
