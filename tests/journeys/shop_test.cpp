// The shop: what everybody can look at, and what gems and tickets buy.
#include "game/frame/by_key.h"
#include "game/session/config_reward.h"
#include "game/session/net_recharge.h"
#include "game/session/user_info.h"
#include "journey.h"
#include "server/game/orders.h"
#include "server/game/rewards.h"

namespace {
struct Shopper : Journey {
    Shopper() {
        server->settings.grown = server->settings.playMoney = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        wait(2);
    }

    const Player& kept() { return *server->players.find(userInfo().getUid()); }
    double has(const char* currency) { return userInfo().getCurNumByType(currency); }
    // What the game shows is what the server has.
    void checkPurse() {
        for (const char* currency : {"gem", "chip", "ticket", "piece", "masterTicket"}) {
            CAPTURE(currency);
            CHECK(has(currency) == kept().info()[currency].number());
        }
    }
    // The store has the money; the lobby fetches what was bought.
    void pay(const char* goods) {
        static int number = 0;
        const std::string id = "order" + std::to_string(++number);
        kept().part("orders").set(id, Value::of({{"rechargeID", goods}, {"isPaid", false}}));
        REQUIRE(orderPaid(*server, userInfo().getUid(), id));
        net<Net_recharge>().deliverOrders();
        wait(1);
        CHECK(kept().part("orders").table()->fields().empty());
    }
    // Looks at rewards until there are no more.
    void takeAll() {
        while (awaits("btn_frameTreasure", 1.5) || sees("btn_vip_1")) {
            tap(sees("btn_vip_1") ? "btn_vip_1" : "btn_frameTreasure");
            wait(0.8);
        }
    }
    // Opens it, looks at it, and closes it with that button.
    void look(const char* dialog, const Args& args, const char* close, const std::string& picture) {
        const std::string name = dialog;
        CAPTURE(name);
        shoot("shop_before");
        program->host.step(1.0 / 60);
        const auto before = display().canvas.statistics().calls;
        openDialog(dialog, args);
        wait(2);
        program->host.step(1.0 / 60);
        shoot(picture);
        const auto calls = display().canvas.statistics().calls;
        MESSAGE(name, ": ", calls - before, " drawing calls, and ", before, " behind it");
        CHECK(calls - before <= 40);
        // Some close at a tap beside them: that button lies behind all of the page. Packs have buttons of the same name.
        const gameui::UIBase& button = *find(close);
        const bool isBehind = button.getLocalRect().width() > 900, isPack = close == std::string("btn_newYearGift");
        tapAt(isPack ? Point{50, 45} : middle(button, isBehind ? -0.49 : 0));
        wait(1.5);
        CHECK(!dialogManager().isAnyOpen());
    }
};
} // namespace

TEST_CASE("each page of the shop opens, says what things cost, and is cheap to draw") {
    Shopper player;
    player.look("Dialog_recharge", {1}, "btn_recharge_close", "shop_chips");
    player.look("Dialog_recharge", {2}, "btn_recharge_close", "shop_gems");
    player.look("Dialog_recharge", {3}, "btn_recharge_close", "shop_tickets");
    player.look("Dialog_shop", {1}, "btn_shop_close", "shop_exchange");
    player.look("Dialog_shop", {2}, "btn_shop_close", "shop_voices");
    player.look("Dialog_vipSystem", {}, "btn_vip", "shop_vip");
    player.look("Dialog_vipLevelUpTips", {5}, "btn_vip_1", "shop_viptips");
    player.look("Dialog_giftCard", {}, "btn_giftCard", "shop_card");
    player.look("Dialog_newGift", {}, "btn_newGift", "shop_newgift");
    player.look("Dialog_firstGift", {}, "btn_newGift", "shop_firstgift");
    player.look("Dialog_limitTimeSpecialGift", {}, "btn_newYearGift", "shop_festival");
    player.look("Dialog_yearCueGift", {}, "btn_newYearGift", "shop_cues");
    player.look("Dialog_grandShop", {}, "btn_grandShop_close", "shop_grand");
    player.look("Dialog_returnGift", {30000, 50000}, "btn_returnGift_close", "shop_return");
    player.look("Dialog_firstPay", {}, "btn_rechargeEve", "shop_firstpay");
}

TEST_CASE("tickets and voices for gems, prizes for master tickets") {
    Shopper player;
    const double gems = player.has("gem"), tickets = player.has("ticket");
    player.tap("btn_titleGeneral_ticket");
    player.tap("btn_rechargeTicket_new_add");
    player.tap("btn_rechargeTicket_new_confirm");
    player.tapAt(player.middle(*player.find("btn_rechargeTicket_new_confirm"))); // too early
    player.wait(3);
    player.shoot("shop_tickets_bought");
    CHECK(player.has("ticket") == tickets + 5);
    CHECK(player.has("gem") == gems - 48);
    player.checkPurse();
    player.tap("btn_recharge_close");

    player.kept().info().set("masterTicket", 200);
    userInfo().set("masterTicket", 200);
    player.tap("btn_mainui_market");
    player.wait(2);
    player.tapIn("scr_grandShop_shop", {100, 190}); // chips
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    player.shoot("shop_exchanged");
    player.takeAll();
}

TEST_CASE("a voice is bought once, and can be used at the table") {
    Shopper player;
    openDialog("Dialog_shop", {2});
    player.wait(2);
    const std::string pack = "10201001";
    CHECK(!userInfo().checkHavedTalkPack(pack));
    // The second of the list; find knows the last one.
    const gameui::UIBase& list = *player.find("scr_shop_tag_desc_sound");
    const double top = list.getNode()->localToScreen({0, list.getLocalRect().top}).y;
    player.tapAt({player.middle(*player.find("btn_shopTalk_get")).x, top + 160});
    player.shoot("shop_voice_sure");
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    player.shoot("shop_voice_bought");
    CHECK(userInfo().checkHavedTalkPack(pack));
    player.checkPurse();
}

TEST_CASE("the month card lasts thirty days, and pays on each of them once") {
    Shopper player;
    player.pay("16301001");
    player.shoot("shop_card_came");
    player.takeAll();
    for (int day = 1; day <= 31; ++day) {
        CAPTURE(day);
        openDialog("Dialog_giftCard");
        player.wait(1.5);
        if (day == 1 || day == 30 || day == 31) player.shoot("shop_card_day" + std::to_string(day));
        CHECK(player.sees("btn_giftCard_get") == (day <= 30));
        CHECK(player.sees("btn_giftCard_buy") == (day == 31));
        if (day <= 30) {
            const double gems = player.has("gem");
            player.tap("btn_giftCard_get");
            player.tapAt(player.middle(*player.find("btn_giftCard_get")));
            player.wait(2);
            CHECK(player.has("gem") == gems + 20);
            player.takeAll();
            CHECK(player.sees("spi_giftCard_get_done"));
        }
        player.checkPurse();
        player.tap("btn_giftCard");
        player.wait(1);
        app().setWallTime(app().wallTime() + 86400);
        player.sleep(1);
        player.wait(1);
    }
}

TEST_CASE("who pays rises as VIP, is welcomed once to each level, and takes the day's reward") {
    Shopper player;
    player.pay("16302016"); // 1280 gems, and as many again the first time
    player.takeAll();
    CHECK(userInfo().getCurNumByType("vipLv") == 4);
    player.checkPurse();
    player.tap("btn_titleGeneral_vip");
    player.wait(2);
    const double chips = player.has("chip");
    player.tap("btn_vip_get");
    player.wait(2);
    player.shoot("shop_vip_daily");
    CHECK(player.has("chip") > chips);
    player.takeAll();
    player.checkPurse();
}
