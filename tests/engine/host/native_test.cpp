/*
 * Checks dialogs, web addresses and SDK calls without a device. Phone gives the dialogs' answers
 * and notes what was opened, while RecordingHost plays the SDK objects and records the calls made
 * to them. Answers and callbacks wait for the app to run, so the tests first see that nothing was
 * told, then run it and look again.
 */
#include "engine/core/app.h"
#include "engine/host/recordinghost.h"
#include "tests/support/phone.h"

#include <doctest/doctest.h>

#include <thread>

TEST_CASE("dialogs are answered once, after the frame that asked, by their button") {
    App app;
    Phone phone;
    phone.answers = {{"Quit?", 0}, {"Again?", 1}};
    std::string told;
    // The callback runs after this loop has ended, so it takes message by value. "Hello?" has no
    // answer in phone.answers and therefore tells nothing.
    for (const char* message : {"Quit?", "Again?", "Hello?"})
        native::confirm(message, "title", {"yes", "no"},
                        [&, message](int button) { told += message + std::to_string(button) + " "; });
    // This question is answered too, and having no callback must do no harm.
    native::confirm("Again?", "title", {"yes", "no"}, nullptr);
    CHECK(told == "");
    app.run(1);
    CHECK(told == "Quit?0 Again?1 ");
    CHECK(phone.asked.size() == 4);
}

TEST_CASE("only web addresses are opened") {
    Phone phone;
    for (const char* good : {"http://a.b/c?d=e", "HTTPS://a.b"}) CHECK(native::openUrl(good));
    for (const char* bad :
         {"", "a.b", "file:///etc/passwd", "javascript:x", "http://", "https://a b", "http://a\n.b", "://a"})
        CHECK_FALSE(native::openUrl(bad));
    // Two is the count of the good ones, so a refused address never got to the phone.
    CHECK(phone.opened.size() == 2);
}

TEST_CASE("the host application answers about its build and hands out the SDKs that it carries") {
    App app;
    RecordingHost host(app);
    host.channel = "HUAWEI";
    host.sdks = {"HUAWEI"};
    const auto application = hostBridge().bind("com.tarbello.dravikgame.DravikGameApplication");
    CHECK(application->call("getChannel").value() == "HUAWEI");
    const auto activity =
        hostBridge().bind("com.tarbello.dravikgame.DravikGame")->call("getActivity").object();
    REQUIRE(activity);
    CHECK(activity->call("isUseSdk", {"HUAWEI"}).value() == true);
    CHECK(activity->call("isUseSdk", {"BUGLY"}).value() == false);
    CHECK_FALSE(activity->call("getSdkHelper", {"BUGLY"}).object());

    const auto sdk = activity->call("getSdkHelper", {"HUAWEI"}).object();
    REQUIRE(sdk);
    sdk->call("setPlayerInfo", {"7", "Ann"});
    // The calls to the application and the activity are not recorded, only the one to the SDK.
    REQUIRE(host.calls.size() == 1);
    CHECK(host.calls[0].object == "HUAWEI");
    CHECK(host.calls[0].arguments[1].value() == "Ann");
}

TEST_CASE("what an SDK reports from its own thread arrives with the next frame, in order, also from a "
          "dropped callback") {
    App app;
    RecordingHost host(app);
    std::string told;
    const auto here = std::this_thread::get_id();
    // The join lets login return only after all three calls were made, so the empty text checked
    // below shows that they wait. onUnknown has no function in the callback and is passed over.
    host.answers["UC"]["login"] = [](const HostValues& arguments) {
        std::thread([callback = arguments[0].object()] {
            callback->call("onLoginFailed", {3});
            callback->call("onUnknown", {});
            callback->call("onLoginSuccess", {"sid"});
        }).join();
        return HostValue(true);
    };
    const auto sdk = host.bind("UC");
    const auto note = [&](const std::string& text) {
        CHECK(std::this_thread::get_id() == here);
        told += text + " ";
    };
    const HostCallback callback = {
        {"onLoginFailed", [&](const HostValues& values) { note(std::to_string(values[0].value().whole())); }},
        {"onLoginSuccess", [&](const HostValues& values) { note(values[0].value().text()); }}};
    CHECK(sdk->call("login", {host.implement("com.tarbello.sdk.uc.LoginCallback", callback)}).value() ==
          true);
    // The recorded login call still holds the callback as its argument. Clearing the list lets go
    // of it while its calls wait.
    host.calls.clear();
    CHECK(told == "");
    app.frame(1.0 / 60);
    CHECK(told == "3 sid ");

    // What a callback holds ends here, too, wherever the SDK lets go of it.
    std::thread::id ended;
    // The deleter notes the thread on which the last owner lets go. Once held is emptied, that
    // owner is the function inside the callback.
    std::shared_ptr<int> held(new int, [&](const int* one) { delete one, ended = std::this_thread::get_id(); });
    HostObjectPtr last = host.implement("com.tarbello.sdk.uc.LoginCallback", {{"onLoginFailed", [held](auto&) {}}});
    held = nullptr;
    std::thread([&] { last = nullptr; }).join();
    app.frame(1.0 / 60);
    CHECK(ended == here);
}
