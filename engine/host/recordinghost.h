// A host application for the desktop and for tests: it answers as a build without SDKs, unless it is told
// otherwise, and remembers what it was asked.
#pragma once

#include "engine/host/bridge.h"

#include <set>

class RecordingHost final : public HostBridge {
  public:
    explicit RecordingHost(App& app) : HostBridge(app) {}

    HostObjectPtr bind(const std::string& className) override;

    std::string channel = "LOGIN", subChannel = "0", version = "1.0.0", package = "com.tarbello.quorvel";
    int build = 1;
    std::set<std::string> sdks; // tags that the build carries

    // What an object answers to a method; by default nothing. Objects are known by their class's name, SDKs
    // by their tag:
    //     answers["HUAWEI"]["login"] = [](const HostValues& values) {
    //         values[0].object()->call("onSuccess");
    //         return HostValue();
    //     };
    using Answer = std::function<HostValue(const HostValues& arguments)>;
    std::map<std::string, std::map<std::string, Answer>> answers;

    struct Call {
        std::string object, method;
        HostValues arguments;
    };
    std::vector<Call> calls; // all but the questions about the build
};
