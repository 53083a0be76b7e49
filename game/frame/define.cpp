/*
 * Builds the resource paths of ball pictures from a skin's number or a ladder tier.
 */
#include "game/frame/define.h"

std::string DEFAULTBALLIMAGE(int number) {
    return "res://ani/asset/game/img/ball" + std::to_string(number) + ".png";
}

std::string DEFAULTLADDERBALLIMAGE(int level) {
    const std::string digits = std::to_string(level);
    // Tier 7 gives ball_07.png, tier 12 gives ball_12.png.
    return "res://ani/asset/general/img/ball_" + (level >= 1 && level <= 9 ? "0" + digits : digits) + ".png";
}
