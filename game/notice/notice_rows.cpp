/*
 * Builds the rows of a notice board: list entries with a name and icon, pictures, and blocks of
 * text. Each picture goes through showFile, whose returned size drives the layout: an entry moves
 * its name when the width is zero, and a picture row takes the height as its own. Text rows get
 * their height from the wrapped label instead.
 */
#include "game/notice/notice_rows.h"

#include "engine/io/files.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/new_tips.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr double pageWidth = 620, textWidth = 480, edge = 8;

// The size of the picture as it is shown; none without its file.
Size showFile(gameui::UIBase& in, const std::string& folder, const std::string& file, double largest) {
    // An empty size stands for "nothing shown", so callers need no check of their own for the
    // file.
    if (file.empty() || !files::exists(folder + file)) return {};
    showPicture(in, Value::of({{"path", folder}, {"image", ""}, {"sprite", Value::list({file})}}));
    // The picture just added is taken to be the last child, so nothing may be added to the node in
    // between.
    const NodePtr shown = in.getNode()->children().back();
    const Size own = shown->getSize();
    // Pictures shrink but never grow: 1240 wide with a limit of 620 gives 0.5, 300 wide stays at
    // 1. The inner max keeps a width of zero from dividing.
    const double scale = std::min(1.0, largest / std::max(1.0, own.width));
    shown->setScale(scale);
    return {own.width * scale, own.height * scale};
}
} // namespace

Widget_notice::Widget_notice(gameui::UIBase& father, const std::string& name, const std::string& folder,
                             const std::string& icon)
    : GameWidget("slt_notice", father) {
    constexpr double iconWidth = 72, withoutIcon = 24;
    auto& words = get<Label>("txt_notice_1");
    words.setPlainText(name);
    if (showFile(get("cont_notice_img_1"), folder, icon, iconWidth).width == 0)
        words.setPosition(withoutIcon);
}

Widget_notice::Widget_notice(gameui::UIBase& father, const activityData& activity)
    : Widget_notice(father, textkeys::replace(activity.getValue("tag").text()),
                    activity.getValue("tagIcon")["path"].text(),
                    activity.getValue("tagIcon")["sprite"][1].text()) {}

void Widget_notice::addRedPointAct(bool isNew) {
    // The point is made at the first true; a false before that finds nothing to hide and makes
    // nothing.
    if (!redPoint_ && isNew) redPoint_ = make<Action_newTips>(get("cont_notice_act_newmsg"));
    if (redPoint_) isNew ? redPoint_->showNewTips() : redPoint_->hide();
}

Widget_imageNode::Widget_imageNode(gameui::UIBase& father, const std::string& folder,
                                   const std::string& picture)
    : GameWidget("slt_noticeSpi", father) {
    setSize(pageWidth, showFile(get("cont_noticeSpi_spi"), folder, picture, pageWidth).height);
}

Widget_textNode::Widget_textNode(gameui::UIBase& father, const std::string& words, Kind kind, double size)
    : GameWidget("slt_noticeTxt", father) {
    auto& label = get<Label>(kind == title ? "txt_noticeTxt_title" : "txt_noticeTxt");
    if (size > 0) label.setFont(gameui::cacheTTF({}, size));
    // The width must be limited before the height is read below, or the row would not count the
    // wrapped lines.
    label.setMaxWidth(textWidth);
    label.setPlainText(words);
    setSize(pageWidth, label.getSize().height + 2 * edge);
}
