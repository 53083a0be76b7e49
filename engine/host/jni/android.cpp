#include "engine/host/jni/android.h"

#include "engine/host/jni/jni_bridge.h"

#include <SDL2/SDL.h>

// SDL has them on Android alone. Weak, since nobody calls them elsewhere but a test that brings its own.
extern "C" [[gnu::weak]] void* SDLCALL SDL_AndroidGetJNIEnv();
extern "C" [[gnu::weak]] void* SDLCALL SDL_AndroidGetActivity();

std::unique_ptr<HostBridge> androidBridge(App& app) {
    auto* const env = static_cast<JNIEnv*>(SDL_AndroidGetJNIEnv());
    const auto activity = static_cast<jobject>(SDL_AndroidGetActivity());
    const jmethodID getLoader =
        env->GetMethodID(env->FindClass("java/lang/Class"), "getClassLoader", "()Ljava/lang/ClassLoader;");
    const jobject loader = env->CallObjectMethod(env->GetObjectClass(activity), getLoader);
    // SDL's log takes lines from any thread.
    return std::make_unique<JniBridge>(app, env, loader,
                                       [](const std::string& fault) { SDL_Log("%s", fault.c_str()); });
}

bool readAndroidPackage(const std::string& name, std::string* bytes) {
    SDL_RWops* const file = SDL_RWFromFile(name.c_str(), "rb");
    if (!file) return false;
    bool isGood = true;
    if (bytes) {
        const Sint64 size = SDL_RWsize(file);
        isGood = size >= 0;
        bytes->resize(isGood ? static_cast<size_t>(size) : 0);
        isGood = isGood && SDL_RWread(file, bytes->data(), 1, bytes->size()) == bytes->size();
    }
    SDL_RWclose(file);
    return isGood;
}
