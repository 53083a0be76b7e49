/*
 * Runs a board whose two tabs share one set of widgets. Choosing a tab leads to openTab, which
 * removes the old page, empties the shared lists and makes the new page, so at most one of events_
 * and news_ is set. Apart from that, the constructor asks for the notices, to mark their tab if
 * some are unread.
 */
#include "game/notice/dialog_notice.h"

#include "framework/gameui/widgets.h"
#include "game/base/net_login.h"
#include "game/base/read_notices.h"
#include "game/general/new_tips.h"
#include "game/notice/event_page.h"
#include "game/notice/news_page.h"

Dialog_notice::Dialog_notice(const Args& args) : GameDialog("pop_notice", {"notice_in", "notice_out"}) {
    listen({{"btn_notice_close_evTapped", [this] { dialogHide(); }},
            {"btn_notice_image_go_evTapped", [this] {
                 // The module is read while the page still exists; the callback carries only that
                 // copy.
                 if (events_) dialogHide([module = events_->getSkip()] { leaveFor(module); });
             }}});
    tabs_.emplace(std::vector{&get<gameui::Switch>("ckb_notice_option_left"),
                              &get<gameui::Switch>("ckb_notice_option_right")});
    on(tabs_->evSelected, [this](int tab) { openTab(tab); });
    // Anything but 2 opens the events.
    tabs_->select(args[0].whole(events) == news ? news : events);
    NetLogin::getNoticeList("ingame", bound([this](const Value& error, const Value& reply) {
                                // By the time of the reply the notices may be open already, and
                                // then a mark would be pointless.
                                if (error.truth() || curSelected_ == news) return;
                                if (!hasUnread("ingame", reply["notices"])) return;
                                unread_ = make<Action_newTips>(get("cont_notice_news_act_newmsg"));
                                unread_->showNewTips();
                            }));
}

void Dialog_notice::openTab(int tab) {
    // curSelected_ starts at 0, which is no tab, so the first selection gets through; choosing the
    // open tab again keeps its page.
    if (std::exchange(curSelected_, tab) == tab) return;
    if (const auto gone = std::exchange(events_, nullptr)) gone->remove();
    if (const auto gone = std::exchange(news_, nullptr)) gone->remove();
    get<gameui::ListViewPanel2>("lpl_notice_left").clear();
    get<gameui::WaterflowLayoutPanel>("scr_notice_is_new").clear();
    get("btn_notice_image_go").hide();
    // The last page may have hidden the lists for being empty; the new one decides again when its
    // data is here.
    showNothing(symbols(), false);
    if (tab == events) {
        events_ = make<EventPage>(symbols());
    } else {
        news_ = make<NewsPage>(symbols());
        if (const auto seen = std::exchange(unread_, nullptr)) seen->remove();
    }
}
