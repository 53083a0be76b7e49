/*
 * Fills the general dialogs from configuration records and reports the player's answers through
 * events. Dialog_pushTips is a passing message, Dialog_frameIcon a question whose text the
 * with-methods complete, Dialog_singleFrame a notice with one button, Dialog_frameInput a question
 * with a text field, and Dialog_rule a page of text or a picture. showServerErrors joins two of
 * them: it turns a server's error into a message or into a question about currency.
 */
#include "game/general/message_dialogs.h"

#include "engine/core/number.h"
#include "framework/gameui/list_panel.h"
#include "framework/gameui/plain_widgets.h"
#include "game/base/text_view.h"
#include "game/frame/game_net.h"
#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/widgets.h"

#include <algorithm>
#include <memory>

using gameui::Label;

// The newest toast that has not been released, or null. It owns nothing; release clears it, so it
// can't point to a dead dialog.
static Dialog_pushTips* lastToast = nullptr;

Dialog_pushTips::Dialog_pushTips(const Tip& tip)
    : GameDialog("pop_pushTips", {"frameError_in", "frameError_out"}) {
    coversFields = false;
    // The old toast leaves in its own clip while this one already comes in, so for a while both
    // exist.
    if (lastToast) lastToast->close();
    lastToast = this;
    fillTip(symbols(), "s9_pushTips_os", "txt_pushTips_content", tip, 46); // beside its icon
    listen({{"btn_pushTips_evTapped", [this] { close(); }}});
}

void Dialog_pushTips::onShown() {
    // The three seconds count from the moment it is shown, not from its construction.
    rtAgent->after(3, [this] { close(); });
}

void Dialog_pushTips::close() {
    dialogHide([this] { evClosed(); });
}

void Dialog_pushTips::release() {
    // A toast that was replaced is released after its follower has registered, and must not wipe
    // out that entry.
    if (lastToast == this) lastToast = nullptr;
    GameDialog::release();
}

Dialog_frameIcon::Dialog_frameIcon(const Value& record)
    : GameDialog("pop_frameIcon", {"frameIcon_in", "frameIcon_out"}), record_(record) {
    const Value &basic = record["basicData"], &pictures = record["textureData"];
    const Tip title = Tip::of(basic["tips"]);
    get("s9_frameIcon_os").setSize(title.width, title.height);
    get<Label>("txt_frameIcon_title").setText(title.text);
    get<Label>("txt_frameIcon_content").setText(basic["desc"].text());
    get<Label>("txt_frameIcon_vipDesc").setText(basic["privilege"].text());
    get("txt_frameIcon_vipDesc").setVisible(!basic["privilege"].text().empty());
    showPicture(get("cont_frameIcon_icon_exit"), pictures["button"], 1);
    showPicture(get("cont_frameIcon_icon_confirm"), pictures["button"], 2);
    showPicture(get("cont_frameIcon_icon"), pictures["icon"]);
    listen({{"btn_frameIcon_exit_evTapped", [this] { answer(false); }},
            {"btn_frameIcon_closd_evTapped", [this] { answer(false); }},
            {"btn_frameIcon_confirm_evTapped", [this] { answer(true); }}});
}

void Dialog_frameIcon::answer(bool confirmed) {
    // Listeners hear the answer after the leaving clip, so they can open the next dialog without
    // this one in the way.
    dialogHide([this, confirmed] { evClose(confirmed); });
}

Dialog_frameIcon& Dialog_frameIcon::write(const std::vector<FormatArg>& values) {
    // The pattern comes from the record again and not from the label, so of several calls the last
    // one wins, and whatever forGoods put in front is lost.
    get<Label>("txt_frameIcon_content").setText(format(record_["basicData"]["desc"].text(), values));
    return *this;
}

Dialog_frameIcon& Dialog_frameIcon::withPrice(const std::string& currency, double amount, double purse) {
    return write({amount, FormatArg::own(Config_dialog::getContentIdx(currency)), purse});
}

Dialog_frameIcon& Dialog_frameIcon::forGoods(const std::string& name) {
    auto& question = get<Label>("txt_frameIcon_content");
    // The name goes on a line before the text that stands there now. Call this after the methods
    // that write the text.
    question.setText("|cffffd978" + name + "|cffd5eaed\n" + question.getText());
    return *this;
}

// A record that sells something names its entry in the shop's list.
const Value& Dialog_frameIcon::prices() const {
    // The record's own price table comes first. Without one, the first entry of shopId leads to
    // the price in the shop's list; with neither, the result is no table.
    const Value &own = record_["basicData"]["price"], &ids = record_["linkData"]["shopId"];
    return own.isTable() || !ids.isTable() ? own
                                           : GameConfig::readData("global.shop")[ids[1][1].text()]["price"];
}

Dialog_frameIcon& Dialog_frameIcon::writePrice(int row, int last) {
    // A price row holds the currency at 1 and the amount at 2. The pattern gets the amount, the
    // currency's name and `last`, in this order.
    const Value& price = prices()[row];
    return write({price[2].number(), FormatArg::own(Config_dialog::getContentIdx(price[1].text())), last});
}

Dialog_frameIcon& Dialog_frameIcon::widthTimes(int times) {
    // Prices rise by row, and the last row holds for all further times: with four rows, 0 times
    // reads row 1, 2 times row 3 and 9 times row 4. The inner max keeps the upper bound from
    // falling below 1 when there are no rows, which std::clamp does not allow. The text still gets
    // the unclamped count.
    return writePrice(std::clamp(times + 1, 1, std::max(1, prices().size())), times);
}

Dialog_frameIcon& Dialog_frameIcon::withCity(int city) {
    // The city is both the row and the last value of the text. It isn't clamped, so it has to be a
    // row of the price table.
    return writePrice(city, city);
}
Dialog_frameIcon& Dialog_frameIcon::withFriendName(const std::string& nickname) {
    return write({nickname});
}
Dialog_frameIcon& Dialog_frameIcon::withRefreshCardCount(int count) {
    return write({count});
}
Dialog_frameIcon& Dialog_frameIcon::withAdvance(int chips, const std::array<int, 3>& points, int levels) {
    return write({chips, points[0], points[1], points[2], levels});
}

Dialog_frameIcon& Dialog_frameIcon::withVipFreeTimes(int times) {
    // With no free times left the question about the price stays. Otherwise this writes over it,
    // so it belongs after the call that wrote the price.
    if (times <= 0) return *this;
    get<Label>("txt_frameIcon_content").setText(format(record_["basicData"]["vipDesc"].text(), {times}));
    showPicture(get("cont_frameIcon_icon_confirm"), record_["textureData"]["button"], 3);
    return *this;
}

bool Dialog_frameIcon::isShopFreeTimes(int times) {
    // At 0 the text stays and the caller learns that nothing is free.
    if (times != 0) get<Label>("txt_frameIcon_content").setText(format("${SHOP_FREE_REFRESH}", {times}));
    return times != 0;
}

Dialog_frameIcon& Dialog_frameIcon::withPhoneNum(const std::string& number) {
    if (number.empty()) return *this;
    // The number takes the place of the icon; without a number the dialog keeps its usual look.
    hidePicture(get("cont_frameIcon_icon"));
    get<Label>("txt_frameIcon_phoneNum").setPlainText(number);
    get("txt_frameIcon_phoneNum").show();
    return *this;
}

Dialog_singleFrame::Dialog_singleFrame(const Value& record, bool isCancel)
    : GameDialog("pop_singleFrame", {"singleFrame_in", "singleFrame_out"}) {
    refreshContent(record, isCancel);
    // isCancel_ is read at the tap, since refreshContent may have changed it after construction,
    // and is then kept in the capture, so that a change during the leaving clip doesn't alter the
    // answer.
    const auto close = [this] { dialogHide([this, cancelled = isCancel_] { evClose(cancelled); }); };
    listen({{"btn_singleFrame_exit_evTapped", close}, {"btn_singleFrame_confirm_evTapped", close}});
}

void Dialog_singleFrame::refreshContent(const Value& record, bool isCancel) {
    // A countdown still running would write its seconds over the new title.
    ticks_.cancel();
    record_ = record;
    isCancel_ = isCancel;
    const Value &basic = record["basicData"], &pictures = record["textureData"];
    const Tip title = Tip::of(basic["tips"]);
    get("s9_singleFrame_os").setSize(title.width, title.height);
    get<Label>("txt_singleFrame_title").setText(title.text);
    get<Label>("txt_singleFrame_content").setText(basic["desc"].text());
    showPicture(get("cont_singleFrame_icon"), pictures["icon"]);
    showPicture(get("cont_singleFrame_icon_exit"), pictures["button"], 1);
    showPicture(get("cont_singleFrame_icon_confirm"), pictures["button"], 2);
    get("btn_singleFrame_exit").setVisible(isCancel);
    get("btn_singleFrame_confirm").setVisible(!isCancel);
}

void Dialog_singleFrame::withEnemyName(const std::string& nickname) {
    get<Label>("txt_singleFrame_content").setText(format(record_["basicData"]["desc"].text(), {nickname}));
}

void Dialog_singleFrame::setTitle(int seconds) {
    get<Label>("txt_singleFrame_title").setText(format(record_["basicData"]["tips"][1].text(), {seconds}));
}

void Dialog_singleFrame::countDown(int seconds) {
    ticks_.cancel();
    // Counts towards a moment on the server's clock, so `seconds` is turned into an end time
    // first.
    ticks_ = own(countDownTo(serverTime() + seconds, rtAgent, [this](int left) {
        // At zero the content changes before the title is written, because setTitle takes its
        // pattern from record_: the new record's title gets the 0. refreshContent also cancels
        // this countdown.
        if (left == 0) refreshContent(Config_dialog::getSingleDialogData("401007"));
        setTitle(left);
    }));
}

Dialog_frameInput::Dialog_frameInput(const Value& record, bool outsideCancels)
    : GameDialog("pop_frameInput", {"pop_phoneCard_in", "pop_phoneCard_out"}), record_(record) {
    const Value &basic = record["basicData"], &pictures = record["textureData"];
    get<Label>("txt_frameInput_1").setText(basic["desc"][1].text());
    get<Label>("txt_frameInput_2").setText(basic["desc"][2].text());
    showPicture(get("cont_frameInput_image"), pictures["icon1"]);
    showPicture(get("cont_frameInput_enterImage"), pictures["icon2"]);
    // Two button pictures give no and yes; with fewer, the one in the middle takes the first
    // picture and confirms.
    const bool two = pictures["button"]["sprite"].size() > 1;
    for (const char* name : {"btn_frameInput_no", "btn_frameInput_yes"}) get(name).setVisible(two);
    get("btn_frameInput_middle_yes").setVisible(!two);
    showPicture(get(two ? "cont_frameInput_no" : "cont_frameInput_middle_yes"), pictures["button"], 1);
    if (two) showPicture(get("cont_frameInput_yes"), pictures["button"], 2);

    // Confirming doesn't hide the dialog: the listener can check the text and answer with
    // setErrorTips, or close it. Cancelling hides it first and then reports an empty text.
    const auto confirm = [this] { evClose(true, typedIn(field_)); };
    const auto cancel = [this] { dialogHide([this] { evClose(false, ""); }); };
    listen({{"btn_frameInput_yes_evTapped", confirm},
            {"btn_frameInput_middle_yes_evTapped", confirm},
            {"btn_frameInput_no_evTapped", cancel},
            {"btn_frameInput_evTapped", [cancel, outsideCancels] {
                 if (outsideCancels) cancel();
             }}});
}

void Dialog_frameInput::onShown() {
    // The field is made when the dialog is shown; until then field_ is null.
    field_ = displayTextView(*get("cont_frameInput_enter").getNode(), 320, 64);
    field_->setHint(textkeys::replace(record_["basicData"]["hintText"].text()));
    field_->setFocus();
    whileTyping(rtAgent, field_, [this](const std::string&) { hideErrorTips(); });
}

void Dialog_frameInput::closeField() {
    // Emptying field_ first makes a second call harmless, such as the one from release after the
    // field was already closed.
    if (const TextViewPtr gone = std::exchange(field_, nullptr)) gone->remove();
}

void Dialog_frameInput::release() {
    closeField();
    GameDialog::release();
}

void Dialog_frameInput::setErrorTips(bool visible) {
    get<Label>("txt_frameInput_3").setText(visible ? record_["basicData"]["tips"][1].text() : "");
    get("txt_frameInput_3").setVisible(visible);
}

Dialog_rule::Dialog_rule(const std::string& text)
    : GameDialog("pop_mainFrame", {"mainFrame_in", "mainFrame_out"}) {
    get("area_mainFrame_ruleDesc").show();
    showFrame(get("cont_mainFrame_icon"), "res://ani/asset/general/spi/general_01.plist",
              "icon_general_notes.png");
    showFrame(get("cont_mainFrame_title"), "res://ani/asset/main/spi/main_01.plist", "text_title_notes.png");
    get<Label>("txt_mainFrame_rule").setText(text);
    // Fitted after setText, as the measure depends on the text.
    gameui::fitText(symbols(), "lpl_mainFrame_rule", "area_mainFrame_rule", "txt_mainFrame_rule");
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
}

Dialog_rule& Dialog_rule::withSlotRule(const Value& picture) {
    get("s9_mainFrame_is").hide();
    get("area_mainFrame_ruleDesc").hide();
    showPicture(get("cont_mainFrame_slot_img"), picture);
    return *this;
}

void showServerErrors(std::function<void(int tab)> recharge) {
    // The handler keeps the open question in its own capture, hence `mutable`. The pointer is
    // weak, so a question that was closed is not kept alive.
    showServerError = [recharge = std::move(recharge),
                       open = std::weak_ptr<Dialog_frameIcon>()](const Value& error) mutable {
        const Value& meaning = Config_dialog::getErrTipsData(written(error));
        // An error without an entry is passed over. One without indexType becomes a toast,
        // "currency" leads to the question below, and other types show nothing.
        if (!meaning.isTable()) return;
        if (meaning["indexType"].isNothing()) {
            openDialog<Dialog_pushTips>(Tip::of(meaning));
            return;
        }
        if (meaning["indexType"].text() != "currency") return;
        const std::string id = meaning["id"].text();
        // A second refusal takes the place of the question that still stands there.
        if (const auto old = open.lock()) old->remove();
        const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(id));
        open = box;
        box->evClose.add([recharge, id](bool confirmed) {
            // Only a confirmed question leads on, and only if a `recharge` was given: record
            // 301024 opens tab 2, the others tab 1.
            if (confirmed && recharge) recharge(id == "301024" ? 2 : 1);
        });
    };
}
