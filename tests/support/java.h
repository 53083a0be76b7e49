// A Java of this machine, whose host application only its own class loader finds, as on phones. Only for tests with
// classes of their own (with_java in engine/host/jni).
#pragma once

#include <csignal>
#include <cstdlib>
#include <doctest/doctest.h>
#include <jni.h>
#include <string>
#include <vector>

// Java lives by these signals, and doctest takes them at the start of each case.
inline void giveBackSignals() {
    constexpr int signals[] = {SIGSEGV, SIGFPE, SIGILL, SIGBUS};
    static std::vector<struct sigaction> javas;
    for (size_t i = 0; i < std::size(signals); ++i) {
        if (javas.size() <= i) sigaction(signals[i], nullptr, &javas.emplace_back());
        sigaction(signals[i], &javas[i], nullptr);
    }
}

// One for the whole program: a second can't be made.
inline JNIEnv* java() {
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

inline jobject loader() {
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
