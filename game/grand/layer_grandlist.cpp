#include "game/grand/layer_grandlist.h"

#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/grand/carousel.h"

using gameui::Button;
using gameui::Label;

namespace {
constexpr double firstPoint = 12, pointTravel = 120; // of the lit dot below the cards
} // namespace

Widget_grandReadySession::Widget_grandReadySession(gameui::UIBase& father, const GrandSession& session)
    : GameWidget("slt_mainGrand", father) {
    showPicture(get("cont_mainGrand_icon"), session.icon);
    showPicture(get("cont_mainGrand_icon_1"), session.titleIcon);
    session.showAnte(get<Label>("fnt_mainGrand_number"), get("txt_mainGrand_number"));
    session.showCap(symbols(), "mainGrand");
    get<Label>("txt_mainGrand_desc").setText(session.admissionText());
    get("area_mainGrand_cueLimit").setVisible(session.cueLvLimit > 0);
    get<Label>("fnt_mainGrand_cueLimit").setText("Lv" + std::to_string(session.cueLvLimit));
    listen({{"btn_mainGrand_start_evTapped", [this] { evStart(); }}});
}

void Widget_grandReadySession::setStartBtnState(bool isEnabled) {
    get<Button>("btn_mainGrand_start").setEnabled(isEnabled);
}

Layer_grandList::Layer_grandList(const gameui::Symbols& symbols, int current)
    : GameObject(symbols["cont_mainGrand"].getRtAgent()), symbols_(symbols),
      action_(make<GameAction>("layer_mainGrand", symbols)) {
    double width = 0;
    const int shown = static_cast<int>(Config_grand::getSessionList().size()) - 1;
    for (int position = 1; position <= shown; ++position) {
        const auto card =
            make<Widget_grandReadySession>(symbols["cont_mainGrand"], Config_grand::at(position));
        width = card->getSize().width;
        card->setPosition(width * (position - 1), 0);
        card->setStartBtnState(position == current);
        on(card->evStart, [this, position] { evStart(position); });
        cards_.push_back(card);
    }
    carousel_ = make<SessionCarousel>(symbols["area_mainGrand"], symbols["cont_mainGrand"],
                                      std::vector<std::shared_ptr<GameView>>(cards_.begin(), cards_.end()),
                                      width, current);
    const auto showPoint = [this](double part) {
        symbols_["spi_mainGrand_page_point"].setPosition(firstPoint + pointTravel * part, {});
    };
    showPoint(shown > 1 ? (current - 1.0) / (shown - 1) : 0);
    on(carousel_->evMoved, showPoint);
    on(carousel_->evPin, [this](int before, int now) {
        cards_[static_cast<size_t>(before) - 1]->setStartBtnState(false);
        cards_[static_cast<size_t>(now) - 1]->setStartBtnState(true);
        evSelect(now);
    });
    on(symbols.get<Button>("btn_mainGrand_rank").evTapped, [this](const gameui::Press&) { evRank(); });
    on(symbols.get<Button>("btn_mainGrank_rule").evTapped,
       [this](const gameui::Press&) { evRule(carousel_->current()); });
}

void Layer_grandList::enter() {
    symbols_["CSD_mainGrand"].show();
    action_->playAction("mainGrand_in");
}

void Layer_grandList::leave() {
    action_->playAction("mainGrand_out", [this](bool played) {
        if (played) symbols_["CSD_mainGrand"].hide();
    });
}
