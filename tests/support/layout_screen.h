// A screen on virtual time, with layout files that the test writes.
#pragma once

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/gameui.h"
#include "framework/touch/tree.h"
#include "tests/support/finger.h"
#include "tests/support/folder.h"

#include <fstream>
#include <string>

// The order of members matters: the touches, agent and finger are made from the app, so it comes
// first and goes last.
struct LayoutScreen {
    App app;
    Display display;
    ui::TouchTree touches{app.root()};
    Agent agent = app.root()->createAgent();
    Finger finger{app};
    TestFolder folder;
    std::string warnings; // a line each
    // Copied before the constructor's body replaces the warning hook, so the destructor can put
    // the earlier one back.
    const ViewHooks before = viewHooks();

    LayoutScreen() {
        // The hook holds this object's address, so the screen has to stay where it was made.
        viewHooks().warn = [this](const std::string& line) { warnings += line + "\n"; };
        ttffont::setStyle("text", {});
        gameui::setBaseUri("res://");
    }
    ~LayoutScreen() { viewHooks() = before; }

    // The stream closes at the end of the statement, so the text is on disk before anyone loads
    // it. Folders within the name aren't created.
    void write(const std::string& name, const std::string& text) const {
        std::ofstream(folder.path + "/res/" + name) << text;
    }

    // A file of these nodes, timelines and clips, 960 x 640 with its origin at the lower left.
    void file(const std::string& name, const std::string& nodes, const std::string& timelines = "",
              const std::string& clips = "") const {
        // The arguments are pasted inside Lua tables: several entries need commas between them,
        // and an empty string leaves an empty table.
        write(name, "return {Content = {Content = {ObjectData = {Size = {X = 960, Y = 640}, Children = {" +
                        nodes + "}}, Animation = {Speed = 1, Timelines = {" + timelines +
                        "}}, AnimationList = {" + clips + "}}}}");
        gameui::loadCCBFile("res://" + name);
    }

    gameui::Built layer(const std::string& nodes, const std::string& timelines = "",
                        const std::string& clips = "") {
        // Each call overwrites the same file and loads it again before building from it.
        file("screen.layd", nodes, timelines, clips);
        return gameui::newCCSLayer(agent, "res://screen.layd");
    }
};
