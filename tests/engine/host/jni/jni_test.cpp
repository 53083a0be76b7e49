/*
 * Drives the JNI bridge against a Java test SDK. Values go from C++ through the bridge into Java
 * methods, and Java's own calls come back through the objects that implement makes. Such a call
 * does not run its C++ function at once but waits for App::frame, which the tests call by hand. A
 * failed call gives an empty answer instead of throwing, and the fixture gathers what the bridge
 * says about faults.
 */
#include "engine/core/app.h"
#include "engine/core/removable.h"
#include "engine/host/jni/jni_bridge.h"
#include "tests/support/java.h"

#include <doctest/doctest.h>
#include <thread>

namespace {
// The order of the members matters: bridge is built from app and writes to faults, and sdk is
// fetched through bridge. They end in the opposite order.
struct Host {
    App app;
    std::vector<std::string> faults;
    JniBridge bridge{app, java(), loader(), [this](const std::string& fault) { faults.push_back(fault); }};
    HostObjectPtr sdk = bridge.bind("com.tarbello.sdk.TestSdk")->call("getInstance").object();
};
constexpr const char* listener = "com.tarbello.sdk.TestSdk$Listener";
} // namespace

TEST_CASE("methods are found by name and take what they declare") {
    Host host;
    REQUIRE(host.sdk);
    // The rows for typed differ only in the type of their argument, so the answer shows which type
    // reached Java. One emoji has length 2 because Java counts UTF-16 units.
    const struct {
        const char* method;
        HostValues arguments;
        Value answer;
    } calls[] = {
        {"typed", {7}, "int 7"},         {"typed", {"7"}, "text 7"},
        {"typed", {true}, "flag true"},  {"all", {1e12, 0.5, "x", HostValue()}, "1000000000000 0.5 x null"},
        {"needsText", {10203}, "10203"}, {"needsText", {"Zoë 你好 \U0001F3B1"}, "Zoë 你好 \U0001F3B1"},
        {"length", {"\U0001F3B1"}, 2},
    };
    for (const auto& call : calls) {
        CAPTURE(std::string(call.method));
        CHECK(host.sdk->call(call.method, call.arguments).value() == call.answer);
    }
    CHECK(host.faults.empty());
    CHECK(host.sdk->has("typed"));
    CHECK_FALSE(host.sdk->has("Typed"));
}

TEST_CASE("what goes wrong in Java is told without what was said, and the next call works") {
    Host host;
    CHECK_FALSE(host.bridge.bind("com.tarbello.sdk.Missing"));
    CHECK(host.sdk->call("fails", {"the password"}).value().isNothing());
    CHECK(host.sdk->call("missing").value().isNothing());
    CHECK(host.sdk->call("length", {}).value().isNothing());
    CHECK_FALSE(host.bridge.implement("com.tarbello.sdk.Missing", {}));
    // Five steps fail above but four faults are expected, so not each failure adds a line of its
    // own.
    REQUIRE(host.faults.size() == 4);
    for (const std::string& fault : host.faults) CHECK(fault.find("password") == std::string::npos);
    // A Java exception left pending would spoil this call.
    CHECK(host.sdk->call("length", {"four"}).value() == 4);
}

TEST_CASE("10,000 calls from four threads arrive with the next frame, in the order of each thread") {
    Host host;
    // A number tells its thread and its place: 5003 / 2500 is thread 2 and 5003 % 2500 is place 3,
    // so next[2] must be 3 by then.
    constexpr int threads = 4, each = 2500;
    std::vector<int> next(threads, 0);
    int outOfOrder = 0, elsewhere = 0;
    const auto here = std::this_thread::get_id();
    const HostObjectPtr callback =
        host.bridge.implement(listener, {{"onNumber", [&](const HostValues& values) {
                                              const int number = values.at(0).value().whole();
                                              outOfOrder +=
                                                  number % each != next[static_cast<size_t>(number / each)]++;
                                              elsewhere += std::this_thread::get_id() != here;
                                          }}});
    REQUIRE(callback);
    CHECK(host.sdk->call("isWellBehaved", {callback}).value() == true);
    host.sdk->call("callFromThreads", {callback, threads, each});
    CHECK(next == std::vector<int>(threads, 0));
    host.app.frame(1.0 / 60);
    // All numbers are here after one frame, so callFromThreads must not return before its threads
    // are done.
    CHECK(next == std::vector<int>(threads, each));
    CHECK(outOfOrder + elsewhere == 0);
}

TEST_CASE("an SDK that keeps its callback for ever reaches nobody who has gone") {
    int told = 0;
    HostObjectPtr sdk;
    {
        Host host;
        Removable owner;
        host.sdk->call(
            "keep", {host.bridge.implement(listener, {{"onText", owner.bound([&](const HostValues& values) {
                                                           told += values.size() == 2 && values[1].object();
                                                       })}})});
        host.sdk->call("tellKept", {"now"});
        host.app.frame(1.0 / 60);
        CHECK(told == 1);
        host.sdk->call("tellKept", {"on its way"});
        // The second text is already waiting for a frame when the owner goes, so the owner has to
        // be looked at on delivery.
        owner.remove();
        host.app.frame(1.0 / 60);
        CHECK(told == 1);
        sdk = host.sdk;
    }
    // Java still holds the callback, but the app and the bridge behind it are gone.
    sdk->call("tellKept", {"long after"});
    CHECK(told == 1);
}
