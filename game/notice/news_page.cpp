/*
 * Gets the notices, then their pictures, and only then shows the list, so that an entry finds its
 * icon if it could be fetched. The countdown in fetchPictures ends in showList, and the entry
 * selected there is shown by showNotice. Files are named by a notice's place, so the order of
 * notices_ must not change between fetching and showing.
 */
#include "game/notice/news_page.h"

#include "framework/gameui/widgets.h"
#include "game/base/read_notices.h"
#include "game/notice/event_page.h"
#include "game/notice/notice_rows.h"

// Texts of a notice stand in it, or beside it.
static const std::string& textOf(const Value& notice, const char* field) {
    // If both texts are there, the one inside wins.
    const std::string& text = notice["notice"][field].text();
    return text.empty() ? notice[field].text() : text;
}

NewsPage::NewsPage(const gameui::Symbols& symbols)
    : GameObject(symbols["lpl_notice_left"].getRtAgent()), symbols_(symbols) {
    net<Net_notice>().getNoticeList("ingame",
                                    bound([this](const Value& error, const std::vector<Value>& notices) {
                                        if (error.truth()) return;
                                        notices_ = notices;
                                        fetchPictures();
                                    }));
}

// The list comes when all are here, or can't be had.
void NewsPage::fetchPictures() {
    // The extra 1 stands for the loop itself: a picture that is already here calls back at once
    // and would otherwise end the count too early. With two pictures it rises to 3, and two
    // replies and the last done() bring it to 0, so showList runs once.
    const auto left = std::make_shared<int>(1);
    const auto done = [this, left] {
        if (--*left == 0) showList();
    };
    int place = 0;
    for (const Value& notice : notices_) {
        // Counted for notices without pictures too, so that it stays the place in the list that
        // showList and showNotice build the names from.
        ++place;
        for (const char* kind : {"banner", "icon"}) {
            const std::string& url = notice["imgUrl"][kind].text();
            if (url.empty()) continue;
            ++*left;
            // What went wrong is ignored: a picture that failed must count down as well, or the
            // list would never come.
            net<Net_notice>().downloadDataFromUri(url, place, kind,
                                                  bound([done](const std::string&) { done(); }));
        }
    }
    // Takes back the extra 1; without any pictures this shows the list right away.
    done();
}

void NewsPage::showList() {
    showNothing(symbols_, notices_.empty());
    // markRead takes a single Value, so the notices are gathered into a table.
    const Value shown = Value::of();
    for (const Value& one : notices_) shown.add(one);
    markRead("ingame", shown);
    std::vector<gameui::Switch*> boxes;
    symbols_.get<gameui::ListViewPanel2>("lpl_notice_left")
        .fill(notices_, [&](gameui::UIBase& father, const Value& notice, int place) {
            // The name must be the one that the download used: the icon of the third notice is
            // icon3.jpg.
            const std::string icon =
                notice["imgUrl"]["icon"].truth() ? Net_notice::pictureOf("icon", place) : "";
            const auto entry = make<Widget_notice>(father, textOf(notice, "tag"), Net_notice::folder, icon);
            boxes.push_back(&entry->getSwitch());
            return entry;
        });
    if (boxes.empty()) return;
    entries_.emplace(boxes);
    on(entries_->evSelected, [this](int place) { showNotice(place); });
    entries_->select(1);
}

void NewsPage::showNotice(int place) {
    const Value& notice = notices_[static_cast<size_t>(place) - 1];
    // Rows count from 1, and the default is the fourth, the text.
    symbols_.get<gameui::WaterflowLayoutPanel>("scr_notice_is_new")
        .fill(4, [&](gameui::UIBase& father, int row) -> gameui::ListItem {
            const bool hasBanner = notice["imgUrl"]["banner"].truth();
            switch (row) {
            case 1:
                return make<Widget_imageNode>(father, Net_notice::folder,
                                              hasBanner ? Net_notice::pictureOf("banner", place) : "");
            case 2:
                return make<Widget_textNode>(father, textOf(notice, "title"), Widget_textNode::title);
            case 3:
                return make<Widget_noticeLine>(father);
            default:
                return make<Widget_textNode>(father, textOf(notice, "content"), Widget_textNode::text);
            }
        });
}
