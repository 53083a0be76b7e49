// Cards and rows of the shop that no page shows yet.
#include "game/session/config_reward.h"
#include "game/shop/spare_cells.h"
#include "game/shop/vip_desc.h"
#include "tests/journeys/desk.h"

namespace {
// Builds an entry shaped like those of the configuration, with basicData and goodsData: 10 gems
// buy 5000 chips. The price is a list of pairs, each a currency and an amount.
Value chipsForGems() {
    const Value basic = Value::of({{"id", "1"}, {"price", Value::list({Value::list({"gem", 10})})}});
    return Value::of({{"basicData", basic}, {"goodsData", Value::of({{"num", Value::list({5000})}})}});
}
} // namespace

TEST_CASE("chips for gems: the badges roll, the last one stays, and it says what came") {
    Desk desk;
    Widget_rechargeChip cell(*desk.root, chipsForGems());
    cell.setPosition(-560, -310); // beside the field for the name
    int wanted = 0, done = 0;
    // Counts only if the event hands over the basicData of this very good, recognised by its id.
    cell.evBuyChip.add([&](const Value& basic) { wanted += basic["id"].text() == "1"; });
    desk.wait(0.5);
    desk.tap("btn_rechargeChip_desc_confirm");
    CHECK(wanted == 1);
    // The tap has only announced the wish. The test answers in place of a server, with a factor of
    // 8, and the callback must come once, when the badges have finished rolling.
    cell.buyChipsAction(8, [&] { ++done; });
    desk.wait(1.2);
    desk.shoot("cell_chips_8");
    desk.wait(4);
    CHECK(done == 1);
    cell.setCostAndGetInfo(3);
    cell.setHistoryBuyInfo(8);
    // 8 times 5000 chips, written with a separator for the thousands.
    CHECK(desk.textOf("fnt_rechargeChip_history_get_num") == "40,000");
    desk.shoot("cell_chips");
    cell.remove();
}

TEST_CASE("one right of a VIP is open at a time, and the list grows by its text") {
    Desk desk;
    // The rows share this list. The first is made while it is still empty, yet a touch on it moves
    // those added later, so a row has to work with the list itself, not with a copy from its
    // start.
    Widget_rechargeVip::List rows;
    double grown = 0;
    for (int i = 1; i <= 3; ++i) {
        const Value basic = Value::of({{"name", "Right " + std::to_string(i)}, {"desc", "What it means."}});
        rows.push_back(
            std::make_shared<Widget_rechargeVip>(*desk.root, i, Value::of({{"basicData", basic}}), rows));
        rows.back()->setPosition(-360, -200 + 84 * (i - 1));
        // A row reports by how much it changes the length, less than zero when it closes, so the
        // sum is the room that open text takes.
        rows.back()->evGrown.add([&](double by) { grown += by; });
    }
    const auto top = [&](size_t row) { return rows[row]->getPosition().y; };
    const double second = top(1), third = top(2);
    const auto touchRow = [&](size_t row) {
        desk.tapAt(desk.middle(rows[row]->symbols()["ckb_rechargeVip"]));
        desk.wait(1);
    };
    desk.wait(0.5);
    touchRow(0);
    desk.shoot("cell_rights");
    const double text = top(1) - second;
    // The inner parentheses are needed: doctest cannot take apart an expression with && and has to
    // be given one bool.
    CHECK((text > 50 && top(2) == third + text && grown == text));
    touchRow(1); // the first one closes
    // The second row is back in its place, but the third stays lowered, now by the second row's
    // text. The sum is unchanged because both texts are equally high.
    CHECK((top(1) == second && top(2) == third + text && grown == text));
    touchRow(1);
    CHECK((top(1) == second && top(2) == third && grown == 0));
    for (const auto& row : rows) row->remove();
}

TEST_CASE("cards that say what they cost and bring") {
    Desk desk;
    // Takes the card away after its picture, so checks on its labels have to come before this
    // call.
    const auto put = [&](GameWidget& cell, double x, const char* picture) {
        cell.setPosition(x, -240);
        desk.wait(0.5);
        desk.shoot(picture);
        cell.remove();
    };
    const Value basic =
        Value::of({{"price", Value::list({"gem", 10})}, {"discountPrice", Value::list({"cash", 30})}});
    Widget_rechargeTicket ticket(*desk.root,
                                 Value::of({{"basicData", basic}, {"goodsData", Value::of({{"num", 2}})}}));
    ticket.setBuyAndGetInfo(4);
    // The label gives the num of the good, 2, and is not multiplied by the 4 set above.
    CHECK(desk.textOf("fnt_rechargeTicket_get_num") == "2");
    put(ticket, -340, "cell_ticket");
    Widget_rechargePrivilege privilege(*desk.root);
    put(privilege, -100, "cell_privilege");
    const Value rewards = GameConfig::readDataByID("16308003")["goodsData"]["reward"];
    Widget_vipGift gift(*desk.root, Config_reward::getRewardTextureData(rewards), basic);
    put(gift, -220, "cell_vipgift");
}
