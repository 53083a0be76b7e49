/*
 * Takes a typed or a made-up name, checks it here and sends it in one of three ways. `confirm`
 * ends in `refuse` or `send`, and the server's answer in `refuse` or in closing. The check and the
 * server both give their verdicts as codes in text, so one table of tips serves both. `refused_`
 * remembers the verdict whose tip is on view, and `isAsking_` holds back a second request until
 * the first is answered.
 */
#include "game/player/dialog_setnickname.h"

#include "engine/core/app.h"
#include "engine/core/number.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "game/base/text_view.h"
#include "game/rules/nickname.h"
#include "game/rules/prices.h"
#include "game/session/net_profile.h"
#include "game/session/net_props.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* renameCard = "renameCard";
constexpr const char* same = "same"; // as it is now: no verdict of the check

// What is wrong with a name, by the code that the check or the server gives. What isn't here shows nothing: the
// player has seen the server's own tip.
const char* tipsTextIdx(const std::string& code) {
    constexpr int cardTooOften = 310207;
    constexpr std::pair<int, const char*> texts[] = {{nickname::taken, "${CREATE_NAME_TAKEN}"},
                                                     {nickname::badCharacter, "${CREATE_NAME_LETTERS}"},
                                                     {nickname::tooLong, "${CREATE_NAME_LONG}"},
                                                     {nickname::empty, "${CREATE_NAME_EMPTY}"},
                                                     {nickname::tooExpensive, "${NAME_POOR}"},
                                                     {nickname::tooOften, "${NAME_SOON}"},
                                                     {cardTooOften, "${NAME_SOON}"}};
    // The verdicts are text, so the numbers are turned into text to compare: 310207 matches
    // "310207".
    for (const auto& [known, text] : texts)
        if (code == std::to_string(known)) return text;
    // An unknown code gives an empty text, which also clears the tip that stood there before.
    return code == same ? "${NAME_SAME}" : "";
}
} // namespace

std::string Config_randomNickName::makeName() {
    std::string name;
    // Each rule is the name of a word list. One word is drawn from each list, counting from 1 to
    // its size, and the words are joined in the rules' order with nothing between them.
    for (const Value& list : getRandomRuleList().table()->list()) {
        const Value& words = getNickNameList()[list.text()];
        name += textkeys::replace(words[static_cast<int>(app().random.whole(1, words.size()))].text());
    }
    return name;
}

Dialog_setNickName::Dialog_setNickName(bool isFirst)
    : GameDialog("pop_createName", {"createName_in", "createName_out"}), isFirst_(isFirst) {
    listen({{"btn_createName_confirm_evTapped", [this] { confirm(); }},
            {"btn_createName_exit_evTapped", [this] { dialogHide(); }},
            {"btn_createName_close_evTapped", [this] { dialogHide(); }},
            {"btn_createName_icon_2_evTapped", [this] {
                 // The old tip was about the name that is now replaced. `field_` is null until the
                 // dialog is shown and after it begins to hide, hence the test.
                 setTipsInfo("");
                 if (field_) field_->setText(Config_randomNickName::makeName());
             }}});
    get("btn_createName_close").setVisible(!isFirst);
    showPrice();
    setTipsInfo(isFirst ? "${NAME_FIRST}" : "");
}

void Dialog_setNickName::showPrice() {
    // A first name counts as having no cards, and both price lines stay hidden. Otherwise two
    // cards show the card line with 2, and no card shows the price in its stead.
    const int cards = isFirst_ ? 0 : net<Net_props>().getPropsCount(renameCard);
    const auto fill = [this](const char* name, int number, bool visible) {
        auto& text = get<gameui::Label>(name);
        // The label's own text is the pattern and is overwritten by the result, so each label can
        // be filled only once.
        text.setText(format(text.getText(), {number}));
        text.setVisible(visible);
    };
    fill("txt_createName_title_desc_renameCard", cards, cards > 0);
    fill("txt_createName_desc_2", servicePrice(services::newName).at(1).second, !isFirst_ && cards == 0);
    get("txt_createName_desc_renameCard").setVisible(cards > 0);
    get("txt_createName_title_desc_2").setVisible(!isFirst_ && cards == 0);
}

void Dialog_setNickName::setTipsInfo(const std::string& text) {
    get<gameui::Label>("txt_createName_title_desc_1").setText(text);
}

void Dialog_setNickName::onShown() {
    field_ = displayTextView(*get("nod_createName_name").getNode(), 400, 64, 28);
    field_->setHint(textkeys::replace("${CREATE_RULE}"));
    // The tip stays while the name still earns the same verdict: one that is too long keeps its
    // tip until it is short enough. After `same`, which the check doesn't give, the first change
    // clears it.
    whileTyping(rtAgent, field_, [this](const std::string& name) {
        if (!refused_.empty() && limitString(name) != refused_) setTipsInfo("");
    });
}

void Dialog_setNickName::closeField() {
    // Both `onHiding` and `release` come here; the field is let go before it is removed, so the
    // second call finds nothing to do.
    if (const TextViewPtr gone = std::exchange(field_, nullptr)) gone->remove();
}

void Dialog_setNickName::release() {
    closeField();
    GameDialog::release();
}

void Dialog_setNickName::confirm() {
    const std::string name = typedIn(field_), verdict = limitString(name);
    if (verdict != std::to_string(nickname::good)) return refuse(verdict);
    // A first name isn't compared with the present one, so the player may keep what is there.
    if (!isFirst_ && name == userInfo().getNickname()) return refuse(same);
    // The flag is set and its old value tested in one step; taps during a request are dropped.
    if (!std::exchange(isAsking_, true)) send(name);
}

void Dialog_setNickName::refuse(const std::string& verdict) {
    setTipsInfo(tipsTextIdx(refused_ = verdict));
}

void Dialog_setNickName::send(const std::string& name) {
    const auto done = bound([this](const Value& error, const Value&) { answered(error); });
    // The cards are counted anew at this moment. A card is used if there is one, and only without
    // any is the name reset for its price.
    if (isFirst_)
        net<Net_profile>().setNickname(name, done);
    else if (net<Net_props>().getPropsCount(renameCard) > 0)
        net<Net_props>().useProps(Value::of({{"indexType", renameCard}, {"index", 0}, {"nickname", name}}),
                                  done);
    else
        net<Net_profile>().resetNickname(name, done);
}

void Dialog_setNickName::answered(const Value& error) {
    // Cleared before the error is looked at, so that a refused name can be followed by another
    // try.
    isAsking_ = false;
    if (error.truth()) return refuse(written(error));
    reportRole(RoleMoment::renamed);
    dialogHide();
}
