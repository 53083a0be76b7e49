// Somebody who plays the whole game on virtual time: looks for buttons by their names, and taps them on the
// glass.
//
//     QUORVEL_PICTURES=/tmp/x QUORVEL_SCREEN=960x720 QUORVEL_LANGUAGE=zh-CN ./test journeys
//
// leaves pictures of the way in that folder; on another phone and in Chinese, if wanted. QUORVEL_RATE=120 plays at 120
// frames a second ("mixed": like a phone that loads), QUORVEL_LINE="0.03 0.37 50000" over a line with that delay, up to
// so much more by chance (seconds), and so many bytes a second. QUORVEL_SOUND=/tmp/x leaves there what each journey
// sounds like, with a list of what began when; assets/audio/source/heard.py looks for each in it.
#pragma once

#include "app/game/game.h"
#include "engine/core/test_clock.h"
#include "engine/host/picturefile.h"
#include "engine/net/memory_network.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/touch/tree.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/frame/director.h"
#include "game/session/net_guide.h"
#include "game/session/user_info.h"
#include "pool/physics.h"
#include "server/game/battles.h"
#include "server/game/server.h"
#include "tests/support/folder.h"
#include "tests/support/phone.h"
#include "tests/support/recording.h"

#include <SDL2/SDL.h>
#include <doctest/doctest.h>

#include <cstdlib>
#include <fstream>
#include <memory>
#include <string>

// What the game says it lacks: widgets, pictures, texts, records. A journey fails on each line that it hasn't
// announced.
struct Complaints : Appender {
    std::vector<std::string> lines;
    std::vector<std::string> announced; // parts of lines

    void append(const std::string& line) override {
        if (line.find("[INFO]") == line.npos && line.find("[DEBUG]") == line.npos) lines.push_back(line);
    }
    bool tell(const std::string& part) const {
        return std::any_of(lines.begin(), lines.end(),
                           [&](const std::string& line) { return line.find(part) != line.npos; });
    }
    void check() const {
        for (const std::string& line : lines)
            CHECK_MESSAGE(std::any_of(announced.begin(), announced.end(),
                                      [&](const std::string& part) { return line.find(part) != line.npos; }),
                          line);
    }
};

// Which sound began when, beside the recording.
struct Moments : Appender {
    Moments(const Recording& heard, const std::string& path) : recording(heard), file(path) {}
    void append(const std::string& line) override {
        if (const size_t at = line.find("Play "); at != line.npos)
            file << recording.seconds() << " " << line.substr(at) << "\n" << std::flush;
    }
    const Recording& recording;
    std::ofstream file;
};

struct Journey {
    const OwnFolder data;
    Phone phone;
    std::unique_ptr<Program> program;
    std::unique_ptr<Recording> recording;
    const std::shared_ptr<Complaints> complaints = std::make_shared<Complaints>();
    std::unique_ptr<MemoryNetwork> network;
    std::unique_ptr<GameServer> server;
    std::unique_ptr<Game> game;

    // On the phone of QUORVEL_SCREEN, unless the test needs one of its own.
    explicit Journey(const std::string& channel = "GUEST", int width = 0, int height = 640) {
        config().CHANNAL = config().CHANNAL_SDK = channel;
        if (const char* language = std::getenv("QUORVEL_LANGUAGE")) config().LOCALE = language;
        const char* const screen = std::getenv("QUORVEL_SCREEN");
        if (width == 0 && (!screen || std::sscanf(screen, "%dx%d", &width, &height) != 2))
            width = 1136, height = 640;
        const char* const heard = std::getenv("QUORVEL_SOUND");
        program = std::make_unique<Program>(
            Program::Options{width, height, data.path, heard ? AudioOutput::clock : AudioOutput::silent});
        static int number = 0;
        if (heard) {
            const std::string name = std::string(heard) + "/journey_" + std::to_string(++number);
            recording = std::make_unique<Recording>(program->audio, name + ".wav");
            const auto moments = std::make_shared<Moments>(*recording, name + ".txt");
            program->log.setLogLevel(Level::DEBUG);
            for (const Category about : {Category::AUDIO, Category::DRAVIKPLUGIN})
                program->log.getLogger(about).addAppender("moments", moments);
        }
        if (std::getenv("QUORVEL_LOG"))
            program->log.setLogLevel(Level::DEBUG), program->log.setConnectShow(true);
        for (const Category about : {Category::RES, Category::CONFIG})
            program->log.getLogger(about).addAppender("journey", complaints);
        network = std::make_unique<MemoryNetwork>();
        network->weather.delay = 0.01;
        if (const char* line = std::getenv("QUORVEL_LINE"))
            isSlow_ = std::sscanf(line, "%lf %lf %lf", &network->weather.delay, &network->weather.jitter,
                                  &network->weather.rate) > 0;
        server = std::make_unique<GameServer>(ServerSettings{});
        const Value welcome = Value::of({{"title", "Welcome"}, {"content", "The lamps are lit."}});
        server->notices = Value::list({Value::of({{"notice", welcome}})});
        REQUIRE(server->start() == "");
        start();
    }
    ~Journey() {
        game = nullptr;
        server = nullptr;
        network = nullptr;
        recording = nullptr;
        program = nullptr;
        complaints->check();
    }

    // Opens the game, or closes and opens it again.
    void start() {
        game = nullptr;
        cache::setPath("");
        game = std::make_unique<Game>(2);
        config().debugcfg.set("isLogIn", true); // the evening's notices were shown
        config().debugcfg.set("noCalendar", true);
    }

    // As long as those of wait(), but for the longest: no tap lasts for half a second.
    static double aFrame() { return nextFrame ? std::min(nextFrame(), 0.06) : 1.0 / 60; }

    // Nothing is drawn meanwhile.
    void wait(double seconds) {
        watch(seconds);
        if (isSlow_) settle();
    }
    // No longer than that on a slow line, either: while a finger holds on, or for a moment that will be over.
    void watch(double seconds) { program->app.run(seconds); }
    // As a player does on a slow line: until the screen takes touches again.
    void settle() {
        const auto now = [this] { return program->app.time(); };
        for (const double end = now() + 8; ui::touches().isLocked() && now() < end;)
            program->app.frame(aFrame());
    }

    // The phone sleeps for so long, the game put away: only the wall clock goes on all the time.
    void sleep(double seconds) {
        const auto happens = [](SDL_EventType type) {
            SDL_Event event{};
            event.type = type;
            SDL_PushEvent(&event);
        };
        happens(SDL_APP_WILLENTERBACKGROUND);
        program->host.step(aFrame());
        const double stall = std::min(seconds, Host::longestStall);
        program->app.setWallTime(program->app.wallTime() + seconds - stall);
        happens(SDL_APP_DIDENTERFOREGROUND);
        program->host.step(stall);
    }

    // The widget of that name that is seen; none when there is none.
    gameui::UIBase* find(const std::string& name) const {
        gameui::UIBase* found = nullptr;
        for (const StagePtr& stage : display().getStages()) search(*stage, name, found);
        return found;
    }
    bool sees(const std::string& name) const { return find(name) != nullptr; }
    // Lets time go by until it is there, ten seconds at most.
    bool awaits(const std::string& name, double seconds = 10) {
        const double end = program->app.time() + seconds;
        while (program->app.time() < end && !sees(name)) program->app.frame(aFrame());
        return sees(name);
    }

    // What the label of that name reads. Compare it with format("${KEY}", {}), in the player's language.
    std::string textOf(const std::string& name) {
        REQUIRE_MESSAGE(awaits(name), (name + " among " + names()));
        return dynamic_cast<gameui::Label&>(*find(name)).getText();
    }

    // Every name that is seen, for the message of a test that looked for another.
    std::string names() const {
        std::string all;
        for (const StagePtr& stage : display().getStages()) list(*stage, all);
        return all;
    }

    void tap(const std::string& name) {
        REQUIRE_MESSAGE(awaits(name), (name + " among " + names()));
        wait(0.7); // until it has come to rest
        tapAt(middle(*find(name)));
    }
    void tapAt(Point at) {
        touch(SDL_FINGERDOWN, at);
        touch(SDL_FINGERUP, at);
    }

    // The middle of a widget on the glass, or a part of its width away from it.
    static Point middle(const gameui::UIBase& widget, double aside = 0) {
        const Box box = widget.getLocalRect();
        return widget.getNode()->localToScreen(
            {(box.left + box.right) / 2 + aside * box.width(), (box.top + box.bottom) / 2});
    }

    // So far from a widget's upper left corner, for one of many alike: the third cell of a list.
    void tapIn(const std::string& name, Point at) {
        REQUIRE_MESSAGE(awaits(name), (name + " among " + names()));
        const Box box = find(name)->getLocalRect();
        tapAt(find(name)->getNode()->localToScreen({box.left + at.x, box.top + at.y}));
    }

    // Whether the last of the phone's own dialogs says this text of the game: "${NETWORK_FAILED}".
    bool wasAsked(const char* text) const {
        return !phone.asked.empty() && phone.asked.back().message == textkeys::replace(text);
    }

    // Puts a text into the phone's field at that widget, in place of what was there.
    void type(const std::string& name, const char* text) {
        REQUIRE_MESSAGE(awaits(name), (name + " among " + names()));
        const Point corner = find(name)->getNode()->localToScreen({0, 0});
        tapAt({corner.x + 200, corner.y + 20});
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = SDLK_END;
        SDL_PushEvent(&event);
        event.key.keysym.sym = SDLK_BACKSPACE;
        for (int i = 0; i < 20; ++i) SDL_PushEvent(&event);
        write(text);
    }
    // Into the field that has the focus.
    void write(const char* text) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        std::snprintf(event.text.text, sizeof event.text.text, "%s", text);
        SDL_PushEvent(&event);
        program->host.step(aFrame());
    }

    // At the launcher. They come once.
    void closeNews() {
        for (int i = 0; i < 200 && !sees("btn_luncher_startGame") && !sees("cont_launcher_login_bt"); ++i) {
            if (const auto* read = find("btn_luncherNotice_confirm")) tapAt(middle(*read));
            wait(0.1);
        }
        wait(1);
    }
    // From the launcher into the game, as a new guest or as the one that was there before.
    void enter() {
        closeNews();
        if (sees("btn_launcher_login_GUEST")) tap("btn_launcher_login_GUEST");
        tap("btn_luncher_startGame");
    }
    // Another server takes the old one's place.
    void serve(const ServerSettings& settings) {
        server = nullptr;
        server = std::make_unique<GameServer>(settings);
        REQUIRE(server->start() == "");
    }
    // To the lobby, as a player of some months.
    void come() {
        server->settings.grown = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        wait(3);
    }
    // The player as the server keeps it.
    const Player& kept() const { return *server->players.find(userInfo().getUid()); }
    // What the game shows is what the server has, once the last answers are there: the lobby is seen before the day's
    // chips are.
    void checkPurse() {
        const double end = program->app.time() + 2;
        for (const std::string currency : {"gem", "chip", "ticket", "piece", "masterTicket"}) {
            CAPTURE(currency);
            const auto shown = [&] { return userInfo().getCurNumByType(currency); };
            const auto had = [&] { return kept().info()[currency].number(); };
            while (shown() != had() && program->app.time() < end) program->app.frame(aFrame());
            CHECK(shown() == had());
        }
    }
    // Straight to that screen, as a player of some months: open("masterNormal", {"10806001"}).
    void open(const std::string& key, const std::vector<Value>& arguments = {}) {
        server->settings.grown = true;
        start();
        config().debugcfg.set("mode", key);
        config().debugcfg.set("arguments", Value::of());
        for (const Value& one : arguments) config().debugcfg["arguments"].add(one);
        config().debugcfg.set("isLoading", false);
        enter();
        if (isSlow_ || nextFrame) {
            for (double t = 0; t < 10 && userInfo().getUid().empty(); t += 0.1) wait(0.1);
            settle();
        }
        wait(1);
    }
    // From now on the way to a table goes through its loading screen, as on a phone. A large picture of the match that
    // comes later than that would hold it up, and is a fault.
    void loadAhead() {
        config().debugcfg.set("isLoading", true);
        display().textures.evLoaded.add([this](const Texture& picture) {
            if (config().debugcfg["isLoading"].truth() && picture.bytes() > 1 << 20 &&
                picture.uri().starts_with("res://ani/asset/game/") && !sees("cont_loading_ball"))
                complaints->lines.push_back("loaded late: " + picture.uri());
        });
    }
    // The same, and past the naming and the first shot: to the lobby.
    void arrive() {
        enter();
        tap("btn_createName_start");
        leaveLesson();
    }
    void leaveLesson() {
        REQUIRE(awaits("nod_guide_finger"));
        net<Net_guide>().finishGuide("17098003");
        wait(0.5);
        GDirector().refreshStage();
        GDirector().moudle("main");
        REQUIRE(awaits("btn_mainui_cue"));
    }

    // At a match's table: pulls the cue so far down its groove, and lets go.
    void pull(double part) {
        const gameui::UIBase& bar = *find("cut_powerBar_cue");
        const Point top = middle(bar);
        const DisplayNode& groove = *bar.getNode();
        const double pixels = part * (groove.localToScreen({0, 288}).y - groove.localToScreen({0, 0}).y);
        touch(SDL_FINGERDOWN, top);
        for (int i = 1; i <= 5; ++i) touch(SDL_FINGERMOTION, {top.x, top.y + pixels * i / 5});
        touch(SDL_FINGERUP, {top.x, top.y + pixels});
    }
    // Plays that stroke with a finger's precision: turns the aim by a tap, opens the spin when there is some, and pulls.
    void strike(const pool::Hit& hit) {
        const Point ball = find("nod_contentGame_cueBall")->getNode()->localToScreen({0, 0});
        const double length = std::hypot(hit.ax, hit.ay) / 60;
        const Point at{ball.x + hit.ax / length, ball.y - hit.ay / length};
        touch(SDL_FINGERDOWN, at);
        touch(SDL_FINGERMOTION, {at.x + 1, at.y});
        touch(SDL_FINGERMOTION, at);
        touch(SDL_FINGERUP, at);
        wait(0.2);
        if (hit.sx != 0 || hit.sy != 0) spin(hit);
        pull((std::floor(hit.force * 99.0 / pool::T_PHYSICS.HIT_MAX) + 0.5) / 99);
    }
    void spin(const pool::Hit& hit) {
        constexpr double radius = 155.0 / pool::ONE; // of the large ball on which it is chosen
        tap("btn_titleBg_tunning");
        wait(1);
        const Point at = find("nod_tunning")->getNode()->localToScreen({hit.sx * radius, hit.sy * radius});
        tapAt(at);
        wait(1);
    }
    // Whether the online match waits for this player's stroke, as its server sees it.
    bool isOnTurn() {
        const std::string uid = userInfo().getUid();
        const Battle* battle = server->keep<Battles>().last(uid);
        return battle && battle->room->referee().match().player == battle->room->seatOf(uid);
    }
    // Plays an online match on until the result is there; false when it takes too long. With little force all strokes
    // are fouls. Each touch draws a frame, which takes longest here: there are none on the other one's turns.
    bool playToTheEnd(double force = 0.6, int mostSeconds = 3000) {
        for (int second = 0; second < mostSeconds && !sees("btn_resultBg_left"); ++second) {
            wait(1);
            if (isOnTurn() && sees("cut_powerBar_cue")) pull(force);
        }
        return sees("btn_resultBg_left");
    }

    // The other one gives the match up, and only the server knows of it yet.
    template <class Phone> void endIn(const Battle& battle, Phone& other) {
        other.ask("play.give_up");
        while (!battle.room->isOver()) wait(1.0 / 60);
    }

    // A picture of what is seen, when QUORVEL_PICTURES names a folder for it.
    void shoot(const std::string& name) {
        const char* folder = std::getenv("QUORVEL_PICTURES");
        if (!folder) return;
        program->host.step(aFrame());
        std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
            << encodePng(display().capture());
    }

    // The same with the phone's last question in front, which is still to be answered.
    void shootQuestion(const std::string& name) {
        if (!std::getenv("QUORVEL_PICTURES")) return;
        native::Question question = phone.asked.back();
        question.answered = [](int) {};
        program->host.confirms.show(question);
        shoot(name);
        SDL_Event away{};
        away.type = SDL_KEYDOWN;
        away.key.keysym.sym = SDLK_ESCAPE;
        SDL_PushEvent(&away);
        program->host.step(aFrame());
    }

    // So many of them, each after so many seconds, when QUORVEL_FILM is set; else the time goes by.
    void film(const std::string& name, int pictures, double every) {
        if (!std::getenv("QUORVEL_FILM")) return wait(pictures * every);
        for (int i = 0; i < pictures; ++i) wait(every), shoot(name + "_" + std::to_string(100 + i));
    }

    // At a point of the view, in pixels.
    void touch(Uint32 type, Point at) {
        SDL_Event event{};
        event.type = type;
        const Size view = display().getViewSize();
        event.tfinger.x = static_cast<float>(at.x / view.width),
        event.tfinger.y = static_cast<float>(at.y / view.height);
        SDL_PushEvent(&event);
        // A finger is no quicker where there are more frames.
        const double end = program->app.time() + 1.0 / 60;
        do program->host.step(aFrame());
        while (program->app.time() < end - 1e-9);
    }

  private:
    bool isSlow_ = false; // the line, by QUORVEL_LINE

    static void search(DisplayNode& node, const std::string& name, gameui::UIBase*& found) {
        if (!node.isVisible()) return;
        if (auto* widget = static_cast<gameui::UIBase*>(node.uiObject); widget && widget->name() == name)
            found = widget;
        for (const NodePtr& child : node.children()) search(*child, name, found);
    }

    static void list(DisplayNode& node, std::string& all) {
        if (!node.isVisible()) return;
        if (auto* widget = static_cast<gameui::UIBase*>(node.uiObject); widget && !widget->name().empty())
            all += widget->name() + " ";
        for (const NodePtr& child : node.children()) list(*child, all);
    }
};
