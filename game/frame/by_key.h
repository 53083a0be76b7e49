// How features reach one another: screens and dialogs by their keys. No feature includes another one.
//
//     leaveFor("masterReady");
//     leaveThroughLoading("masterNormal", {levelId});
//     openDialog("Dialog_friend", {"inGame"}, bound([this] { refresh(); }));
//
// What isn't built yet, or is mistyped, shows the tip "102001", and changes nothing.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

class GameDialog;
class Logic;

// What goes to a module or a dialog with its key. One that the caller has left out reads as nothing.
struct Args : std::vector<Value> {
    using vector::vector;
    const Value& operator[](size_t index) const;
};

// Removes every module, dialog and layer of the old screen, then opens the module of that key. False when
// there is none: the old screen is still there. With the second one the loading screen comes between them.
bool leaveFor(const std::string& key, const Args& args = {});
bool leaveThroughLoading(const std::string& key, const Args& args = {});

// Who waits until a dialog has gone: with or without its answer, which is `true` unless the dialog says more,
// and nothing when it was cut.
class DialogEnd {
  public:
    DialogEnd() = default;
    template <class F, std::enable_if_t<std::is_invocable_v<F&, const Value&>, int> = 0> DialogEnd(F f)
        : f_(std::move(f)) {}
    template <class F,
              std::enable_if_t<std::is_invocable_v<F&> && !std::is_invocable_v<F&, const Value&>, char> = 0>
    DialogEnd(F f) : f_([f = std::move(f)](const Value&) mutable { f(); }) {}

    explicit operator bool() const { return static_cast<bool>(f_); }
    void operator()(const Value& answer) const { f_(answer); }

  private:
    std::function<void(const Value&)> f_;
};

// Opens the dialog of that key. `closed` is told once, on the frame after the dialog has gone: also when a
// change of screens has cut it, and when there is no such dialog. `shown` is told when its opening clip has
// ended. A dialog that is open already gives way to the new one, unless it goes on with the new arguments.
void openDialog(const std::string& key, const Args& args = {}, DialogEnd closed = {},
                std::function<void()> shown = nullptr);
// With its closing clip. Nothing when it isn't open.
void closeDialog(const std::string& key);
// For who opens one unasked, and says nothing when there is none.
bool hasDialog(const std::string& key);

// The tip for a key that nothing has.
void tellMissing(const std::string& key);

// The modules and dialogs that can be opened, by key. A feature enters its own in its file modules.cpp, which
// the build finds:
//
//     void modulesOf_league(ModuleList& list) {
//         list.add<Logic_leagueEnroll>("leagueEnroll");
//         list.add<Dialog_leagueHistory>("Dialog_leagueHistory");
//     }
//
// A dialog is made with the caller's Args, or without any when it takes none.
class ModuleList {
  public:
    template <class T> void add(const std::string& key) {
        if constexpr (std::is_base_of_v<Logic, T>)
            modules_[key] = [] { return std::make_shared<T>(); };
        else if constexpr (std::is_constructible_v<T, const Args&>)
            dialogs_[key] = [](const Args& args) { return std::make_shared<T>(args); };
        else
            dialogs_[key] = [](const Args&) { return std::make_shared<T>(); };
    }

    bool has(const std::string& key) const { return modules_.contains(key); }
    bool hasDialog(const std::string& key) const { return dialogs_.contains(key); }
    std::vector<std::string> keys() const; // of the modules

    // None when there is no such module, or dialog.
    std::shared_ptr<Logic> make(const std::string& key) const;
    std::shared_ptr<GameDialog> makeDialog(const std::string& key, const Args& args) const;

  private:
    std::map<std::string, std::function<std::shared_ptr<Logic>()>> modules_;
    std::map<std::string, std::function<std::shared_ptr<GameDialog>(const Args&)>> dialogs_;
};
