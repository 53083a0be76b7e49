// The house's notices, and their pictures, which are fetched once.
#pragma once

#include "game/frame/game_net.h"

#include <string>
#include <vector>

class Net_notice : public GameNet {
  public:
    // The notices of that type, "ingame" or "login", the first one first.
    void getNoticeList(const std::string& type,
                       std::function<void(const Value& error, const std::vector<Value>& notices)> callback);

    // Makes sure that the picture of a notice is here: of kind "banner" or "icon", by the notice's place in the
    // list. The callback gets what went wrong, or an empty text.
    void downloadDataFromUri(const std::string& url, int place, const std::string& kind,
                             std::function<void(const std::string& error)> callback);

    // The name of its file in `folder`.
    static std::string pictureOf(const std::string& kind, int place) {
        return kind + std::to_string(place) + ".jpg";
    }
    static constexpr const char* folder = "data://notice/";
};
