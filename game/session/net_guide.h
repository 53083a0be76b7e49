// Marks of the tutorial, so that the server sees how far new players get.
#pragma once

#include "game/frame/game_net.h"

class Net_guide : public GameNet {
  public:
    void finishGuide(const std::string& guideId, Callback callback = nullptr) {
        send("guide.finishGuide", guideId, std::move(callback));
    }
    void finishGameGuide(const std::string& guideId, Callback callback = nullptr) {
        send("guide.finishGameGuide", guideId, std::move(callback));
    }
    void finishSendMailGuide(const std::string& guideId, Callback callback = nullptr) {
        send("guide.finishSendMailGuide", guideId, std::move(callback));
    }

    // How the lesson with the coach went, for the player's title.
    void guideTitleRole(const Value& record, Callback callback) {
        sendRequest(std::move(callback), "guide.guideTitleRole", record);
    }

    // The next lesson of the lobby; none when there is nothing to teach yet.
    static std::string checkIsSystemGuide();

  private:
    void send(const std::string& cmd, const std::string& guideId, Callback callback) {
        sendRequest(std::move(callback), cmd, Value::of({{"guideId", guideId}}));
    }
};

// The usual way to set a mark: asks the server, books it, then calls back; also when that has failed, so that the
// player goes on. What is marked already calls back at once.
void mark(const std::string& guideId, std::function<void()> done = nullptr);
