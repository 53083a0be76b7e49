// The launcher's dialogs. They lie on the layer that outlives a change of screens.
#pragma once

#include "engine/core/value.h"
#include "engine/host/textview.h"
#include "game/frame/dialog.h"

#include <array>
#include <functional>
#include <string>
#include <vector>

// A toast with a text of the game: "${LOGIN_FAILED}".
void showTip(const char* text);

// Newer files haven't come. The player learns why, and tries again or quits; `ofLine` is the question when it was the
// line, with its two buttons.
void askForUpdate(const std::string& error, std::array<const char*, 3> ofLine, std::function<void()> again);

class DialogAgreement : public GameDialog {
  public:
    DialogAgreement();
};

// Account and password, or with the type "PHONE" a phone number and the code sent to it. Calls back when the
// player confirms, with both as they were typed.
class DialogBetaLogin : public GameDialog {
  public:
    using Callback = std::function<void(const std::string& account, const std::string& password)>;
    DialogBetaLogin(const std::string& type, Callback callback);

  private:
    void onShown() override;
    void onHiding() override { closeFields(); }
    void release() override;

    TextViewPtr openField(const char* node, double width, const char* hint);
    void closeFields();
    void getCode();
    void countDown(int seconds);

    const bool isPhone_;
    const Callback callback_;
    TextViewPtr account_, password_;
};

// What the server has to say before the game; calls back when the player has closed it.
class DialogLoginNotice : public GameDialog {
  public:
    DialogLoginNotice(const Value& notices, std::function<void()> callback);
};

// Why the server lets nobody in. Its buttons end the program.
class DialogServerNotice : public GameDialog {
  public:
    explicit DialogServerNotice(const Value& notices);
};

// A newer package has to be fetched, or with `isPackage` false newer resources, by starting again.
class DialogUpdatePackage : public GameDialog {
  public:
    explicit DialogUpdatePackage(bool isPackage);

    Event<> evOpenUrl; // the player wants to fetch it
};
