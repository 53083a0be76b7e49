// What lives as long as the player: the record, what the player owns, and how it all is loaded.
#pragma once

#include "framework/base/async.h"
#include "game/session/user_info.h"

#include <string>
#include <vector>

// Marks of the tutorial, so that the server sees how far new players get.
class Net_guide : public GameNet {
  public:
    void finishGuide(const std::string& guideId, Callback callback = nullptr) {
        send("guide.finishGuide", guideId, callback);
    }
    void finishGameGuide(const std::string& guideId) { send("guide.finishGameGuide", guideId, nullptr); }
    void finishSendMailGuide(const std::string& guideId, Callback callback) {
        send("guide.finishSendMailGuide", guideId, callback);
    }

  private:
    void send(const std::string& cmd, const std::string& guideId, Callback callback) {
        sendRequest(std::move(callback), cmd, Value::of({{"guideId", guideId}}));
    }
};

// Made after login by the game's entry, once.
class GameSession : public GameNet {
  public:
    GameSession();
    ~GameSession() override;

    UserInfo user;
    Net_guide guide;

    // One request of the first loading. Features add theirs in the order in which they are to be asked.
    struct Pull {
        std::string name;
        async::Task task;
    };
    std::vector<Pull> pulls;

    // What a plain pull has brought, by its name: the whole reply.
    const Value& pulled(const std::string& name) const { return pulled_[name]; }

  private:
    enum class OnError { fail, goOn };
    Pull plain(const std::string& name, const std::string& cmd, const Value& args,
               OnError onError = OnError::fail);

    Value pulled_ = Value::of();
};

GameSession& session();
