// The shop: what everybody can look at, and what gems and tickets buy.
#include "game/frame/by_key.h"
#include "game/general/config_talk.h"
#include "game/session/badges.h"
#include "game/session/config_reward.h"
#include "game/session/net_newcue.h"
#include "game/session/net_props.h"
#include "game/session/net_recharge.h"
#include "game/session/user_info.h"
#include "server/game/orders.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
// Plays a player who shops, with phone and server in one process. userInfo() is what the phone
// believes and kept() what the server has on record for the same player, so a test can change one
// side, or both, and then compare them.
struct Shopper : Journey {
    Shopper() {
        // The three settings are switched on before enter(), so that the player comes in with them
        // already in force.
        server->settings.grown = server->settings.playMoney = server->settings.offers = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        wait(2);
    }

    double has(const char* currency) { return userInfo().getCurNumByType(currency); }
    // The store has the money; the lobby fetches what was bought.
    void pay(const char* goods) {
        // The counter is static, so it is shared by all Shoppers of the run and an id never comes
        // twice: if one test pays for order1 to order3, the next one goes on with order4.
        static int number = 0;
        const std::string id = "order" + std::to_string(++number);
        // The order is written straight into the server's record as not yet paid, and orderPaid
        // then finds it by its id, with no store involved. REQUIRE ends the test if the server
        // turns the payment down, since nothing after it would mean much.
        kept().part("orders").set(id, Value::of({{"rechargeID", goods}, {"isPaid", false}}));
        REQUIRE(orderPaid(*server, userInfo().getUid(), id));
        net<Net_recharge>().deliverOrders();
        wait(1);
        // Once the lobby has fetched the goods, no order may be left on the server, or the same
        // payment could be delivered a second time.
        CHECK(kept().part("orders").table()->fields().empty());
    }
    // Looks at rewards until there are no more.
    void takeAll() {
        // A reward's frame is given 1.5 to appear; only when none comes is the VIP welcome looked
        // for, so the two may follow each other in whatever order. The loop ends when neither is
        // there. With both on the screen, the welcome is tapped first.
        while (awaits("btn_frameTreasure", 1.5) || sees("btn_vip_1")) {
            tap(sees("btn_vip_1") ? "btn_vip_1" : "btn_frameTreasure");
            wait(0.8);
        }
    }
    // The widget of a list's cell that reads so, scrolled into sight.
    gameui::UIBase* cellThatReads(const std::string& list, const std::string& label,
                                  const std::string& text) {
        // The labels inside cells have the same name in each cell, so a name alone cannot pick one
        // out. The text decides, and a match counts only where a tap near it would still land
        // inside the list.
        REQUIRE(awaits(list));
        const gameui::UIBase& box = *find(list);
        const Box edges = box.getLocalRect();
        // The list's lower edge is turned into screen coordinates, because middle() gives screen
        // points and the two are compared below.
        const double foot = box.getNode()->localToScreen({0, edges.bottom}).y;
        // There are twenty looks with a drag of 90 after each, so before the last look the finger
        // has moved 19 times 90, which is 1710. A cell that needs more than that is reported as
        // not found.
        for (int i = 0; i < 20; ++i) {
            gameui::UIBase* found = nullptr;
            // The name is compared before the cast, since a dynamic_cast to a reference throws for
            // a widget that is no Label. If several labels read the same, the last one found wins.
            search(*box.getNode(), [&](gameui::UIBase& one) {
                if (one.name() == label && dynamic_cast<gameui::Label&>(one).getText() == text) found = &one;
            });
            // A caller may tap some way below the label, so 170 is kept free above the lower edge.
            // With the edge at 600, a label at 425 is taken, and a tap 145 below it, at 570, still
            // hits the list.
            if (found && middle(*found).y < foot - 170) return found;
            const Point at = middle(box);
            touch(SDL_FINGERDOWN, at);
            // Six steps of 15 bring the finger 90 up, and the other six motions repeat that point.
            // The finger is thus at rest when it lifts, and the list is not sent off with speed.
            for (int n = 1; n <= 12; ++n) touch(SDL_FINGERMOTION, {at.x, at.y - std::min(n, 6) * 15.0});
            touch(SDL_FINGERUP, {at.x, at.y - 90});
            wait(0.5);
        }
        // FAIL ends the test case here; the return after it only satisfies the compiler.
        FAIL("no cell reads " << text);
        return nullptr;
    }
    // Goes down the tree, parents before children. A hidden node ends the walk for its whole
    // branch, so widgets on hidden pages are not found. Nodes without a widget have a null
    // uiObject and are passed over, but their children are still visited.
    static void search(DisplayNode& node, const std::function<void(gameui::UIBase&)>& f) {
        if (!node.isVisible()) return;
        if (auto* widget = static_cast<gameui::UIBase*>(node.uiObject)) f(*widget);
        for (const NodePtr& child : node.children()) search(*child, f);
    }
    // Opens it, looks at it, and closes it with that button.
    void look(const char* dialog, const Args& args, const char* close, const std::string& picture) {
        const std::string name = dialog;
        // Many dialogs go through here in a single test, so a failing check has to say which one
        // was open.
        CAPTURE(name);
        openDialog(dialog, args);
        wait(2);
        program->host.step(Journey::aFrame());
        shoot(picture);
        const int calls = display().canvas.statistics().calls;
        MESSAGE(name, ": ", calls, " drawing calls");
        CHECK(calls <= 40); // the lobby included, where it can be seen
        // Some close at a tap beside them: that button lies behind all of the page. Packs have buttons of the same name.
        const gameui::UIBase& button = *find(close);
        // A button wider than 900 is taken for one that fills the space behind the page, and is
        // tapped near its edge, where the page does not cover it. The std::string makes the
        // comparison go by text; two plain pointers would be compared by address.
        const bool isBehind = button.getLocalRect().width() > 900,
                   isPack = close == std::string("btn_newYearGift");
        // The pack is asked about first, so its fixed point holds however wide the button is that
        // find came up with.
        tapAt(isPack ? Point{50, 45} : middle(button, isBehind ? -0.49 : 0));
        wait(1.5);
        // The next look begins from the lobby, so a dialog that stays open would lie under the
        // next one and add to its drawing calls.
        CHECK(!dialogManager().isAnyOpen());
    }
};
} // namespace

// One session visits the pages one after another, so each has to close completely before the next
// opens. The number handed to a dialog picks the page within it. What a page says goes into its
// picture; the checks are on the drawing calls and the closing.
TEST_CASE("each page of the shop opens, says what things cost, and is cheap to draw") {
    Shopper player;
    player.look("Dialog_recharge", {1}, "btn_recharge_close", "shop_chips");
    player.look("Dialog_recharge", {2}, "btn_recharge_close", "shop_gems");
    player.look("Dialog_recharge", {3}, "btn_recharge_close", "shop_tickets");
    player.look("Dialog_recharge", {4}, "btn_recharge_close", "shop_luckychips");
    player.look("Dialog_recharge", {5}, "btn_recharge_close", "shop_oneticket");
    player.look("Dialog_recharge", {6}, "btn_recharge_close", "shop_chipgoods");
    player.look("Dialog_shop", {1}, "btn_shop_close", "shop_exchange");
    player.look("Dialog_shop", {2}, "btn_shop_close", "shop_voices");
    player.look("Dialog_shop", {3}, "btn_shop_close", "shop_hotsale");
    player.look("Dialog_shop", {4}, "btn_shop_close", "shop_offers");
    player.look("Dialog_vipSystem", {}, "btn_vip", "shop_vip");
    player.look("Dialog_vipDesc", {}, "btn_vipDesc", "shop_vipdesc");
    player.look("Dialog_vipDesc", {1}, "btn_vipDesc", "shop_viprights");
    player.look("Dialog_vipDesc", {2}, "btn_vipDesc", "shop_vippack");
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
    // The amounts are noted beforehand because the checks below go by differences, whatever a new
    // player starts with.
    const double gems = player.has("gem"), tickets = player.has("ticket");
    player.tap("btn_titleGeneral_ticket");
    player.tap("btn_rechargeTicket_new_add");
    player.tap("btn_rechargeTicket_new_confirm");
    // This second tap follows the first without a pause and must buy nothing. Two purchases would
    // show below as 10 tickets more and 96 gems less, instead of 5 and 48.
    player.tapAt(player.middle(*player.find("btn_rechargeTicket_new_confirm"))); // too early
    player.wait(3);
    player.shoot("shop_tickets_bought");
    CHECK(player.has("ticket") == tickets + 5);
    CHECK(player.has("gem") == gems - 48);
    player.checkPurse();
    player.tap("btn_recharge_close");

    // Both sides are set by hand, so that phone and server agree on 200 before the exchange is
    // asked for.
    player.kept().info().set("masterTicket", 200);
    userInfo().set("masterTicket", 200);
    player.tap("btn_mainui_market");
    player.wait(2);
    // The good is chosen by its place in the list, as the names within the cells repeat.
    player.tapIn("scr_grandShop_shop", {100, 190}); // chips
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    player.shoot("shop_exchanged");
    player.takeAll();
}

// The dialog is sent from page to page without being closed in between, so each page has to clear
// away what the one before it showed.
TEST_CASE("pages without a tab sell chips with luck and a ticket at a time, and lead to the others") {
    Shopper player;
    const double gems = player.has("gem"), chips = player.has("chip"), tickets = player.has("ticket");
    openDialog("Dialog_recharge", {4});
    player.wait(2);
    player.tap("btn_rechargeChip_desc_confirm");
    player.tapAt(player.middle(*player.find("btn_rechargeChip_desc_confirm"))); // too early
    player.film("shop_luck", 40, 0.1);
    player.wait(1);
    player.shoot("shop_luck_told");
    // The early second tap must not have bought again, or 20 gems would be gone.
    CHECK(player.has("gem") == gems - 10);
    // How many chips come is a matter of luck, so no fixed number is expected. The purse says what
    // came, and the page must tell the same number.
    const double came = player.has("chip") - chips;
    CHECK(player.textOf("fnt_rechargeChip_history_get_num") == format("%'d", {came}));
    CHECK(player.textOf("txt_rechargeChip_desc") == format("${CHIPS_SUM}", {10, 2000, 1}));
    player.checkPurse();

    openDialog("Dialog_recharge", {5}); // turns to it
    player.wait(1);
    CHECK_FALSE(player.sees("btn_rechargeChip_desc_confirm"));
    player.tap("btn_rechargeTicket_confirm");
    player.film("shop_tear", 12, 0.1);
    player.wait(2);
    CHECK(player.has("ticket") == tickets + 1);
    // Counted from the start of the test: 10 gems for the chips and 10 for the ticket.
    CHECK(player.has("gem") == gems - 20);
    player.checkPurse();

    openDialog("Dialog_recharge", {6});
    player.wait(1);
    player.tap("btn_rechargePrivilege"); // to the chips
    player.wait(1);
    // The button belongs to the page that was left. That it is gone, and the list of chips is
    // there, shows that the page really changed instead of being covered.
    CHECK_FALSE(player.sees("btn_rechargePrivilege"));
    CHECK(player.sees("scr_recharge_chip_desc"));
    player.tap("btn_recharge_close");
    player.wait(1);

    openDialog("Dialog_vipDesc", {1});
    player.wait(2);
    player.tapIn("ver_vipDesc_content", {120, 40});
    player.film("shop_rights_slides", 6, 0.1);
    CHECK(player.sees("txt_space"));
    auto& list = dynamic_cast<gameui::ScrollPanel&>(*player.find("ver_vipDesc_content"));
    // The length with one text open is the measure for the check further down.
    const double grown = list.getScrollLength();
    player.wait(1);
    list.scrollTo(300);
    player.tapIn("ver_vipDesc_content", {120, 240}); // the fifth, which closes the first
    player.wait(1);
    player.shoot("shop_rights_cue");
    // The length is the same as with the first text open, so that one has closed as the fifth
    // opened, and the two take the same room. With both open the list would be longer.
    CHECK(list.getScrollLength() == grown);
    const std::string words = player.textOf("txt_rechargeVip_desc");
    // Only the end is compared, as the description begins with other words.
    CHECK(words.ends_with(format("${ID_00000962}", {}))); // of the cue that comes with it
}

TEST_CASE("a phone card for master tickets: which phone, and the credit is on its way") {
    Shopper player;
    player.kept().info().set("masterTicket", 100);
    userInfo().set("masterTicket", 100);
    player.tap("btn_mainui_market");
    player.wait(2);
    // The name comes from the same configuration as the goods, with its text keys replaced, so the
    // search follows the wording that the list shows.
    const std::string card =
        textkeys::replace(GameConfig::readDataByID("16220009")["basicData"]["name"].text());
    const Point name = player.middle(*player.cellThatReads("scr_grandShop_shop", "txt_grandShop_name", card));
    // The price lies 145 below the name, which is less than the 170 that cellThatReads keeps free,
    // so the tap cannot fall below the list.
    player.tapAt({name.x, name.y + 145}); // its price
    player.wait(1);
    player.shoot("shop_phone_sure");
    player.tap("btn_frameIcon_confirm");
    player.wait(1.5);
    player.shoot("shop_phone_won");
    // The card costs 60 of the 100 master tickets.
    CHECK(player.has("masterTicket") == 40);
    player.checkPurse();
    const auto cards = [&] { return net<Net_props>().getPropsCount("item"); };
    // Counted after the exchange, so the card just won is included and using it must bring the
    // number back down by one.
    const int before = cards();
    player.tap("btn_singleFrame_confirm");
    player.wait(1.5);
    // The number has the right length but must be refused with a message. The card has to survive
    // that, which the count after the second try shows: one card fewer, not two.
    player.write("12345678901"); // no phone has it
    player.tap("btn_frameInput_yes");
    player.wait(0.5);
    player.shoot("shop_phone_wrong");
    CHECK(player.sees("txt_frameInput_3"));
    // A full-width space (U+3000) follows the number, and the number must be accepted all the
    // same.
    player.type("cont_frameInput_enter", "13812345678\u3000");
    player.tap("btn_frameInput_yes");
    player.wait(1.5);
    player.shoot("shop_phone_done");
    CHECK(cards() == before - 1);
    // The phone's list and the server's must have the same number of entries once the card is used
    // up.
    CHECK(player.kept().part("props").table()->list().size() == net<Net_props>().getPropsList().size());
}

TEST_CASE("offers of the day: bought once each, and drawn anew, also as the day turns") {
    Shopper player;
    openDialog("Dialog_shop", {4});
    player.wait(2);
    const double gems = player.has("gem");
    // Buys the offer that the button's name leads to: one tap opens the question, the second
    // confirms it.
    const auto buy = [&] {
        player.tap("btn_slt_shopHotsaleSkill_bg_os");
        player.wait(1);
        player.tap("btn_frameIcon_confirm");
        player.wait(2);
    };
    buy();
    player.shoot("shop_offer_bought");
    // The offers are drawn, so the price is not known beforehand; it is enough that gems were
    // spent.
    CHECK(player.has("gem") < gems);
    CHECK(player.sees("spi_shopHotsaleSkill_geted"));
    player.checkPurse();
    // An offer already bought must not ask for confirmation again.
    player.tap("btn_slt_shopHotsaleSkill_bg_os");
    player.wait(1);
    CHECK_FALSE(player.sees("btn_frameIcon_confirm"));
    // The first new draw of the day is free and the second costs 10 gems, so the order of the two
    // prices matters. After each draw nothing may be marked as bought.
    for (const int price : {0, 10}) {
        const double before = player.has("gem");
        player.tap("btn_shop_tag_patch_refresh");
        player.wait(1);
        player.shoot("shop_offers_anew_" + std::to_string(price));
        player.tap("btn_frameIcon_confirm");
        player.wait(2);
        CHECK(player.has("gem") == before - price);
        CHECK_FALSE(player.sees("spi_shopHotsaleSkill_geted"));
        player.checkPurse();
    }
    // The last draw has taken the marks away. Without a new purchase there would be nothing for
    // the next day to clear, and the final check would hold in any case.
    buy();
    CHECK(player.sees("spi_shopHotsaleSkill_geted"));
    // 86400 seconds are a whole day, so the date changes whatever the time is now. The dialog
    // stays open and has to notice by itself.
    player.program->app.setWallTime(player.program->app.wallTime() + 86400);
    player.wait(10);
    CHECK_FALSE(player.sees("spi_shopHotsaleSkill_geted"));
}

TEST_CASE("a voice is bought once, and heard at the table") {
    Shopper player;
    openDialog("Dialog_shop", {2});
    player.wait(2);
    const std::string pack = "10201001";
    // The voice must not be owned at the start, or the check after the purchase would show
    // nothing.
    CHECK(!userInfo().checkHavedTalkPack(pack));
    // The second of the list; find knows the last one.
    const gameui::UIBase& list = *player.find("scr_shop_tag_desc_sound");
    // The point is put together from two sources: the column from the button that find returns,
    // the row from the list's upper edge, 160 further down.
    const double top = list.getNode()->localToScreen({0, list.getLocalRect().top}).y;
    player.tapAt({player.middle(*player.find("btn_shopTalk_get")).x, top + 160});
    player.wait(1);
    player.shoot("shop_voice_sure");
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    player.shoot("shop_voice_bought");
    CHECK(userInfo().checkHavedTalkPack(pack));
    player.checkPurse();
    player.tap("btn_shop_close");
    player.wait(1);

    BarePhone other;
    other.plays = false;
    leaveFor("clubReady");
    player.tap("btn_readyStart_start");
    other.play("play.apply", Value::of({{"id", 1}}));
    REQUIRE(player.awaits("cut_powerBar_cue", 20));
    player.wait(9);
    player.tap("btn_menuGame_l");
    player.wait(1);
    // The drum stands at the first voice that the player owns.
    const std::string& first = userInfo().get("talkPacks")[1].text();
    // The number of rows to turn, with its sign. If the drum stands at index 0 and the bought
    // voice has index 2, way is -2, and the finger moves two rows up to bring it in.
    const int way = Config_talk::getTalkPackIdx(first) - Config_talk::getTalkPackIdx(pack);
    const gameui::UIBase& drum = *player.find("slide_menuTalk_talkPack");
    // The height of a row, 45, in screen units. Taking the difference of two converted points
    // drops the drum's position and leaves the scale: at a scale of 0.8 a row is 36.
    const double row = drum.getNode()->localToScreen({0, 45}).y - drum.getNode()->localToScreen({0, 0}).y;
    const Point at = player.middle(drum);
    player.touch(SDL_FINGERDOWN, at);
    // The first twenty motions cover the whole way and the other twenty stay at its end, so the
    // drum is let go at rest and stands at the wanted row.
    for (int i = 1; i <= 40; ++i)
        player.touch(SDL_FINGERMOTION, {at.x, at.y + way * row * std::min(i, 20) / 20});
    player.touch(SDL_FINGERUP, {at.x, at.y + way * row});
    player.wait(1);
    player.shoot("shop_voice_menu");
    player.tapIn("ver_menuTalk_slt_talkBtn", {100, 30});
    player.wait(1);
    player.shoot("shop_voice_used");
    // Exactly one such message may reach the other phone: none would mean that the voice stayed on
    // this phone, two that it was sent twice.
    CHECK(std::count(other.heard.begin(), other.heard.end(), "play.talk") == 1);
}

TEST_CASE("a pack that is looked at stays open while the day turns") {
    Shopper player;
    openDialog("Dialog_newGift");
    player.wait(2);
    userInfo().refresh(); // as at midnight
    player.wait(2);
    CHECK(player.sees("btn_newGift_buy"));
}

TEST_CASE("who has a cue finds the pack that it comes in marked as theirs") {
    Shopper player;
    // The cue is bought by a direct call before the dialog opens, so the page has to learn from
    // the player's data that it is owned.
    net<Net_newCue>().buyCue("16209005", nullptr);
    player.wait(1);
    openDialog("Dialog_yearCueGift");
    player.wait(2);
    player.shoot("shop_cue_owned");
    CHECK(player.sees("spi_cueGift_done"));
    // Both signs must be there at once; the owned cue may mark its own pack only.
    CHECK(player.sees("spi_cueGift_buy")); // the other one
}

TEST_CASE("the month card lasts thirty days, and pays on each of them once") {
    Shopper player;
    player.pay("16301001");
    player.shoot("shop_card_came");
    player.takeAll();
    // The card is paid for once, before the loop. Days 1 to 30 each bring 20 gems, 600 in all; day
    // 31 is there to show that nothing more can be taken and that the card is for sale again.
    for (int day = 1; day <= 31; ++day) {
        CAPTURE(day);
        openDialog("Dialog_giftCard");
        player.wait(1.5);
        if (day == 1 || day == 30 || day == 31) player.shoot("shop_card_day" + std::to_string(day));
        CHECK(player.sees("btn_giftCard_get") == (day <= 30));
        CHECK(player.sees("btn_giftCard_buy") == (day == 31));
        CHECK(badges().isLit("giftCard") == (day <= 30));
        if (day <= 30) {
            const double gems = player.has("gem");
            player.tap("btn_giftCard_get");
            // Tapped again at once: the day must still pay 20 gems, not 40.
            player.tapAt(player.middle(*player.find("btn_giftCard_get")));
            player.wait(2);
            CHECK(player.has("gem") == gems + 20);
            player.takeAll();
            CHECK(player.sees("spi_giftCard_get_done"));
        }
        player.checkPurse();
        player.tap("btn_giftCard");
        player.wait(1);
        // The clock goes forward only after the dialog is closed, so the next turn of the loop
        // opens it on the new day.
        app().setWallTime(app().wallTime() + 86400);
        player.sleep(1);
        player.wait(1);
    }
}

TEST_CASE("a full purse holds no more on the phone than on the server, whatever pays into it") {
    Shopper player;
    player.kept().info().set("masterTicket", 200);
    // Each of the three starts at 1,999,999,999, so a gain of two or more would carry it past
    // 2,000,000,000. Only the server is changed here; the refresh below brings the phone to the
    // same amounts.
    for (const char* currency : {"gem", "chip", "ticket"}) player.kept().info().set(currency, 2e9 - 1);
    userInfo().refresh();
    player.wait(1);
    for (const char* goods : {"16302013", "16303001", "16301001"}) {
        player.pay(goods);
        // The rewards are looked at before the comparison, so that no frame is left in the way of
        // the next payment.
        player.takeAll();
        player.checkPurse();
    }
    net<Net_recharge>().exchange("16304001", 1, nullptr);
    openDialog("Dialog_giftCard");
    player.tap("btn_giftCard_get");
    player.takeAll();
    player.checkPurse();
    player.tap("btn_giftCard");
    player.tap("btn_mainui_market");
    player.wait(2);
    player.tapIn("scr_grandShop_shop", {100, 190}); // chips
    player.tap("btn_frameIcon_confirm");
    player.takeAll();
    // With chips already full, their number need not show that the exchange took place; the master
    // tickets that were spent do.
    CHECK(player.has("masterTicket") < 200);
    player.checkPurse();
}

TEST_CASE("who pays rises as VIP, is welcomed once to each level, and takes the day's reward") {
    Shopper player;
    player.pay("16302016"); // 1280 gems, and as many again the first time
    // This also taps away the welcomes to the VIP levels, which would otherwise cover the lobby's
    // buttons.
    player.takeAll();
    CHECK(userInfo().getCurNumByType("vipLv") == 4);
    CHECK(!badges().isLit("signIn.week")); // over long ago
    player.checkPurse();
    player.tap("btn_titleGeneral_vip");
    player.wait(2);
    // Read after the goods of the payment have come, so that a rise can only be due to the day's
    // reward.
    const double chips = player.has("chip");
    player.tap("btn_vip_get");
    player.wait(2);
    player.shoot("shop_vip_daily");
    CHECK(player.has("chip") > chips);
    player.takeAll();
    player.checkPurse();
}
