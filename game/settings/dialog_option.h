// The settings: each acts at once, and is kept for this player on this phone.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <memory>
#include <string>
#include <vector>

class Widget_option : public GameWidget {
  public:
    explicit Widget_option(gameui::UIBase& father);

    void setNickName(const std::string& nickname);
    // Of the game, the server and the table's physics.
    void setVersion(const std::string& client, const Value& server);

  private:
    void addPair(const std::string& key);
    void addChoice(const char* key, int otherwise, const std::vector<const char*>& boxes);
    void addService();

    std::vector<std::unique_ptr<publicFuncs::addSwitch>> choices_;
};

class Dialog_option : public GameDialog {
  public:
    Dialog_option();
};
