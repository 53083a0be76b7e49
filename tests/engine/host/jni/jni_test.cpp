// The host application in a Java of this machine, whose classes only its own loader finds, as on phones.
#include "engine/core/app.h"
#include "engine/core/removable.h"
#include "engine/host/jni/jni_bridge.h"

#include <csignal>
#include <cstdlib>
#include <doctest/doctest.h>
#include <thread>

namespace {
// Java lives by these signals, and doctest takes them at the start of each case.
void giveBackSignals() {
    constexpr int signals[] = {SIGSEGV, SIGFPE, SIGILL, SIGBUS};
    static std::vector<struct sigaction> javas;
    for (size_t i = 0; i < std::size(signals); ++i) {
        if (javas.size() <= i) sigaction(signals[i], nullptr, &javas.emplace_back());
        sigaction(signals[i], &javas[i], nullptr);
    }
}

// One for the whole program: a second can't be made.
JNIEnv* java() {
    static JNIEnv* const env = [] {
        JavaVMOption options[] = {{const_cast<char*>("-Xcheck:jni"), nullptr},
                                  {const_cast<char*>("-Xrs"), nullptr}};
        JavaVMInitArgs args{JNI_VERSION_1_8, 2, options, JNI_FALSE};
        JavaVM* vm = nullptr;
        void* made = nullptr;
        REQUIRE(JNI_CreateJavaVM(&vm, &made, &args) == JNI_OK);
        return static_cast<JNIEnv*>(made);
    }();
    giveBackSignals();
    return env;
}

jobject loader() {
    JNIEnv* env = java();
    static const jobject kept = [env] {
        const std::string folder = std::string("file:") + std::getenv("QUORVEL_JAVA") + "/";
        const jclass url = env->FindClass("java/net/URL"), urls = env->FindClass("java/net/URLClassLoader");
        const jmethodID newUrl = env->GetMethodID(url, "<init>", "(Ljava/lang/String;)V"),
                        newLoader = env->GetMethodID(urls, "<init>", "([Ljava/net/URL;)V");
        const jobject place = env->NewObject(url, newUrl, env->NewStringUTF(folder.c_str()));
        return env->NewGlobalRef(env->NewObject(urls, newLoader, env->NewObjectArray(1, url, place)));
    }();
    return kept;
}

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
    REQUIRE(host.faults.size() == 4);
    for (const std::string& fault : host.faults) CHECK(fault.find("password") == std::string::npos);
    CHECK(host.sdk->call("length", {"four"}).value() == 4);
}

TEST_CASE("10,000 calls from four threads arrive with the next frame, in the order of each thread") {
    Host host;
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
        owner.remove();
        host.app.frame(1.0 / 60);
        CHECK(told == 1);
        sdk = host.sdk;
    }
    sdk->call("tellKept", {"long after"});
    CHECK(told == 1);
}
