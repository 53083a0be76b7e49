// The bridge to the host application, which carries the vendors' SDKs of its build.
#pragma once

#include "engine/core/handle.h"
#include "engine/core/value.h"

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <variant>
#include <vector>

class App;
class HostObject;
using HostObjectPtr = std::shared_ptr<HostObject>;

// A text, number, boolean or nothing, or an object of the host.
class HostValue {
  public:
    HostValue() = default;
    template <class T, std::enable_if_t<std::is_constructible_v<Value, T>, int> = 0> HostValue(T&& value)
        : value_(std::forward<T>(value)) {}
    HostValue(HostObjectPtr object) : object_(std::move(object)) {}
    // Of a call that the host has broken off by an exception.
    static HostValue broken() {
        HostValue value;
        value.isBroken_ = true;
        return value;
    }

    const Value& value() const { return value_; }
    const HostObjectPtr& object() const { return object_; } // none when it is a plain value
    bool isBroken() const { return isBroken_; }

  private:
    Value value_;
    HostObjectPtr object_;
    bool isBroken_ = false;
};
using HostValues = std::vector<HostValue>;

// A class of the host with its static methods, one of its objects, or a callback of ours.
class HostObject {
  public:
    virtual ~HostObject() = default;
    virtual bool has(const std::string& method) const = 0;
    // Nothing when there is no such method.
    virtual HostValue call(const std::string& method, const HostValues& arguments = {}) = 0;
};

// What the game answers when the host notifies it. Methods that the table lacks are ignored.
using HostCallback = std::map<std::string, std::function<void(const HostValues& values)>>;

// The program has one, made after the app.
class HostBridge {
  public:
    explicit HostBridge(App& app);
    virtual ~HostBridge();
    HostBridge(const HostBridge&) = delete;
    HostBridge& operator=(const HostBridge&) = delete;

    // A class by its dotted name; none when the host lacks it.
    virtual HostObjectPtr bind(const std::string& className) = 0;

    // An object to hand to the host, which implements that interface by the table. SDKs call it from threads
    // of their own and as often as they like: the table's functions run with the next frame, in the order of
    // the calls.
    virtual HostObjectPtr implement(const std::string& interfaceName, HostCallback callback);

    // Whether the build carries an SDK, by its tag: the answers so far.
    std::map<std::string, bool> knownSdks;
    // Those that may be started only once in a program, and have been.
    std::set<std::string> startedSdks;

  private:
    struct Queue;
    class Callback;

    std::shared_ptr<Queue> queue_;
    Handle frames_;
    HostBridge* previous_;
};

// The bridge that the game has. There is none before main or the test has made it.
HostBridge& hostBridge();
