/*
 * Plays text fields and dialogs through from event to picture. The tests push SDL events,
 * Host::step takes them in, and the checks look at the field's text, its focus, the pixels drawn
 * and the touches and keys that got through to the game. A question takes input before the fields
 * do, and a focused field before the game. The last test takes the way for Android, where the
 * system's own field is made through the host bridge and the text has to be carried to it and
 * back.
 */
#include "engine/core/app.h"
#include "engine/core/number.h"
#include "engine/host/host.h"
#include "engine/host/native.h"
#include "engine/host/picturefile.h"
#include "engine/host/recordinghost.h"
#include "engine/io/files.h"
#include "engine/view/ttffont.h"

#include <SDL2/SDL.h>
#include <doctest/doctest.h>

#include <cstdlib>
#include <fstream>

TEST_CASE("a line is edited by whole characters") {
    LineEditor line;
    line.insert("Zoë 你好");
    line.eraseBefore();
    line.move(-2);
    // The line break and the tab are dropped, so only "-" goes in. The caret stands behind the ë,
    // two characters before the end.
    line.insert("\n-\t");
    CHECK(line.text() == "Zoë- 你");
    line.moveTo(3); // in the middle of the ë
    // The ë fills bytes 2 and 3, so the caret goes back to 2 and the whole letter is erased. Had
    // it gone forward to 4, the "-" would be lost instead.
    line.eraseAfter();
    CHECK(line.text() == "Zo- 你");
    // Both moves are longer than the five characters of the line, and each erases at an end where
    // nothing is left to take.
    line.move(-9);
    line.eraseBefore();
    line.move(9);
    line.eraseAfter();
    // The broken byte becomes U+FFFD, which is one character of three bytes. That makes 999, and
    // of "more" only the "m" is taken, so the limit is 1000 characters and not bytes.
    line.setText(std::string(998, 'x') + "\xFF");
    line.insert("more");
    CHECK(line.text() == std::string(998, 'x') + "\xEF\xBF\xBDm");
}

// In place of the system's keyboard, which may cover what is typed into.
static SDL_Rect keyboardsPlace;
// It has SDL's name and signature, so the linker takes it in place of the library's function. The
// rectangle is copied because the pointer need not last beyond the call.
extern "C" void SDLCALL SDL_SetTextInputRect(const SDL_Rect* rect) {
    keyboardsPlace = *rect;
}

namespace {
// The two fields lie in the view's pixels, given as left, top, right and bottom, so a tap at 200,
// 110 hits name and one at 200, 160 hits secret. touches and keys count only what reaches the
// game. The fields come from host, which must therefore be declared before them.
struct Fixture {
    App app;
    Host host{app, {.width = 568, .height = 320}}; // half of the design's size
    int touches = 0, keys = 0;
    TextViewPtr name = host.textEntry.open({100, 100, 300, 130}),
                secret = host.textEntry.open({100, 150, 300, 180});

    Fixture() {
        files::setRoots({"", ""}); // the package is the machine's own disk
        // The second face of each style has the Chinese letters that the first lacks. The tests
        // need these fonts installed.
        ttffont::setStyle("text", {.faces = {"res://usr/share/fonts/truetype/lato/Lato-Bold.ttf",
                                             "res://usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"}});
        ttffont::setStyle("title",
                          {.faces = {"res://usr/share/fonts/opentype/league-spartan/LeagueSpartan-Bold.otf",
                                     "res://usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"}});
        secret->setPassWordMode();
        host.evTouch.add([this](const TouchInput&) { ++touches; });
        host.evKey.add([this](const KeyInput&) { ++keys; });
    }

    // SDL tells a finger's place as a fraction of the window, hence the division. All three events
    // are taken in one step, so a tap that reaches the game adds 3 to touches.
    void tap(float x, float y) {
        SDL_Event event{};
        event.tfinger.x = x / 568, event.tfinger.y = y / 320;
        for (const Uint32 type : {SDL_FINGERDOWN, SDL_FINGERMOTION, SDL_FINGERUP}) {
            event.type = type;
            SDL_PushEvent(&event);
        }
        host.step(1.0 / 60);
    }
    // SDL_TEXTINPUT brings finished text, and SDL_TEXTEDITING what an input method is still
    // composing. Each has its own member in the event. SDL2's buffers hold 32 bytes with the
    // closing zero, so longer text would be cut.
    void type(Uint32 kind, const char* text) {
        SDL_Event event{};
        event.type = kind;
        if (kind == SDL_TEXTINPUT)
            SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        else
            SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
        SDL_PushEvent(&event);
        host.step(1.0 / 60);
    }
    // Down and up are two events, so a press that reaches the game adds 2 to keys.
    void press(SDL_Keycode key) {
        SDL_Event event{};
        event.key.keysym.sym = key;
        for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
            event.type = type;
            SDL_PushEvent(&event);
        }
        host.step(1.0 / 60);
    }
};
} // namespace

TEST_CASE_FIXTURE(Fixture, "a tapped field takes keys and touches away from the game until another tap") {
    press(SDLK_g);
    CHECK(keys == 2);
    tap(200, 110);
    CHECK(name->isFocused());
    // A key alone writes no letter into the field, since letters come with SDL_TEXTINPUT.
    press(SDLK_g);
    type(SDL_TEXTEDITING, "ni");
    press(SDLK_BACKSPACE); // the input method's own
    CHECK(name->getText() == "");
    type(SDL_TEXTINPUT, "你 Ann");
    CHECK(name->getText() == "你 Ann");
    press(SDLK_TAB);
    CHECK(secret->isFocused());
    type(SDL_TEXTINPUT, "pass");
    CHECK(secret->getText() == "pass");
    SDL_StopTextInput(); // as the phone does when its keyboard is put away
    // The field still has the focus, yet the tap must bring the keyboard back.
    tap(200, 160);
    CHECK(SDL_IsTextInputActive());
    CHECK(touches == 0);
    CHECK(keys == 2);

    // A tap beside the fields does two things at once: it takes the focus away and still goes to
    // the game.
    tap(10, 10);
    CHECK(touches == 3);
    CHECK_FALSE(secret->isFocused());
    type(SDL_TEXTINPUT, "lost");
    CHECK(secret->getText() == "pass");
}

TEST_CASE_FIXTURE(Fixture, "the keyboard is told the field's place as the system counts") {
    host.textEntry.pixelsPerPoint = 2;
    tap(200, 110);
    // The field is 200 by 30 pixels at 100, 100. With two pixels to a point this gives 100 by 15
    // at 50, 50.
    const SDL_Rect place{50, 50, 100, 15};
    CHECK(SDL_RectEquals(&keyboardsPlace, &place));
}

TEST_CASE_FIXTURE(Fixture, "a question is whole after the graphics context was lost") {
    native::confirm("The connection is lost.", "Quorvel", {"Again", "Quit"}, nullptr);
    host.step(1.0 / 60);
    host.step(1.0 / 60);
    const Picture before = host.display.capture();
    // SDL makes the new context current, and what was loaded into the old one is not there. The
    // picture can only be the same if everything is loaded again after the reset event.
    const SDL_GLContext fresh = SDL_GL_CreateContext(SDL_GL_GetCurrentWindow());
    SDL_Event event{};
    event.type = SDL_RENDER_DEVICE_RESET;
    SDL_PushEvent(&event);
    host.step(1.0 / 60);
    CHECK(host.display.capture().pixels == before.pixels);
    SDL_GL_DeleteContext(fresh);
}

TEST_CASE_FIXTURE(Fixture, "a tap puts the caret between the letters next to it, also in a long text") {
    name->setText("iiiiiiiiWWWWWWWW");
    // The field begins at 100, so this tap falls before the middle of the first narrow letter.
    tap(102, 110);
    type(SDL_TEXTINPUT, "<");
    CHECK(name->getText() == "<iiiiiiiiWWWWWWWW");
    name->setText(std::string(80, 'W'));
    host.step(1.0 / 60); // moves its end into sight
    // Eighty wide letters do not fit into 200 pixels. Once the text has moved, its end lies at the
    // right edge, and a tap there must count the hidden part as well.
    tap(299, 110);
    type(SDL_TEXTINPUT, ">");
    CHECK(name->getText() == std::string(80, 'W') + ">");
}

TEST_CASE_FIXTURE(Fixture, "a question stands above all else, and is answered by a button or a key") {
    std::string told;
    // The message is copied into the callback, which runs after ask has returned. Its first three
    // letters and the button are noted, as in "Are0 " for the first button.
    const auto ask = [&](const std::string& message) {
        native::confirm(message, "quit game", {"confirm", "cancel"}, [&told, message](int button) {
            told += message.substr(0, 3) + std::to_string(button) + " ";
        });
    };
    ask("Are you sure to quit the game? 确定要离开吗？");
    ask("two");
    ask("three");
    host.step(1.0 / 60);
    host.step(1.0 / 60);
    // The picture is only written for people to look at, when the variable names a folder.
    if (const char* folder = std::getenv("QUORVEL_PICTURES"))
        std::ofstream(std::string(folder) + "/confirm.png", std::ios::binary)
            << encodePng(host.display.capture());
    tap(200, 110); // the text field below
    press(SDLK_g);
    CHECK(told == "");
    CHECK_FALSE(name->isFocused());
    // This is the first question's confirm button. The questions come one after another, so the
    // keys below answer the second and the third.
    tap(350, 210);
    CHECK(told == "Are0 ");
    // The back key chooses the second button and the return key the first.
    press(SDLK_AC_BACK);
    press(SDLK_RETURN);
    CHECK(told == "Are0 two1 thr0 ");
    CHECK(touches == 0);
    tap(10, 10);
    CHECK(touches == 3);
}

TEST_CASE_FIXTURE(Fixture, "a field goes where its node goes, and with it") {
    const NodePtr node = host.display.newStage2D()->createNode();
    const TextViewPtr field = host.textEntry.open(node, {200, 40});
    node->setPosition(300, 400); // in the design, which has twice the view's pixels
    // The position 300, 400 is 150, 200 in the view, and the size 200 by 40 is 100 by 20 there.
    // The field thus reaches from 150 to 250 and from 200 to 220.
    tap(170, 210);
    CHECK(field->isFocused());
    type(SDL_TEXTINPUT, "Zoë");
    CHECK(field->getText() == "Zoë");
    node->setPosition(300, 500);
    // The field now begins at 250, so the old place belongs to the game again.
    tap(170, 210);
    CHECK(touches == 3);
    tap(170, 260);
    CHECK(field->isFocused());
    // The test still holds the field, but it ends with its node, and the next tap there goes to
    // the game.
    node->remove();
    CHECK(!field->isFocused());
    tap(170, 260);
    CHECK(touches == 6);
}

TEST_CASE_FIXTURE(Fixture, "a short text in the place of a long one is seen whole") {
    const auto drawn = [&] {
        // Without the focus no caret can make the two pictures differ.
        name->setFocus(false);
        host.step(1.0 / 60);
        return host.display.capture().pixels;
    };
    name->setText("short");
    const auto wanted = drawn();
    name->setFocus();
    name->setText("a text that is much longer than the field that it is typed into");
    // This step lets the long text move along in the field. The short one must not keep that
    // shift, or its beginning would be cut off.
    host.step(1.0 / 60);
    name->setText("short");
    CHECK(drawn() == wanted);
}

TEST_CASE_FIXTURE(Fixture, "fields are drawn, and end with their owner or with the host") {
    host.display.newBgColorStage()->setMaskColor({0.04, 0.13, 0.21, 1});
    name->setHint("Your name");
    name->setBgColor({0.1, 0.36, 0.46, 1});
    secret->setBgColor({0.1, 0.36, 0.46, 1});
    tap(200, 160);
    type(SDL_TEXTINPUT, "secret");
    const Picture picture = host.display.capture();
    if (const char* folder = std::getenv("QUORVEL_PICTURES"))
        std::ofstream(std::string(folder) + "/textentry.png", std::ios::binary) << encodePng(picture);
    int bright = 0;
    // One byte of each pixel is looked at. The strongest channel set above is 0.46, about 117 of
    // 255, so values over 200 come from the letters.
    for (size_t i = 0; i < picture.pixels.size(); i += 4) bright += picture.pixels[i] > 200;
    CHECK(bright > 50);

    secret->remove();
    // Removing a field twice must do no harm.
    secret->remove();
    type(SDL_TEXTINPUT, "lost");
    CHECK(secret->getText() == "secret");
    CHECK(keys == 0);
}

namespace {
// Android's field, as its host tells of it.
struct AndroidsField : HostObject {
    std::map<std::string, std::string> said; // the last values of each method
    std::string text;
    bool isThere = true;

    bool has(const std::string&) const override { return true; }
    // The values are written one after another with a space behind each, so four colour numbers
    // become "1 0 0 1 ". Only the last call of a method is kept. A test may change text itself, as
    // if somebody had typed on the phone.
    HostValue call(const std::string& method, const HostValues& values) override {
        std::string& line = said[method] = "";
        for (const HostValue& one : values) line += written(one.value()) + " ";
        if (method == "setText") text = values[0].value().text();
        if (method == "remove") isThere = false;
        return method == "getText" ? HostValue(text) : HostValue();
    }
};
} // namespace

TEST_CASE("Android's own fields lie where ours would, and keep their text while they come and go") {
    App app;
    RecordingHost bridge(app);
    // The list shares the ownership, so a field can still be asked after the host has let go of
    // it.
    std::vector<std::shared_ptr<AndroidsField>> made;
    std::string rect;
    bridge.answers["com.tarbello.plugins.DravikTextView"]["createTextView"] = [&](const HostValues& values) {
        rect.clear();
        for (const HostValue& one : values) rect += written(one.value()) + " ";
        made.push_back(std::make_shared<AndroidsField>());
        return HostValue(made.back());
    };
    // The old name is kept and put back at the end, after the inner block has ended the host.
    const std::string system = std::exchange(native::hooks().osName, "Android");
    {
        Host host(app, {.width = 568, .height = 320});
        const auto passes = [&](int frames) {
            for (int i = 0; i < frames; ++i) host.step(1.0 / 60);
        };
        const NodePtr node = host.display.newStage2D()->createNode();
        const TextViewPtr field = host.textEntry.open(node, {200, 40});
        field->setText("Zo\u00eb");
        field->setHint("Your name");
        field->setTextColor({1, 0, 0, 1});
        // The node moves in each of these 16 frames, and no field is made before it has come to
        // rest.
        for (int x = 0; x <= 300; x += 20) node->setPosition(x, 400), passes(1);
        CHECK(made.empty()); // while it comes in
        passes(2);
        REQUIRE(made.size() == 1);
        // Left, top, width and height in the view's pixels, half of the design's 300, 400, 200 and
        // 40.
        CHECK(rect == "150 200 100 20 ");
        // What was set before the field existed is told when it is made, and so are values that
        // were never set, such as the background.
        const std::map<std::string, std::string> told = {
            {"setSingleLine", "1 "},   {"setPassWordMode", "0 "},    {"setHint", "Your name "},
            {"setFontSize", "14 "},    {"setTextColor", "1 0 0 1 "}, {"setHintColor", "1 1 1 0.6 "},
            {"setBgColor", "0 0 0 0 "}};
        for (const auto& [method, values] : told) CHECK(made[0]->said[method] == values);
        CHECK(made[0]->text == "Zo\u00eb");

        made[0]->text = "Otto";
        {
            // While the cover lives, Android's field is taken away. Its text is fetched first, and
            // the next field starts with it.
            const TextCover cover = host.textEntry.cover();
            passes(2);
            CHECK_FALSE(made[0]->isThere);
            CHECK(field->getText() == "Otto");
        }
        passes(2);
        REQUIRE(made.size() == 2);
        CHECK(made[1]->text == "Otto");
        CHECK_FALSE(made[1]->said.contains("setInputType"));
        field->setInputType(2);
        field->setPassWordMode();
        passes(1);
        CHECK(made[1]->said["setInputType"] == "2 ");
        CHECK(made[1]->said["setPassWordMode"] == "1 ");
        made[1]->text = "typed in the last moment";
        // No frame follows, so the removal itself has to fetch the last text.
        node->remove();
        CHECK_FALSE(made[1]->isThere);
        CHECK(field->getText() == "typed in the last moment");
    }
    native::hooks().osName = system;
}
