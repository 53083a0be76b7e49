/*
 * Puts the grand prix sessions into a carousel and passes on what is chosen there. The cards are
 * built in the order of the configuration, so a card's place in the row is also its session's
 * position, and the events carry that number. Opening the boards or the rules is left to those who
 * listen. An action slides the whole layer in and out.
 */
#include "game/grand/layer_grandlist.h"

#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"

using gameui::Button;
using gameui::Label;

namespace {
// The dot starts at 12 in the carousel, so the last card has it at 12 + 120 = 132.
constexpr double pointTravel = 120;
}

// What the place asks for, and the way in.
class Widget_grandReadySession : public Widget_contestSession {
  public:
    Widget_grandReadySession(gameui::UIBase& father, const GrandSession& session)
        : Widget_contestSession("slt_mainGrand", "btn_mainGrand_start", father) {
        showPicture(get("cont_mainGrand_icon"), session.icon);
        showPicture(get("cont_mainGrand_icon_1"), session.titleIcon);
        session.showAnte(get<Label>("fnt_mainGrand_number"), get("txt_mainGrand_number"));
        session.showCap(symbols(), "mainGrand");
        get<Label>("txt_mainGrand_desc").setText(session.admissionText());
        get("area_mainGrand_cueLimit").setVisible(session.cueLvLimit > 0);
        get<Label>("fnt_mainGrand_cueLimit").setText("Lv" + std::to_string(session.cueLvLimit));
    }
};

Layer_grandList::Layer_grandList(const gameui::Symbols& symbols, int current)
    : GameObject(symbols["cont_mainGrand"].getRtAgent()), symbols_(symbols),
      action_(make<GameAction>("layer_mainGrand", symbols)) {
    SessionCarousel::Cards cards;
    // Positions count from 1, as the places in the carousel do. At least one must be shown, since
    // the carousel takes its width from the first card.
    for (int position = 1; position <= Config_grand::shown(); ++position)
        cards.push_back(
            make<Widget_grandReadySession>(symbols["cont_mainGrand"], Config_grand::at(position)));
    carousel_ = make<SessionCarousel>(symbols["area_mainGrand"], symbols["cont_mainGrand"], std::move(cards),
                                      symbols["spi_mainGrand_page_point"], pointTravel, current);
    on(carousel_->evStart, [this](int session) { evStart(session); });
    on(carousel_->evSelect, [this](int session) { evSelect(session); });
    on(symbols.get<Button>("btn_mainGrand_rank").evTapped, [this](const gameui::Press&) { evRank(); });
    // The place is read when the button is tapped, so the rules are those of the card then in
    // front.
    on(symbols.get<Button>("btn_mainGrank_rule").evTapped,
       [this](const gameui::Press&) { evRule(carousel_->current()); });
}

void Layer_grandList::enter() {
    symbols_["CSD_mainGrand"].show();
    action_->playAction("mainGrand_in");
}

void Layer_grandList::leave() {
    action_->playAction("mainGrand_out", [this](bool played) {
        // Hidden only once the action has played to its end; if it is broken off, the layer stays
        // visible.
        if (played) symbols_["CSD_mainGrand"].hide();
    });
}
