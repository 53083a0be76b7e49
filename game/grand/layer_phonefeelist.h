// The sessions of the phone-fee contest to choose from, and how the chosen one goes.
#pragma once

#include "game/grand/carousel.h"
#include "game/grand/session.h"

#include <map>
#include <string>

class GameAction;
class Widget_phoneFeeReadySession;

// Who leads the chosen session, where the player is, and until when its board runs.
class Widget_phoneFeeInfo : public GameWidget {
  public:
    Widget_phoneFeeInfo(gameui::UIBase& father, const PhoneFeeSession& session);

    Event<const PhoneFeeSession&, const std::string&> evRank; // the board that was shown last
    Event<const PhoneFeeSession&> evRule;

    void update(const PhoneFeeSession& session);
    const PhoneFeeSession& session() const { return *session_; }
    void setFirstRankInfo(const Value& entry); // nothing: nobody is ranked yet
    void setPlayerRankInfo(const Value& entry);

  private:
    void showTime(const std::string& settleId);

    const PhoneFeeSession* session_;
    const std::string points_; // the layout's words for them
    std::string rankIndex_;
};

// Works on layer_mainPhonefee in its owner's layout. Positions count from 1.
class Layer_phoneFeeList : public GameObject {
  public:
    explicit Layer_phoneFeeList(const gameui::Symbols& symbols);

    Event<int> evStart, evSelect;

    void create(int current);
    // How often the player has entered each today, by its id.
    void showEntries(const std::map<std::string, int>& used);
    void enter();
    void leave();
    const std::shared_ptr<Widget_phoneFeeInfo>& infoWidget() const { return info_; }

  private:
    const gameui::Symbols symbols_;
    const std::shared_ptr<GameAction> action_;
    std::vector<std::shared_ptr<Widget_phoneFeeReadySession>> sessions_;
    std::shared_ptr<SessionCarousel> carousel_;
    std::shared_ptr<Widget_phoneFeeInfo> info_;
};
