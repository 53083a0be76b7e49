/*
 * Turns through the pictures of a guide's record, with buttons that fit the page.
 */
#include "game/general/guide_instructions.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/config_guide.h"

Dialog_guideInstructions::Dialog_guideInstructions(const Args& args)
    : GameDialog("pop_systemGuide", {"pop_systemGuide_on", "pop_systemGuide_off"}),
      record_(Config_guide::getGuideData(args[0].text())),
      pages_(record_["textureData"]["icon"]["sprite"].size()) {
    get<gameui::Label>("txt_systemGuide_title").setText(record_["basicData"]["name"].text());
    listen({{"btn_systemGuide_last_evTapped", [this] { turnTo(page_ - 1); }},
            {"btn_systemGuide_next_evTapped", [this] { turnTo(page_ + 1); }},
            {"btn_systemGuide_close_evTapped", [this] { dialogHide(); }}});
    turnTo(1);
}

void Dialog_guideInstructions::turnTo(int page) {
    // Pages count from 1. Of three, the first offers next, the second both ways, the third back
    // and close. With one page or none, close shows at once, so the dialog can't get stuck.
    page_ = page;
    showPicture(get("cont_systemGuide_img_guide"), record_["textureData"]["icon"], page);
    get("btn_systemGuide_last").setVisible(page > 1);
    get("btn_systemGuide_next").setVisible(page < pages_);
    get("btn_systemGuide_close").setVisible(page >= pages_);
}
