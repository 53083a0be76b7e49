// The places of the grand prix: what is played for there, and who may come in.
#pragma once

#include "game/rules/contest.h"

#include <string>
#include <vector>

namespace gameui {
class Label;
class UIBase;
} // namespace gameui

// What every contest's sessions have.
struct ContestSession {
    std::string id, name, desc; // the last two are texts
    int maxFoul = 0;
    ContestWorths worths;
    Value icon, titleIcon; // pictures: the place, its name

    void read(const Fields& field) {
        field("basicData.id", id);
        field("basicData.name", name);
        field("basicData.desc", desc);
        field("modeData.maxFoul", maxFoul);
        field("rewardData", worths);
        field("textureData.icon", icon);
        field("textureData.titleIcon", titleIcon);
    }
};

struct GrandSession : ContestSession {
    static constexpr const char* family = "grand";

    double ante = 0;            // chips
    double least = 0, most = 0; // chips that a player must hold; most 0: any
    int cueLvLimit = 0;         // of the cue in hand; 0: any
    double maxMultiple = 0;     // 0: none
    bool isAllIn = false;       // for all that the poorer one has, without a multiple

    void read(const Fields& field) {
        ContestSession::read(field);
        field("modeData.ante.2", ante);
        field("modeData.admission.2", least);
        field.maybe("modeData.admission.3", most);
        field.maybe("modeData.cueLvLimit", cueLvLimit);
        field.maybe("modeData.maxMultiple", maxMultiple);
        field.maybe("modeData.isAllIn", isAllIn);
    }

    std::string admissionText() const;
    // The ante, or in its place the layout's words for all that one has.
    void showAnte(gameui::Label& amount, gameui::UIBase& allIn) const;
    // How high the stake may climb: the seal of that name, or those beside it for none and for all in.
    template <class Symbols> void showCap(const Symbols& symbols, const std::string& of) const {
        const std::string cap = of + "_multipleLimit";
        symbols["spi_" + cap + "_bg"].setVisible(maxMultiple > 0);
        symbols["spi_" + of + "_allIn"].setVisible(maxMultiple == 0 && isAllIn);
        symbols["spi_" + cap + "_bg_none"].setVisible(maxMultiple == 0 && !isAllIn);
        writeCap(symbols.template get<gameui::Label>("fnt_" + cap));
    }

  private:
    void writeCap(gameui::Label& text) const;
};

// "1.44", "2": without the crumbs that a product of decimals leaves.
std::string multipleText(double multiple);

// Their order, and where this player was last. Positions count from 1.
class Config_grand {
  public:
    // The last one is the first lesson. It has no card, and no way leads there but the lesson itself.
    static const std::vector<std::string>& getSessionList();
    static const GrandSession& at(int position);
    // 0 for an id that is none of them.
    static int positionOf(const std::string& id);

    static int getCurSession();
    static void setCurSession(int position);
};
