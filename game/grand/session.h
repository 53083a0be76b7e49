// The places of the contests: what is played for there, and who may come in.
#pragma once

#include "game/rules/grand.h"
#include "game/rules/phonefee.h"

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

struct GrandSession : ContestSession, GrandStakes {
    static constexpr const char *family = "grand", *lastVisit = "grandCache";
    // The last one is the first lesson. It has no card, and no way leads there but the lesson itself.
    static constexpr int lessons = 1;

    void read(const Fields& field) {
        ContestSession::read(field);
        GrandStakes::read(field);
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

struct PhoneFeeSession : ContestSession {
    static constexpr const char *family = "phonefee", *lastVisit = "phoneFeeCache";
    static constexpr int lessons = 0;

    PhoneFeeRules rules;
    std::string rewardDesc; // a text

    void read(const Fields& field) {
        ContestSession::read(field);
        rules.read(field);
        field("rewardData.rewardDesc", rewardDesc);
    }

    // What the places of its boards bring, as lists that begin with a text; and their rules.
    const Value& getPhoneFeeRankRewardDesc() const { return rank()["desc"]; }
    const std::string& getPhoneFeeRankRule() const { return rank()["ruleDesc"].text(); }

  private:
    const Value& rank() const { return records::byID(rules.rankRewardId)["basicData"]; }
};

// "1.44", "2": without the crumbs that a product of decimals leaves.
std::string multipleText(double multiple);
// "x 1.44"
std::string timesText(double multiple);

// A contest's sessions in their order, and where this player was last. Positions count from 1.
template <class Session> struct ContestConfig {
    static const std::vector<std::string>& getSessionList() { return records::idsOf(Session::family); }
    static const Session& at(int position) {
        return record<Session>(getSessionList().at(static_cast<size_t>(position) - 1));
    }
    // 0 for an id that is none of them.
    static int positionOf(const std::string& id);
    // Those that have a card.
    static int shown() { return static_cast<int>(getSessionList().size()) - Session::lessons; }

    static int getCurSession();
    static void setCurSession(int position);
};
using Config_grand = ContestConfig<GrandSession>;
using Config_phoneFee = ContestConfig<PhoneFeeSession>;
