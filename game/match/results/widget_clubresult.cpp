/*
 * Shows the end of a match between two players: their cards, and the praises and chips of each.
 * Both sides run through arrays in the order of sides, index 0 for the player and 1 for the enemy.
 * PraiseTally works in stages, first icons, then praise counts, then chips, each started by the
 * end of the one before, so one handle count_ serves them in turn. Widget_clubResult counts the
 * chips on the cards and, when that ends, removes the streams that showChipParticle has started.
 */
#include "game/match/results/widget_clubresult.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/trailer.h"
#include "framework/motion/transition.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/general/effects.h"
#include "game/session/net_vipsystem.h"

#include <algorithm>
#include <cmath>
#include <string>

using gameui::Label;

namespace {
constexpr const char* sides[] = {"player", "enemy"};
constexpr double portraitScale = 1.28; // portraits are 128 wide, the place is made for 100
constexpr double iconTime = 0.2, iconWay = 10, praiseTime = 0.2, chipTime = 1;
constexpr double barStart = 16, barFull = 100, fullBarPraises = 8;
constexpr double chipsOfDenseStream = 3200;

// The other player's word about another match.
class Widget_clubResultContinue : public GameWidget {
  public:
    Widget_clubResultContinue(gameui::UIBase& father, bool isWanted)
        : GameWidget("unit_reslutClubContinue", father) {
        get("txt_reslutClubContinue_continue").setVisible(isWanted);
        get("txt_reslutClubContinue_exit").setVisible(!isWanted);
        make<GameAction>("unit_reslutClubContinue", symbols())->playAction("act_reslutClubContinue_appear");
    }
};
} // namespace

Action_winOrLose::Action_winOrLose(gameui::UIBase& father, bool isWin, std::function<void()> shown)
    : GameAction(isWin ? "act_resultClubWin" : "act_resultClubLose", father) {
    playAction(isWin ? "ani_resultClubWin_appear" : "ani_resultClubLose_appear",
               bound([this, isWin, shown = std::move(shown)] {
                   // Only a win goes on with a repeated clip; shown is called after the first clip
                   // in both cases.
                   if (isWin) repeatAction("ani_resultClubWin_wait");
                   if (shown) shown();
               }));
}

void Widget_clubResultRole::initInfo(const Value& player) {
    Config_head::getHeadData(player["head"], player["headImgUrl"])
        .createIcon(get("cont_resultClubRole_head"), 1 / portraitScale);
    get<Label>("txt_resultClubRole_name").setPlainText(player["nickname"].text());
    const Value& vip = player["vipLv"];
    // Any number gets an icon, 0 too, whatever truth() makes of it.
    if (vip.isNumber() || vip.truth())
        showPicture(get("cont_resultClubRole_icon_vip"), Net_vipSystem::getSmallVipIconByLv(vip));
}

void Widget_clubResultRole::setChips(double chips) {
    chips_ = std::floor(chips);
    get<Label>("fnt_resultClubRole_chip_num").setText(format("%'d", {chips_}));
}

void Widget_clubResultRole::isShowChip(bool flag) {
    get("fnt_resultClubRole_chip_num").setVisible(flag);
    get("spi_resultClubRole_chip").setVisible(flag);
}

void Widget_clubResultRole::showReplayTips(bool isWanted) {
    if (bubble_) bubble_->remove();
    bubble_ = make<Widget_clubResultContinue>(get("cont_reslutClubRole_continueTalk"), isWanted);
}

// The base class is built first, so it can still read of before of_ takes it by move.
PraiseTally::PraiseTally(const gameui::Symbols& symbols, std::string of)
    : GameObject(symbols["spi_" + of + "_praise_1"].getRtAgent()), symbols_(symbols), of_(std::move(of)) {
    for (int level = 1; level <= 4; ++level)
        symbols_["spi_" + of_ + "_praise_" + std::to_string(level)].hide();
}

// The icons take 4 x 0.2 seconds, the counts 0.2 and the chips 1, so done comes after about 2
// seconds. praises and chips are copied into the callbacks, which run after this call has
// returned.
void PraiseTally::update(const Levels& praises, const Chips& chips, std::function<void()> done) {
    const auto countChips = [this, chips, done = std::move(done)] {
        count_ = transition::timePeriod(
            rtAgent, chipTime,
            [this, chips](double part) {
                for (size_t side = 0; side < 2; ++side)
                    symbols_.get<Label>("fnt_" + of_ + "_praise_chip_" + sides[side])
                        .setText(format("%'d", {std::floor(chips[side] * part)}));
            },
            done);
    };
    showIcon(1, [this, praises, countChips] {
        count_ = transition::timePeriod(
            rtAgent, praiseTime, [this, praises](double part) { draw(praises, part); }, countChips);
    });
}

void PraiseTally::hideChips() {
    for (const char* side : sides) symbols_["fnt_" + of_ + "_praise_chip_" + side].hide();
}

// One after the other they rise into their places.
void PraiseTally::showIcon(int level, std::function<void()> done) {
    if (level > 4) return done();
    gameui::UIBase& icon = symbols_["spi_" + of_ + "_praise_" + std::to_string(level)];
    // Read before the icon moves: it starts 10 further along y and is back at this place when part
    // is 1.
    const Point place = icon.getPosition();
    trailer::uiNodeFadeIn(rtAgent, icon, iconTime);
    count_ = transition::timePeriod(
        rtAgent, iconTime,
        [&icon, place](double part) { icon.setPosition(place.x, place.y + iconWay * (1 - part)); },
        [this, level, done = std::move(done)] { showIcon(level + 1, done); });
}

void PraiseTally::draw(const Levels& praises, double part) {
    for (size_t side = 0; side < 2; ++side)
        for (size_t level = 0; level < 4; ++level) {
            const std::string name = "_" + of_ + "_praise_" + sides[side] + "_" + std::to_string(level + 1);
            const int count = praises[side][level];
            // Cut to a whole number: of 5 praises, 2 are shown at half time, as "2 x" for the
            // player and "x 2" for the enemy.
            const std::string shown = std::to_string(static_cast<int>(count * part));
            symbols_.get<Label>("fnt" + name).setText(side == 0 ? shown + " x" : "x " + shown);
            gameui::UIBase& bar = symbols_["sbar" + name];
            // Without this, a side with no praise would still show a bar, as the width begins at
            // 16.
            bar.setVisible(count > 0);
            // When part is 1, 4 praises give 16 + 84 * 4 / 8 = 58 and 8 give 100. The constants
            // are doubles, so no integer division cuts the result.
            bar.setSize(barStart + (barFull - barStart) * count / fullBarPraises * part,
                        bar.getSize().height);
        }
}

// name ties the widget to its layout: it goes into the unit's name here, into the tally's node
// names and into those of the streams, so the layout's nodes must carry the same word.
Widget_clubResult::Widget_clubResult(gameui::UIBase& father, const std::string& name, const char* playerPlace,
                                     const char* enemyPlace)
    : GameWidget("unit_" + name, father), playerInfo(make<Widget_clubResultRole>(get(playerPlace))),
      enemyInfo(make<Widget_clubResultRole>(get(enemyPlace))), praise(make<PraiseTally>(symbols(), name)),
      name_(name) {}

// done is called without a check, so it must not be empty.
void Widget_clubResult::updateRoleChips(const Chips& amounts, std::function<void()> done) {
    const std::array cards{playerInfo, enemyInfo};
    // Taken once, before the count: setChips changes the cards at each step, and adding to the
    // running amount would count the gain again and again.
    const Chips from{playerInfo->getChips(), enemyInfo->getChips()};
    count_ = transition::timePeriod(
        rtAgent, chipTime,
        [cards, from, amounts](double part) {
            for (size_t side = 0; side < 2; ++side) cards[side]->setChips(from[side] + amounts[side] * part);
        },
        [this, done = std::move(done)] {
            for (auto& stream : streams_)
                if (stream) std::exchange(stream, nullptr)->remove();
            done();
        });
}

void Widget_clubResult::showChipParticle(const Chips& amounts) {
    for (size_t side = 0; side < 2; ++side) {
        // Only a side that gains gets a stream; 1600 chips give it a density of 0.5, 3200 a
        // density of 1.
        if (amounts[side] <= 0) continue;
        streams_[side] =
            make<Logic_chipParticleFly>(get("cont_" + name_ + "_praise_chip_" + sides[side] + "_ptc"));
        streams_[side]->setDensity(amounts[side] / chipsOfDenseStream);
    }
}
