#include "game/notice/dialog_notice.h"

#include "framework/gameui/widgets.h"
#include "game/notice/event_page.h"
#include "game/notice/notice_rows.h"

// Texts of a notice stand in it, or beside it.
static const std::string& textOf(const Value& notice, const char* field) {
    const std::string& text = notice["notice"][field].text();
    return text.empty() ? notice[field].text() : text;
}

Dialog_notice::Dialog_notice(const Args& args) : GameDialog("pop_notice", {"notice_in", "notice_out"}) {
    listen({{"btn_notice_close_evTapped", [this] { dialogHide(); }},
            {"btn_notice_image_go_evTapped", [this] {
                 if (events_) dialogHide([module = events_->getSkip()] { leaveFor(module); });
             }}});
    tabs_.emplace(std::vector{&get<gameui::Switch>("ckb_notice_option_left"),
                              &get<gameui::Switch>("ckb_notice_option_right")});
    on(tabs_->evSelected, [this](int tab) { openTab(tab); });
    tabs_->select(args[0].whole(events) == news ? news : events);
}

void Dialog_notice::openTab(int tab) {
    if (std::exchange(curSelected_, tab) == tab) return;
    if (const auto gone = std::exchange(events_, nullptr)) gone->remove();
    entries_.reset();
    notices_.clear();
    get<gameui::ListViewPanel2>("lpl_notice_left").clear();
    get<gameui::WaterflowLayoutPanel>("scr_notice_is_new").clear();
    get("btn_notice_image_go").hide();
    showNothing(symbols(), false);
    if (tab == events)
        events_ = make<EventPage>(symbols());
    else
        loadNews();
}

void Dialog_notice::loadNews() {
    net<Net_notice>().getNoticeList("ingame",
                                    bound([this](const Value& error, const std::vector<Value>& notices) {
                                        if (error.truth() || curSelected_ != news) return;
                                        notices_ = notices;
                                        fetchPictures();
                                    }));
}

// The list comes when all are here, or can't be had.
void Dialog_notice::fetchPictures() {
    const auto left = std::make_shared<int>(1);
    const auto done = [this, left] {
        if (--*left == 0 && curSelected_ == news) showList();
    };
    int place = 0;
    for (const Value& notice : notices_) {
        ++place;
        for (const char* kind : {"banner", "icon"}) {
            const std::string& url = notice["imgUrl"][kind].text();
            if (url.empty()) continue;
            ++*left;
            net<Net_notice>().downloadDataFromUri(url, place, kind,
                                                  bound([done](const std::string&) { done(); }));
        }
    }
    done();
}

void Dialog_notice::showList() {
    showNothing(symbols(), notices_.empty());
    std::vector<gameui::Switch*> boxes;
    const auto create = [&](gameui::UIBase& father, int place) {
        const Value& notice = notices_[static_cast<size_t>(place) - 1];
        const std::string icon = notice["imgUrl"]["icon"].truth() ? Net_notice::pictureOf("icon", place) : "";
        const auto entry = make<Widget_notice>(father, textOf(notice, "tag"), Net_notice::folder, icon);
        boxes.push_back(&entry->getSwitch());
        return entry;
    };
    get<gameui::ListViewPanel2>("lpl_notice_left").createList(create, static_cast<int>(notices_.size()));
    if (boxes.empty()) return;
    entries_.emplace(boxes);
    on(entries_->evSelected, [this](int place) { showNotice(place); });
    entries_->select(1);
}

void Dialog_notice::showNotice(int place) {
    const Value& notice = notices_[static_cast<size_t>(place) - 1];
    auto& page = get<gameui::WaterflowLayoutPanel>("scr_notice_is_new");
    page.clear();
    page.setRowAndLineWidth(0, 0);
    const auto create = [&](gameui::UIBase& father, int row) -> gameui::ListItem {
        switch (row) {
        case 1: {
            const bool hasBanner = notice["imgUrl"]["banner"].truth();
            const std::string banner = hasBanner ? Net_notice::pictureOf("banner", place) : "";
            return make<Widget_imageNode>(father, Net_notice::folder, banner);
        }
        case 2:
            return make<Widget_textNode>(father, textOf(notice, "title"), Widget_textNode::title);
        case 3:
            return make<Widget_noticeLine>(father);
        default:
            return make<Widget_textNode>(father, textOf(notice, "content"), Widget_textNode::text);
        }
    };
    page.addItem(create, 4);
    page.createList();
    page.resetContainerPosition();
}
