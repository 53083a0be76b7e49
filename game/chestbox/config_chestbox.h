// What the game shows of the chests.
#pragma once

#include "engine/view/color.h"
#include "game/frame/data.h"
#include "game/rules/chest.h"

struct Config_chestBox {
    static const ChestRecord& getBoxData(const std::string& id) { return record<ChestRecord>(id); }
    // How the strongroom works.
    static const std::string& getRuleInfo() {
        return GameConfig::readDataByID(chest::ids[0])["basicData"]["rewardDesc"].text();
    }

    // Of the light around a chest, 1 to 3; 0 is the bonus chest.
    static constexpr Color light(int chest) {
        constexpr Color lights[] = {Color::hex(0x87CEFF), Color::hex(0xAA4B2F), Color::hex(0x497591),
                                    Color::hex(0xFFAF00)};
        return lights[chest];
    }
};
