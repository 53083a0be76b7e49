/*
 * Turns the `enterModule` and `leavingModule` of a Director into the start and end of a timed
 * event under the module's name. Without a host object called `flurry` nothing is told.
 */
#include "framework/older/flurry_ex.h"

#include "engine/host/bridge.h"

namespace older {
static void tellFlurry(const char* method, const HostValues& arguments) {
    if (const HostObjectPtr flurry = hostBridge().bind("flurry")) flurry->call(method, arguments);
}

FlurryEx::FlurryEx(Director& director) {
    on(director.enterModule, [this](const std::string& name, const Agent&) {
        tellFlurry("logEvent", {name, args, true}); // true: until its end is told
    });
    on(director.leavingModule, [this](const std::string& name, const Agent&) {
        args = Value::of();
        tellFlurry("endTimedEvent", {name});
    });
}
} // namespace older
