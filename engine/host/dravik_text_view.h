// A text field of Android's own, which lies over the game and stays where it was made.
#pragma once

#include "engine/host/bridge.h"
#include "engine/view/color.h"
#include "engine/view/geometry.h"

#include <string>

class DravikTextView {
  public:
    // Whether the phone has such fields.
    static bool isHere();
    explicit DravikTextView(const Box& rect); // in pixels of the view
    ~DravikTextView();
    DravikTextView(const DravikTextView&) = delete;
    DravikTextView& operator=(const DravikTextView&) = delete;

    void setSingleLine(bool single = true) { call("setSingleLine", {single ? 1 : 0}); }
    void setPassWordMode(bool hidden = true) { call("setPassWordMode", {hidden ? 1 : 0}); }
    void setHint(const std::string& hint) { call("setHint", {hint}); }
    void setFontSize(double size) { call("setFontSize", {size}); } // in the phone's units: 14 is a common text
    void setInputType(int type) { call("setInputType", {type}); }
    void setText(const std::string& text) { call("setText", {text}); }
    std::string getText() const;
    void setBgColor(const Color& color) { paint("setBgColor", color); }
    void setTextColor(const Color& color) { paint("setTextColor", color); }
    void setHintColor(const Color& color) { paint("setHintColor", color); }

  private:
    void call(const char* method, const HostValues& values);
    void paint(const char* method, const Color& color) { call(method, {color.r, color.g, color.b, color.a}); }

    HostObjectPtr view_; // none when the host has failed to make it
};
