/*
 * Puts the pictures of a cue, and the signs of its tuned properties, into widgets that the caller
 * supplies. What differs from cue to cue is read from the template's textureData; what depends on
 * quality, state or property is a numbered frame of one shared sheet. Nothing is kept here, so a
 * widget must be filled again after the cue has changed.
 */
#include "framework/gameui/plain_widgets.h"
#include "game/frame/pictures.h"
#include "game/session/cue.h"

namespace {
constexpr const char* sheet = "res://ani/asset/system/cue/spi/cue_system_03.plist";

void showNumbered(gameui::UIBase& in, const char* frame, int number) {
    // The number goes in without padding: "icon_total_t" and 3 ask for "icon_total_t3.png".
    showFrame(in, sheet, frame + std::to_string(number) + ".png");
}
} // namespace

void Cue::createLogo(gameui::UIBase& in) const {
    showPicture(in, textureData()["iconLogo"]);
}

void Cue::createLogoText(gameui::UIBase& in) const {
    showPicture(in, textureData()["txtLogo"]);
}

void Cue::createCopyRight(gameui::Label& in) const {
    in.setText(basicData()["copyright"].text());
}

void Cue::createCueImg(gameui::UIBase& in, int place) const {
    showPicture(in, textureData()["show"], place);
}

void Cue::createCueImgBox(gameui::UIBase& in) const {
    showPicture(in, textureData()["list"]);
}

void Cue::createBattleCue(gameui::UIBase& in) const {
    showPicture(in, textureData()["battle"]);
}

void Cue::createCueTechIcon(gameui::UIBase& in, int place) const {
    showPicture(in, textureData()["iconTech"], place);
}

void Cue::createCueQualityImg(gameui::UIBase& in) const {
    showNumbered(in, "icon_total_t", quality);
}

void Cue::createCueBoxQualityImg(gameui::UIBase& in) const {
    showNumbered(in, "img_cue_t", quality);
}

// The pictures are numbered the other way round.
void Cue::createCueStateImg(gameui::UIBase& in) const {
    // The current cue (1) takes picture 3, an owned one (2) picture 2, one not owned (3) picture
    // 1. A new Status value would need this sum changed too.
    showNumbered(in, "img_develop_state_", 4 - status());
}

void Config_newCue::createDebugPropertyIcon(gameui::UIBase& in, int place) {
    constexpr const char* icons[] = {"power", "spin", "rotation"};
    // The place must be 1 to 3, as it indexes the array unchecked; 2 gives
    // "icon_cueProperty_spin.png".
    showFrame(in, sheet, std::string("icon_cueProperty_") + icons[place - 1] + ".png");
}

void Config_newCue::createDebugPropertyBg(gameui::UIBase& in, int place) {
    showNumbered(in, "img_cueProperty_bg_0", place);
}
