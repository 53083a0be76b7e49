/*
 * Keeps a VIP badge and a progress bar up to date. Each round asks for the level and then, inside
 * that answer, for the total paid, since the bar needs both. The constructor starts the first
 * round, and the two events of Net_vipSystem start further ones. If the second request fails, the
 * badge is new but the bar stays as it was.
 */
#include "game/shop/vip_bar.h"

#include "framework/motion/transition.h"
#include "game/frame/pictures.h"
#include "game/session/net_vipsystem.h"

#include <algorithm>

static constexpr double growTime = 1; // seconds

VipBar::VipBar(const gameui::Symbols& symbols, const Look& look)
    : GameObject(symbols[look.bar].getRtAgent()), symbols_(symbols), look_(look),
      missing_(symbols.get<gameui::Label>(look.missing)) {
    symbols_[look_.noBadge].hide(); // until the level is known
    on(net<Net_vipSystem>().eventVipLevelUp, [this] { ask(); });
    on(net<Net_vipSystem>().eventRecharge, [this] { ask(); });
    ask();
}

void VipBar::ask() {
    net<Net_vipSystem>().getVipLv(bound([this](const Value& error, const Value& data) {
        if (error.truth()) return;
        const int level = vipLevel(data["vipLv"]);
        const VipLevel* mine = Net_vipSystem::levelOf(level);
        symbols_[look_.noBadge].setVisible(!mine);
        symbols_[look_.badge].setVisible(mine);
        if (mine) showPicture(symbols_[look_.badge], mine->data()["textureData"]["icon"]["vipIcon"]);
        evLevel(level);
        net<Net_vipSystem>().getTotalRecharge(bound([this, level](const Value& unknown, const Value& total) {
            if (!unknown.truth()) show(level, std::max(0, total["totalRecharge"].whole()));
        }));
    }));
}

void VipBar::show(int level, int paid) {
    // At the highest level this stays 1, so the bar is full and no next level is looked up.
    double part = 1;
    if (level >= VipRecord::highest) {
        symbols_[look_.missing].hide();
    } else {
        const int needed = Net_vipSystem::levelOf(level + 1)->getLevelUpNeedCash();
        missing_.fill({std::max(0, needed - paid), level + 1});
        // With 50 paid of 200 needed the part is 0.25 and 150 are missing; a bar from 20 to 220
        // then grows to 70. A need of zero would divide by zero and counts as no progress.
        part = needed > 0 ? std::clamp(1.0 * paid / needed, 0.0, 1.0) : 0;
    }
    // A growth still running is stopped first, or two of them would set the same width in turn.
    growing_.cancel();
    growing_ = transition::change(rtAgent, growTime, look_.from, look_.from + (look_.to - look_.from) * part,
                                  [this](double width) { symbols_[look_.bar].setSize(width, {}); });
}
