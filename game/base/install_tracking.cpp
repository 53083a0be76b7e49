/*
 * Reports logins, new roles and payments to a tracking helper. All three go through tellTracking,
 * which asks for the helper on iOS alone and does nothing without one, so callers needn't look at
 * the platform first.
 */
#include "game/base/install_tracking.h"

#include "game/base/config.h"
#include "game/base/sdk.h"

namespace {
void tellTracking(const char* method, const HostValues& arguments) {
    const HostObjectPtr service = config().platform == "iOS" ? sdkHelper("installtracking") : nullptr;
    if (service) service->call(method, arguments);
}
} // namespace

void installTracking::login(const std::string& uid) {
    tellTracking("reportLogin", {uid});
}

void installTracking::newRole(const std::string& nickname) {
    tellTracking("reportCreateRole", {nickname});
}

void installTracking::payment(const std::string& uid, const std::string& order, int64_t cents,
                              const std::string& currency, const std::string& type) {
    tellTracking("reportPayment", {uid, order, cents, currency, type});
}
