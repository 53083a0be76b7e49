// "login": the older way in, from a running game. That ends first, and its session with it.
#pragma once

#include "game/frame/logic.h"
#include "game/launcher/login_controller.h"

namespace older {
// Logs in as soon as it is known who plays, and shows the news only when the game is to start. Before the house opens
// its door lets in whoever has knocked often enough. Knows two ways more: a phone number with the code sent to it, and
// the maker's own account. Asks before it fetches newer files.
class Login : public Login_new {
  public:
    Login(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame);

  private:
    void connected() override;
    void choose(const std::string& type) override;
    void hold(const std::string& type, const Value& record) override;
    void startGame() override;
    void offerUpdate(std::function<void(bool goOn)> answer) override;
    void handOver(const Value& reply) override;
    void logOut() override;
    void knock();
    void askWho(const std::string& type);
    void logIn();
    void logInByPhone();
    void logInAtMaker();
    void notKnown(const char* text);
    void forget();

    std::shared_ptr<GameWidget> moreWays_; // goes with the scene
    Value loginReturnData_;                // none before the server has let the player in
    bool changesAccount_ = false;          // the store would let the last player in again
    bool wantsUpdate_ = false;
    int klickTimes_ = 0;
    bool isKlickEnough_;
};

class Logic_login : public Logic {
  public:
    void start(const Args&) override;
};
} // namespace older
