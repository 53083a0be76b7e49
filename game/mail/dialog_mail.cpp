/*
 * Shows the list of mails and, for one of them, its text and rewards. Dialog_mail asks Net_mail
 * for the list and fills rows of Widget_mail; a row's button opens Dialog_mailDetalls with that
 * row's mail. When the reward has been fetched there, the callback brings the mailbox back to
 * update(), which asks for the list anew.
 */
#include "game/mail/dialog_mail.h"

#include "engine/core/number.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/result_reward.h"
#include "game/session/config_reward.h"
#include "game/session/net_mail.h"

using gameui::Label;

// The house writes its own letters with text keys; whatever else comes is shown as it stands.
static void writeText(Label& label, const Value& mail, const char* field) {
    const std::string text = written(mail[field]);
    mail["hasKeys"].truth() ? label.setText(text) : label.setPlainText(text);
}

Dialog_mail::Dialog_mail() : GameDialog("pop_mainFrame", {"mainFrame_in", "mainFrame_out"}) {
    constexpr const char* sheet = "res://ani/asset/main/spi/main_01.plist";
    showFrame(get("cont_mainFrame_icon"), sheet, "icon_title_mail.png");
    showFrame(get("cont_mainFrame_title"), sheet, "text_title_mail.png");
    // The frame has several lists; the mailbox uses the long vertical one, so the other two must
    // not show.
    for (const char* list : {"ver_mainFrame", "hor_mainFrame"}) get(list).hide();
    get("ver_mainFrame_long").show();
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
    update();
}

void Dialog_mail::update() {
    net<Net_mail>().updateMailList(bound([this](const Value& error, const std::vector<Value>& mails) {
        // After an error the list stays as it was.
        if (!error.truth()) show(mails);
    }));
}

void Dialog_mail::show(const std::vector<Value>& mails) {
    // Kept because getItem reads mails_ whenever the list wants a row, also after this method has
    // returned. It has to be in place before createList().
    mails_ = mails;
    get<Label>("txt_mainFrame_null").setText(mails.empty() ? "${MAIL_NONE}" : "");
    auto& list = get<gameui::ListViewEx>("ver_mainFrame_long");
    list.clearItems();
    // Places count from 1, so place 1 shows mails_[0]. Without an old row a new one is made and
    // its evOpen is connected; an old row just gets another mail, as a second connection would
    // open the dialog twice.
    list.getItem = [this](gameui::UIBase& father, const gameui::ListItem& old, int place) {
        if (!old) {
            const auto row = make<Widget_mail>(father);
            // The mail comes from the row and not from the place, so a reused row opens what it
            // shows now.
            on(row->evOpen, [this](const Value& mail) {
                openDialog<Dialog_mailDetalls>(mail, bound([this] { update(); }));
            });
            row->setMail(mails_[static_cast<size_t>(place) - 1]);
            return gameui::ListItem(row);
        }
        old.as<Widget_mail>().setMail(mails_[static_cast<size_t>(place) - 1]);
        return old;
    };
    list.createList(static_cast<int>(mails.size()));
}

// Both buttons do the same; setMail() decides which of them is seen. The handler reads mail_ at
// the tap, which is what lets a row be reused.
Widget_mail::Widget_mail(gameui::UIBase& father) : GameWidget("slt_mail", father) {
    for (const char* button : {"btn_mail_get_evTapped", "btn_mail_check_evTapped"})
        listen({{button, [this] { evOpen(mail_); }}});
}

void Widget_mail::setMail(const Value& mail) {
    mail_ = mail;
    writeText(get<Label>("txt_mail_title"), mail, "mailFrom");
    writeText(get<Label>("txt_mail_desc"), mail, "mailtitle");
    // The picture's name is put together from the mail: a mailIcon of 3 gives "mail_icon_3.png".
    // Below, a true "del" shows the get button, anything else the check button.
    showFrame(get("nod_cont_slt_mail_icon"), "res://ani/asset/dynamic/spi/mail_icon/mail_icon.plist",
              "mail_icon_" + written(mail["mailIcon"]) + ".png");
    get("btn_mail_get").setVisible(mail["del"].truth());
    get("btn_mail_check").setVisible(!mail["del"].truth());
}

Dialog_mailDetalls::Dialog_mailDetalls(const Value& mail, std::function<void()> taken)
    : GameDialog("pop_mailDetails", {"mailDetails_in", "mailDetails_out"}) {
    get<Label>("txt_mailDetails_date").setPlainText(written(mail["time"]));
    writeText(get<Label>("txt_mailDetails_sender"), mail, "mailFrom");
    writeText(get<Label>("txt_mailDetails_content"), mail, "mailDesc");
    // Comes after the content was written, because it is that text which has to fit.
    gameui::fitText(symbols(), "lpl_mailDetails", "area_mailDetails_content", "txt_mailDetails_content");

    const Value rewards = Config_reward::getRewardList(mail["reward"]);
    get<gameui::ListViewPanel2>("hor_mailDetails_reward")
        .fill(rewards, [this](gameui::UIBase& father, const Value& reward) {
            return make<Widget_resultReward>(father, reward, "rewardGeneral");
        });

    // The player has it by then, whether or not the dialog is still there.
    listen({{"btn_mailDetails_confirm_evTapped", [this, id = mail["id"], taken = std::move(taken)] {
                 // The handler holds copies of the ID and of taken, since the constructor's
                 // arguments are gone by the time of the tap. After an error the dialog is removed
                 // at once and taken isn't called, so the mailbox doesn't ask again; otherwise
                 // taken is handed to dialogHide().
                 net<Net_mail>().getMailReward(id, bound([this, taken](const Value& error, const Value&) {
                                                   error.truth() ? remove() : dialogHide(taken);
                                               }));
             }}});
}
