/*
 * Lists the lessons, marks those passed and opens the one that is tapped. The first lesson leaves
 * for a table to play on; the others hide this dialog, show their pages and then open a new list.
 * finished_ holds the marks from the argument or else from the player's data, and is handed on so
 * that the new list shows the same ones.
 */
#include "game/guide/dialog_guide.h"

#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/config_guide.h"
#include "game/session/user_info.h"

#include <functional>

using gameui::Label;

namespace {
constexpr const char* mainSheet = "res://ani/asset/main/spi/main_01.plist";
constexpr double signScale = 2; // of the book, beside the balls

// One row of the list. It only reports the tap through evGo; the dialog decides where it leads.
class Widget_guide : public GameWidget {
  public:
    Widget_guide(gameui::UIBase& father, int place, const Value& guide) : GameWidget("slt_guide", father) {
        get<Label>("txt_guide_desc").setText(guide["basicData"]["desc"].text());
        get<Label>("fnt_guide_reward_num").setText(guide["goodsData"]["num"].whole());
        const Value& title = guide["textureData"]["title"];
        showFrame(get("cont_guide_title_text"), title["path"].text(), title["sprite"][1].text());
        showSign(place);
        listen({{"btn_guide_go_evTapped", [this] { evGo(); }}});
    }
    void setGuidePass(bool isPassed) { get("area_guide_done").setVisible(isPassed); }

    Event<> evGo;

  private:
    // The lobby's balls tell what a lesson is for; the first shot belongs to none of them.
    void showSign(int place) {
        gameui::UIBase& in = get("cont_act_mainBall");
        if (place == 1) {
            showFrame(in, mainSheet, "icon_title_guide.png");
            // The factor applies to the scale the layout has set, so 0.5 becomes 1. The return
            // leaves out the ball animation.
            return in.setScale(in.getScale().x * signScale);
        }
        // The place picks the animation, 2 giving act_mainBall_02, so the order of the guides must
        // agree with the numbers of the balls.
        const std::string ball = "act_mainBall_0" + std::to_string(place);
        make<GameAction>(ball, in)->repeatAction(ball);
    }
};
} // namespace

Dialog_guide::Dialog_guide(const Args& args)
    : GameDialog("pop_mainFrame", {"mainFrame_in", "mainFrame_out"}),
      finished_(args[0].isTable() ? args[0] : userInfo().get("guide")) {
    showFrame(get("cont_mainFrame_icon"), mainSheet, "icon_title_guide.png");
    showFrame(get("cont_mainFrame_title"), mainSheet, "text_title_guide.png");
    get("ver_mainFrame").hide();
    get<gameui::ListViewPanel2>("hor_mainFrame")
        .fill(Config_guide::getGuideDatas(), [this](gameui::UIBase& father, const Value& guide, int place) {
            const auto row = make<Widget_guide>(father, place, guide);
            // Marks are looked up by the guide's id, not by its place, so a new order of the
            // guides doesn't shift them.
            row->setGuidePass(finished_[guide["basicData"]["id"].text()].truth());
            on(row->evGo, [this, place] { go(place); });
            return row;
        });
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
}

// The list comes back once the pages have been read.
void Dialog_guide::go(int place) {
    // The first place is tied to the playable lesson by its position alone, here as in showSign(),
    // so that guide has to stay at the head of the list.
    if (place == 1) {
        leaveFor("guideHitBall");
        return;
    }
    // Places count from 1 and the data from 0: place 3 reads index 2.
    const Value guide = Config_guide::getGuideDatas()[static_cast<size_t>(place) - 1];
    const Value pages = guide["linkData"]["guideID"][1];
    // The player's own record decides here, not finished_, so a mark that was only handed in opens
    // no pages. A guide without pages ends in the same tip.
    if (!pages.isText() || !userInfo().getIsGuideEnd(guide["basicData"]["id"].text()))
        return openDialog("Dialog_pushTips", {"102001"});
    // The callbacks hold copies and not this, because they run after the dialog has been hidden
    // and may outlast it.
    dialogHide([id = pages.text(), finished = finished_] {
        openDialog("Dialog_guideInstructions", {id}, [finished] { openDialog("Dialog_guide", {finished}); });
    });
}
