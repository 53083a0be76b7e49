// The bridge to a host application in Java: Android's, and in tests one of a desktop's virtual machine.
#pragma once

#include "engine/host/bridge.h"

#include <jni.h>

struct JavaSide;

class JniBridge final : public HostBridge {
  public:
    // `loader` is the class loader of the host's own classes, GameBridge among them: the virtual machine's finds only
    // the system's from threads that it didn't begin.
    // `complain` hears of exceptions and of what the host lacks, from any thread.
    using Complain = std::function<void(const std::string& fault)>;
    JniBridge(App& app, JNIEnv* env, jobject loader, Complain complain);
    ~JniBridge() override;

    HostObjectPtr bind(const std::string& className) override;
    HostObjectPtr implement(const std::string& interfaceName, HostCallback callback) override;

  private:
    std::shared_ptr<JavaSide> java_; // none when the host lacks GameBridge
    std::vector<jlong> callbacks_;
};
