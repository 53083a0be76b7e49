// Descriptions of sheets, particles and bitmap fonts: any bytes give something that can be asked and played.
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/io/plist.h"
#include "engine/view/animation.h"
#include "engine/view/bitmapfont.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/particle.h"
#include "tests/support/folder.h"

#include <fstream>

namespace {
// Tries the same bytes as a particle definition, as a sheet and as a bitmap font, one after the
// other.
void play(const std::string& bytes) {
    App app;
    Display display;
    std::string error;
    const auto definition =
        std::make_shared<ParticleDefinition>(ParticleDefinition::of(plist::parse(bytes, error)));
    // What parse() gives is used even if it reports an error, so a broken description must still
    // make an emitter that can run.
    newParticleEmit(display.newStage2D(), definition, app.root(), nullptr, 0.5);
    // A short frame, a long one, and one far longer than usual.
    for (const double delta : {0.01, 1.0, 100.0}) app.frame(delta);

    static const OwnFolder folder;
    const std::string file = folder.path + "/sheet";
    // The stream is a temporary, closed at the end of this statement, so the file is complete when
    // the sheet is read.
    std::ofstream(file, std::ios::binary) << bytes;
    for (const auto kind : {Animation::Actions::grouped, Animation::Actions::single}) {
        const AnimationPtr sheet = Animation::newWithPlist("res://" + file, {}, kind);
        for (const SheetAction& action : sheet->actions()) sheet->getSize(action.name);
    }
    // Digits on two lines, whether or not the font has them.
    Font(std::make_shared<BitmapFontData>(BitmapFontData::read(bytes, "res://")), 1)
        .generateRenderer("01\n23", {});
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    files::setRoots({"", ""});
    // Nearly any input would warn, so the warnings are dropped.
    viewHooks().warn = [](const std::string&) {};
    play({reinterpret_cast<const char*>(data), size});
    return 0;
}
