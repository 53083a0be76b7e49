/*
 * Finds the part that would improve one position of a cue, and shows it in a dialog with the
 * matching ways to go on. PartOffer::of() looks through the player's spares first and falls back
 * on a part still to be got; the kind it sets decides which group of buttons Dialog_equipShow
 * makes visible. A second dialog only describes a part given by its id.
 */
#include "game/older/part_exchange.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/older/cues.h"

namespace older {
namespace {
// The same part of the next quality, with which its id begins. None above the finest.
EquipPtr finer(const Equip& part) {
    // The first character of an id is the quality as a digit, so an id 3012 becomes 4012. The
    // bound keeps the digit from running past 5.
    if (part.quality() >= 5) return nullptr;
    std::string id = part.id;
    ++id.front();
    return Config_newEquip::getEquipByID(id);
}

// Stars count only between equal qualities: quality 3 without stars beats quality 2 with five. An
// equal part isn't better, so it is never offered.
bool isBetter(const Equip& part, const Equip* worn) {
    if (!worn) return true;
    return part.quality() != worn->quality() ? part.quality() > worn->quality() : part.star > worn->star;
}
} // namespace

// With a cue of quality 3, a worn part of 2 and better spares of 4 and then 3, the 4 is noted as
// useless and the 3 is returned as had. Only the first useless spare is kept. Without any better
// spare the kind stays at its default, and a worn part of quality 5 leaves the offer without a
// part.
PartOffer PartOffer::of(const ::Cue& cue, int position) {
    const EquipPtr worn = cue.getEquipByPos(position);
    PartOffer offer;
    for (const EquipPtr& spare : net<Net_newEquip>().getEquipList(position)) {
        if (!isBetter(*spare, worn.get())) continue;
        if (spare->quality() == cue.quality) return {spare, Kind::had};
        if (!offer.part) offer = {spare, Kind::useless};
    }
    if (!offer.part) offer.part = worn ? finer(*worn) : cue.getBackUpEquipByPos(position);
    return offer;
}

// The offer must have a part, as it is read at once.
Dialog_equipShow::Dialog_equipShow(const PartOffer& offer)
    : GameDialog("pop_equipShow", {"pop_equipDesc_in", "pop_equipDesc_out"}), offer_(offer) {
    const Equip& part = *offer_.part;
    get<gameui::Label>("txt_equipShow_name").setText(part.name());
    get<gameui::Label>("txt_equipShow_desc").setText(part.desc());
    get<gameui::Label>("txt_equipShow_num").setText(format("x %d", {Net_equip::getCountByID(part.id)}));
    part.createIcon(get("cont_equipShow_equip_icon"));
    for (const auto& [node, kind] : {std::pair{"nod_equipShow_1", PartOffer::Kind::needed},
                                     {"nod_equipShow_2", PartOffer::Kind::useless},
                                     {"nod_equipShow_3", PartOffer::Kind::had}})
        get(node).setVisible(kind == offer_.kind);
    // Each button hides the dialog first and fires its event from the callback. The inner capture
    // refers to the event itself, so it holds after tells() has returned.
    const auto tells = [this](Event<>& event) {
        return [this, &event] { dialogHide([&event] { event(); }); };
    };
    listen({{"btn_equipShow_cancel_evTapped", tells(evClose)},
            {"btn_equipShow_evTapped", tells(evClose)},
            {"btn_nod_equipShow_market_evTapped", tells(evToMarket)},
            {"btn_nod_equipShow_famous_evTapped", tells(evToFamous)},
            {"btn_nod_equipShow_ladder_evTapped", tells(evToLadder)},
            {"btn_equipDesc_confirm_evTapped", tells(evEquip)}});
}

Dialog_equipDesc::Dialog_equipDesc(const Args& args)
    : GameDialog("pop_equipDesc", {"pop_equipDesc_in", "pop_equipDesc_out"}) {
    // The id must belong to a known part, since the result is used unchecked.
    const EquipPtr part = Config_newEquip::getEquipByID(args[0].text());
    get<gameui::Label>("txt_equipDesc_name").setText(part->name());
    get<gameui::Label>("txt_equipDesc_desc").setText(part->desc());
    part->createIcon(get("cont_equipDesc_equip_icon"));
    listen({{"btn_equipDesc_cancel_evTapped", [this] { dialogHide(); }}});
}
} // namespace older
