// The program as Android starts it: with a host application in Java, and a package that is no folder.
#include "app/program/program.h"
#include "engine/host/folders.h"
#include "engine/host/jni/android.h"
#include "engine/io/files.h"
#include "game/base/config.h"
#include "tests/support/folder.h"
#include "tests/support/java.h"
#include "tests/support/phone.h"

#include <SDL2/SDL.h>

// SDL's, which only Android has.
extern "C" void* SDLCALL SDL_AndroidGetJNIEnv() {
    return java();
}
// The class is sought through the application's own loader, as FindClass may not know an
// application's classes when it is called from native code. The activity then comes from the
// static getter, whose signature must match the Java class exactly.
extern "C" void* SDLCALL SDL_AndroidGetActivity() {
    JNIEnv* env = java();
    const jmethodID load =
        env->GetMethodID(env->GetObjectClass(loader()), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    const auto type = static_cast<jclass>(
        env->CallObjectMethod(loader(), load, env->NewStringUTF("com.tarbello.dravikgame.DravikGame")));
    const jmethodID get =
        env->GetStaticMethodID(type, "getActivity", "()Lcom/tarbello/dravikgame/DravikGame;");
    return env->CallStaticObjectMethod(type, get);
}

TEST_CASE("on Android the channel comes from Java, and pictures and fonts out of the package") {
    const Phone phone;
    native::hooks().osName = "Android";
    const OwnFolder folder;
    // Lives outside the block, since the package's callback counts in it for as long as the
    // program runs.
    int reads = 0;
    {
        Program program({.width = 568,
                         .height = 320,
                         .data = folder.path,
                         .sound = AudioOutput::silent,
                         .bridge = androidBridge,
                         .package = [&](const std::string& name, std::string* bytes) {
                             // Whatever is asked of the package must be named by its folder, in
                             // the form that the Android reader takes.
                             CHECK(name.starts_with(packageFolder()));
                             return ++reads, readAndroidPackage(name, bytes);
                         }});
        // No channel was set here, so this value has come over the bridge.
        CHECK(config().CHANNAL == "TOLVANI");
        CHECK(hostBridge().bind("com.tarbello.dravikgame.DravikGame"));
        native::confirm("Is it whole?", "Quorvel", {"Yes"}, nullptr);
        // Two frames give the dialog above its chance to be shown.
        program.host.step(1.0 / 60);
        program.host.step(1.0 / 60);
        std::string bytes;
        CHECK(files::read("res://launcher/fnt/font_sys.ttf", bytes));
        CHECK(bytes.size() > 10000);
        CHECK_FALSE(files::exists("res://launcher/fnt/missing.ttf"));
        CHECK(files::write("data://saved", "x") == "");
        CHECK(files::exists("data://saved"));
    }
    // Proves that the font came through the package's callback and not from a folder on this
    // machine.
    CHECK(reads > 0);
}
