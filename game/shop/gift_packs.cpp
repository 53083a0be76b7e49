/*
 * Shows packs sold for money, in two families of dialogs. Those on the layout pop_newGift show one
 * pack at a time, filled from its record, and hide as soon as evGiftStatus is raised. Those built
 * on GiftActivity set the packs of an activity side by side; there each cell follows
 * yearGiftStatus and switches its own button, while the dialog stays open. Both families draw
 * rewards through GiftRewards in rows of three.
 */
#include "game/shop/gift_packs.h"

#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/pattern.h"
#include "game/rules/recharge.h"
#include "game/session/net_payments.h"
#include "game/session/net_recharge.h"
#include "game/session/user_info.h"
#include "game/shop/gift_rewards.h"

#include <algorithm>
#include <cmath>

using gameui::Button;
using gameui::Label;

namespace {
constexpr const char* packSheet = "res://ani/asset/main/spi/main_gift.plist";
// The one cue pack whose cell also shows the sprite spi_cueGift_title.
constexpr const char* rarePack = "16309006";
constexpr int packsInRow = 3;

bool isPackOwned(const char* id) {
    // Without a table in giftPackStatus nothing counts as owned, so both packs are then on offer.
    const Table* all = userInfo().get("giftPackStatus").table();
    return all && std::find(all->list().begin(), all->list().end(), Value(id)) != all->list().end();
}

// Whether the pack at that place of an activity can still be had.
bool isPackOpen(const char* activity, int place, const std::string& id) {
    // The state of a pack is -1 while it can be bought; every other number counts as bought. It is
    // looked up by activity, then place, then id.
    return userInfo().getLocalYearGiftBtnStatus(activity)[place][id].number() == -1;
}

void pay() {
    net<Net_payments>().pay();
}
} // namespace

// One widget serves both packs of Dialog_newGift: it is built once and filled anew on each step of
// the arrows.
class Widget_newGift : public GameWidget {
  public:
    explicit Widget_newGift(gameui::UIBase& father)
        : GameWidget("unit_newGift", father), price_(get<Label>("txt_newGift_5")),
          off_(get<Label>("txt_newGift_4")) {
        listen({{"btn_newGift_buy_evTapped", pay}});
    }

    void updateSurface(const Value& pack) {
        const Value &basic = pack["basicData"], &pictures = pack["textureData"];
        // The third entry of a price is its amount; the text takes the full price first and the
        // price to pay second.
        price_.fill({basic["totalPrice"][2].number(), basic["price"][2].number()});
        off_.fill({basic["discount"].number()});
        get<Label>("txt_newGift_1").setText(basic["desc"].text());
        showPicture(get("cont_title_text"), pictures["titleIcon"]);
        showPicture(get("cont_newGift_icon"), pictures["icon"]);
        showPicture(get("cont_newGift_reward_desc"), pictures["rewardDesc"]);
        // The container stays the same from pack to pack, so the cells of the former pack must go
        // first or the new ones would lie on top of them.
        if (rewards_) rewards_->remove();
        std::vector<GiftCell> cells = giftCells(pack["goodsData"]["reward"]);
        // This can only shorten the list: five rewards become three, and two stay two with no
        // empty cells added.
        cells.resize(std::min<size_t>(cells.size(), packsInRow));
        rewards_ = make<GiftRewards>(get("cont_newGift_reward"), cells, packsInRow, 10, 10);
    }

  private:
    // These read their patterns from the labels when the widget is built. Each fill starts from
    // that kept text, which is why a second pack can still be filled in after the first has
    // replaced the label's text.
    Pattern price_, off_;
    std::shared_ptr<GiftRewards> rewards_;
};

Dialog_newGift::Dialog_newGift() : GameDialog("pop_newGift", {"act_newGift_in", "act_newGift_out"}) {
    const bool isFirstOwned = isPackOwned(goods::newGifts[0]),
               isSecondOwned = isPackOwned(goods::newGifts[1]);
    areBothOpen_ = !isFirstOwned && !isSecondOwned;
    // The second pack comes up first only if the first alone is owned. In all other cases it is
    // the first, and the arrows show only if neither is owned.
    shown_ = isFirstOwned && !isSecondOwned ? 2 : 1;
    pack_ = make<Widget_newGift>(get("cont_unit_newGift"));
    listen({{"btn_newGift_evTapped", [this] { dialogHide(); }},
            {"btn_newGift_l_evTapped", [this] { step(-1); }},
            {"btn_newGift_r_evTapped", [this] { step(1); }}});
    on(userInfo().evGiftStatus, [this](const Value&) { dialogHide(); }); // one was bought
    showPack();
}

void Dialog_newGift::step(int by) {
    // Steps beyond either end stay where they are: from 2 a step of 1 gives 3, which is clamped
    // back to 2.
    shown_ = std::clamp(shown_ + by, 1, 2);
    showPack();
}

void Dialog_newGift::showPack() {
    // `shown_` counts from 1 and the array from 0, so 2 reads newGifts[1].
    pack_->updateSurface(Config_recharge::getRechargeByID(goods::newGifts[shown_ - 1]));
    get("btn_newGift_l").setVisible(areBothOpen_ && shown_ == 2);
    get("btn_newGift_r").setVisible(areBothOpen_ && shown_ == 1);
}

struct Widget_firstGift : GameWidget {
    explicit Widget_firstGift(gameui::UIBase& father) : GameWidget("unit_fristGift", father) {
        const Value& pack = GameConfig::readDataByID(goods::firstGift);
        get<Label>("txt_fristGift_price")
            .setText(format("${PRICE}", {pack["basicData"]["price"][2].number()}));
        // The rewards are not cut here as in Widget_newGift, so a fourth would begin a second row.
        make<GiftRewards>(get("cont_fristGift_reward"), giftCells(pack["goodsData"]["reward"]), packsInRow,
                          10, 10);
        listen({{"btn_fristGift_buy_evTapped", pay}});
    }
};

Dialog_firstGift::Dialog_firstGift() : GameDialog("pop_newGift", {"act_newGift_in", "act_newGift_out"}) {
    // The layout is shared with Dialog_newGift, but there is a single pack here and nothing for
    // the arrows to lead to.
    for (const char* arrow : {"btn_newGift_l", "btn_newGift_r"}) get(arrow).hide();
    make<Widget_firstGift>(get("cont_unit_newGift"));
    listen({{"btn_newGift_evTapped", [this] { dialogHide(); }}});
    on(userInfo().evGiftStatus, [this](const Value&) { dialogHide(); });
}

namespace {
// A pack of an activity. Its widgets have names with `kind`: btn_cueGift, spi_cueGift_done ...
class ActivityPack : public GameWidget {
  public:
    // `layout` picks the layout and `kind` builds the widget names, so a layout used here must
    // follow the naming: with cueGift the button is btn_cueGift and the texts are
    // txt_cueGift_desc_1 and _2.
    ActivityPack(const char* layout, const std::string& kind, gameui::UIBase& father, const Value& pack)
        : GameWidget(layout, father), kind_(kind) {
        const Value& basic = pack["basicData"];
        Pattern(label("txt_" + kind + "_desc_1")).fill({basic["totalPrice"][2].number()});
        // The share taken off is turned into tenths still to pay: a discount of 0.3 gives 10 - 3 =
        // 7.
        Pattern(label("txt_" + kind + "_desc_2")).fill({10 - std::round(basic["discount"].number() * 10)});
        listen({{"btn_" + kind + "_evTapped", pay}});
    }

    // Works in both directions, so it can be called again for every change of state.
    void setBuyBtnStatus(bool isBought) {
        get("spi_" + kind_ + "_buy").setVisible(!isBought);
        get("spi_" + kind_ + "_done").setVisible(isBought);
        get<Button>("btn_" + kind_).setEnabled(!isBought);
    }

  protected:
    Label& label(const std::string& name) { return get<Label>(name); }

  private:
    const std::string kind_;
};

struct Widget_limitTimeGift : ActivityPack {
    Widget_limitTimeGift(gameui::UIBase& father, const Value& pack)
        : ActivityPack("slt_newYearGift", "newYearGift", father, pack) {
        label("txt_newYearGift_price").setText(format("${PRICE}", {pack["basicData"]["price"][2].number()}));
        showPicture(get("cont_newYearGift_icon"), pack["textureData"]["titleIcon"]);
        make<GiftRewards>(get("cont_newYearGift_reward"), giftCells(pack["goodsData"]["reward"]), packsInRow,
                          10, 10);
    }
};

struct Widget_cueGiftReward : ActivityPack {
    Widget_cueGiftReward(gameui::UIBase& father, const Value& pack)
        : ActivityPack("slt_cueGift", "cueGift", father, pack) {
        Pattern(label("txt_cueGift_desc_3")).fill({pack["basicData"]["price"][2].number()});
        showPicture(get("cont_cueGift_title"), pack["textureData"]["titleIcon"]);
        showPicture(get("cont_cueGift_icon"), pack["textureData"]["cueIcon"]);
        get("spi_cueGift_title").setVisible(pack["id"].text() == rarePack);
        std::vector<GiftCell> cells = giftCells(pack["goodsData"]["reward"]);
        cells.resize(std::min<size_t>(cells.size(), packsInRow)); // the cue has its own picture
        make<GiftRewards>(get("cont_cueGift_reward"), cells, packsInRow, 10, 10);
    }
};
} // namespace

// Both activities use one layout that holds a list and a title for each of them; `look` names the
// pair to show, and the kind of cell follows from the activity.
GiftActivity::GiftActivity(const Look& look)
    : GameDialog("pop_newYearGift", {"act_newYearGift_in", "act_newYearGift_out"}) {
    // One side is a std::string, so the characters are compared and not the two pointers.
    const bool isCues = look.activity == std::string(goods::cuePacks);
    for (const char* part : {"spi_newYearGift_title", "txt_newYearGift_title"}) get(part).setVisible(isCues);
    get(look.title).show();
    showFrame(get("cont_newYearGift_icon"), packSheet, look.picture);
    listen({{"btn_newYearGift_evTapped", [this] { dialogHide(); }}});

    auto& list = get<gameui::ListViewPanel2>(look.list);
    list.show();
    // Adds up the widths of the cells so that a short row can be centred below: a list 900 wide
    // with two cells of 300 has 300 left and moves by 150. The builder holds a reference to this
    // local, so `fill` has to make its cells before it returns.
    double width = 0;
    list.fill(Config_recharge::getGiftDataByType(look.activity),
              [this, isCues, &width, activity = look.activity](gameui::UIBase& father, const Value& pack,
                                                               int place) {
                  std::shared_ptr<ActivityPack> cell;
                  if (isCues)
                      cell = make<Widget_cueGiftReward>(father, pack);
                  else
                      cell = make<Widget_limitTimeGift>(father, pack);
                  // The activity, place and id are captured with the cell because the state is
                  // read from userInfo() anew each time, not from the pack's record.
                  const auto showState = [cell = cell.get(), activity, place, id = pack["id"].text()] {
                      cell->setBuyBtnStatus(!isPackOpen(activity, place, id));
                  };
                  cell->on(userInfo().changed("yearGiftStatus"), [showState](const Value&) { showState(); });
                  // The event only tells of later changes, so the first state has to be set by
                  // hand.
                  showState();
                  width += cell->getSize().width;
                  return cell;
              });
    // Beside those with cues stands the host.
    if (const double rest = list.getSize().width - width; rest > 0 && !isCues)
        list.setPosition(list.getPosition().x + rest / 2);
}

Dialog_limitTimeSpecialGift::Dialog_limitTimeSpecialGift()
    : GiftActivity({goods::festivalPacks, "lpl_newYearGift_1", "txt_cueGift_desc_newYearGift",
                    "img_gift_happynewyear.png"}) {
    make<GameAction>("act_newYearGiftFX", get("cont_newYearGift_act"))->repeatAction("act_newYearGiftFX");
}

Dialog_yearCueGift::Dialog_yearCueGift()
    : GiftActivity({goods::cuePacks, "lpl_newYearGift_2", "txt_cueGift_desc_cueGift", "img_gift_cues.png"}) {}
