/*
 * Puts up the popups seen before the game starts. The constructors fill the labels of a named
 * layout and tie its button events to handlers. Some dialogs close through dialogHide, handing it
 * the callback to run, while the server and update dialogs have buttons that quit the program. The
 * login dialog changes over time: its text fields exist from onShown until closeFields, so its
 * handlers test account_ for null first. askForUpdate asks through a native question instead of a
 * layout.
 */
#include "game/launcher/dialogs.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "engine/view/textkeys.h"
#include "framework/base/update.h"
#include "framework/gameui/button.h"
#include "framework/gameui/list_panel.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/base/text_view.h"
#include "game/general/message_dialogs.h"
#include "game/launcher/archive_update.h"

using gameui::Label;

namespace {
constexpr double textWidth = 560;

// The first notice of the list, as it was written.
void fillNotice(const gameui::Symbols& symbols, const Value& notices) {
    // Lists count from one here. Without a table in that place the labels stay as they were, which
    // DialogServerNotice relies on for its default texts.
    const Value& first = notices[1];
    if (!first.isTable()) return;
    const std::pair<const char*, const Value&> texts[] = {
        {"txt_luncherNotice_notice_title", first["notice"]["title"]},
        {"txt_luncherNotice_notice_desc_1", first["notice"]["content"]},
        {"txt_luncherNotice_notice_desc_2", first["postedBy"]},
        {"txt_luncherNotice_notice_desc_3", first["time"]}};
    // The texts are tested one by one: a notice with a title but no "time" still fills the title
    // and leaves the fourth label untouched.
    for (const auto& [name, text] : texts)
        if (text.isText()) symbols.get<Label>(name).setPlainText(text.text());
    gameui::fitText(symbols, "lpl_luncherNotice_notice", "area_luncherNotice_notice_desc_1",
                    "txt_luncherNotice_notice_desc_1");
}
} // namespace

void showTip(const char* text) {
    openDialog<Dialog_pushTips>(Tip{textkeys::replace(text), 560, 64});
}

// The beginning of the error picks the question: no room, unproven files, or else the caller's own
// words for a failed line. Button 0 runs `again`; any other answer quits the program.
void askForUpdate(const std::string& error, std::array<const char*, 3> ofLine, std::function<void()> again) {
    const auto& [question, yes, no] = ofLine;
    // This moves `again` out of the parameter, so it must run once at most in a call. The early
    // return below keeps its two uses apart.
    const auto ask = [&again](const char* text, const char* goOn, const char* quit) {
        native::confirm(textkeys::replace(text), textkeys::replace("${UPDATE_FAILED_TITLE}"),
                        {textkeys::replace(goOn), textkeys::replace(quit)},
                        [again = std::move(again)](int button) { button == 0 ? again() : native::quit(); });
    };
    const bool isFull = error.starts_with(update::unwritten);
    if (!isFull && !error.starts_with(archive_update::unproven)) return ask(question, yes, no);
    ask(isFull ? "${UPDATE_NO_ROOM}" : "${UPDATE_UNPROVEN}", "${UPDATE_ONCE_MORE}", "${LAUNCHER_QUIT}");
}

// When the module can't be read, the error is logged and the dialog opens all the same, with
// whatever agreement[1] then gives.
DialogAgreement::DialogAgreement()
    : GameDialog("pop_luncherAgreement", {"act_luncherAgreement_in", "act_luncherAgreement_out"},
                 "globalDialog") {
    std::string error;
    const Value agreement = dataModule("launcher.agreement", error);
    if (!error.empty()) print(Category::LAUNCHER, Level::ERROR, error);
    Label& text = get<Label>("txt_luncherAgreement_notice_desc_1");
    text.setMaxWidth(textWidth);
    text.setText(agreement[1].text());
    gameui::fitText(symbols(), "lpl_luncherAgreement_notice", "area_luncherAgreement_notice_desc_1",
                    "txt_luncherAgreement_notice_desc_1");
    listen({{"btn_luncherAgreement_notice_close_evTapped", [this] { dialogHide(); }},
            {"btn_luncherAgreement_confirm_evTapped", [this] { dialogHide(); }}});
}

// One layout serves both ways to log in, and the type decides which area is visible. The fields
// aren't made here but in onShown.
DialogBetaLogin::DialogBetaLogin(const std::string& type, Callback callback)
    : GameDialog("pop_launcherLogin", {"act_launcherLogin_in", "act_launcherLogin_out"}, "globalDialog"),
      isPhone_(type == "PHONE"), callback_(std::move(callback)) {
    get("area_launcherLogin_phoneNumber").setVisible(isPhone_);
    get("area_launcherLogin_account").setVisible(!isPhone_);
    listen({{"btn_launcherLogin_register_cancel_evTapped", [this] { dialogHide(); }},
            {"btn_launcherLogin_phoneNumber_getCode_evTapped", [this] { getCode(); }},
            {"btn_launcher_register_confirm_evTapped", [this] {
                 // Null again after closeFields too, so a tap that comes once the fields are gone
                 // doesn't confirm a second time.
                 if (!account_) return; // still opening
                 const std::string account = isPhone_ ? typedIn(account_) : account_->getText(),
                                   password = isPhone_ ? typedIn(password_) : password_->getText();
                 if (typedIn(account_).empty() || password.empty())
                     return showTip(isPhone_ ? "${LOGIN_PHONE_EMPTY}" : "${LOGIN_EMPTY}");
                 // The callback and both texts are captured as copies, so running it needs neither
                 // the dialog nor its fields, which closeFields removes.
                 dialogHide([callback = callback_, account, password] { callback(account, password); });
             }}});
}

void DialogBetaLogin::onShown() {
    if (isPhone_) {
        account_ = openField("nod_launcherLogin_phoneNumber_account_input", 410, "${LOGIN_PHONE_HINT}");
        password_ = openField("nod_launcherLogin_phoneNumber_code_input", 200, "${LOGIN_CODE_HINT}");
    } else {
        account_ = openField("nod_launcherLogin_account_input", 410, "${LOGIN_ACCOUNT_HINT}");
        password_ = openField("nod_launcherLogin_account_code_input", 410, "${LOGIN_PASSWORD_HINT}");
        password_->setPassWordMode();
    }
}

TextViewPtr DialogBetaLogin::openField(const char* node, double width, const char* hint) {
    const TextViewPtr field = displayTextView(*get(node).getNode(), width, 64);
    field->setHint(textkeys::replace(hint));
    return field;
}

// The member is emptied before the field is removed, so a second call finds null and does nothing.
// Both onHiding and release call this.
void DialogBetaLogin::closeFields() {
    for (TextViewPtr* field : {&account_, &password_})
        if (const TextViewPtr gone = std::exchange(*field, nullptr)) gone->remove();
}

// Covers a release that no hiding came before; the fields go before the base class lets go of the
// rest.
void DialogBetaLogin::release() {
    closeFields();
    GameDialog::release();
}

void DialogBetaLogin::getCode() {
    if (!account_) return;
    NetLogin::requestSmsCode(Value::of({{"phoneNumber", typedIn(account_)}}),
                             bound([this](const Value& error, const Value&) {
                                 if (error.truth()) return showTip("${LOGIN_NOT_HERE}");
                                 countDown(60);
                             }));
}

// Counts against a fixed end time instead of counting ticks, so late or missed ticks don't
// lengthen the wait. The button is off until the end is reached.
void DialogBetaLogin::countDown(int seconds) {
    gameui::Button& button = get<gameui::Button>("btn_launcherLogin_phoneNumber_getCode");
    button.setEnabled(false);
    // By the phone's clock: the server tells its own only to who is logged in.
    const auto ticks = std::make_shared<Handle>();
    *ticks = rtAgent->onTimer(1, [this, &button, ticks, end = app().wallTime() + seconds] {
        Label& text = get<Label>("txt_launcherLogin_phoneNumber_getCode");
        // Rounded, as ticks don't fall on whole seconds: 58.98 left shows 59, while 0.4 left gives
        // 0 and turns the button on again.
        const int left = static_cast<int>(std::round(end - app().wallTime()));
        if (left > 0) return text.setText(format("${LOGIN_SEND_AGAIN}", {left}));
        ticks->cancel();
        button.setEnabled(true);
        text.setText("${LOGIN_SEND_CODE}");
    });
}

DialogLoginNotice::DialogLoginNotice(const Value& notices, std::function<void()> callback)
    : GameDialog("pop_luncherNotice", {"act_luncherNotice_in", "act_luncherNotice_out"}, "globalDialog") {
    fillNotice(symbols(), notices);
    const auto close = [this, callback = std::move(callback)] { dialogHide(callback); };
    listen(
        {{"btn_luncherNotice_notice_close_evTapped", close}, {"btn_luncherNotice_confirm_evTapped", close}});
}

DialogServerNotice::DialogServerNotice(const Value& notices)
    : GameDialog("pop_luncherNotice", {"act_luncherNotice_in", "act_luncherNotice_out"}, "globalDialog") {
    // The layout's own words are those of a quiet night.
    get<Label>("txt_luncherNotice_notice_title").setText("${LAUNCHER_CLOSED_TITLE}");
    get<Label>("txt_luncherNotice_notice_desc_1").setText("${LAUNCHER_CLOSED_TEXT}");
    get<Label>("txt_luncherNotice_confirm").setText("${LAUNCHER_QUIT}");
    // Must follow the default texts, since it overwrites title and content with what the server
    // sent. The label of the confirm button stays, as fillNotice doesn't touch it.
    fillNotice(symbols(), notices);
    listen({{"btn_luncherNotice_notice_close_evTapped", native::quit},
            {"btn_luncherNotice_confirm_evTapped", native::quit}});
}

// The flag picks one of two sets of widgets in the same layout: exit and go for a new package, a
// single confirm for new resources.
DialogUpdatePackage::DialogUpdatePackage(bool isPackage)
    : GameDialog("pop_update", {"act_update_in", "act_update_out"}, "globalDialog") {
    for (const char* name : {"txt_update_02", "btn_update_exit", "btn_update_go"})
        get(name).setVisible(isPackage);
    for (const char* name : {"txt_update_03", "btn_update_confirm"}) get(name).setVisible(!isPackage);
    // Going to the download only raises the event and leaves the dialog open, so the player can
    // tap again if no page opened.
    listen({{"btn_update_exit_evTapped", native::quit},
            {"btn_update_confirm_evTapped", native::quit},
            {"btn_update_go_evTapped", [this] { evOpenUrl(); }}});
}
