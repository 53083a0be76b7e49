/*
 * Turns the upload of a tester's log lines on and off. The first function asks the server about
 * the player and, if the answer and the settings allow it, hands logManager() an appender that
 * posts to the configured collector. The second takes that appender out again. Both reach it by
 * the one key `uploads`, so they must go on sharing that constant.
 */
#include "game/loading/inner_user.h"

#include "framework/log/log_manager.h"
#include "framework/net/http.h"
#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* uploads = "httpPost";

void post(const std::string& url, const Value& headers, const std::string& body,
          const std::function<void(const std::string& error)>& done) {
    http::post(url, headers, body, [done](const std::string& error, const std::string&) { done(error); });
}
} // namespace

void uploadLogOfInnerUser() {
    NetLogin::checekIsInnerUser([](const Value& error, const Value& data) {
        if (error.truth()) return;
        print(Category::LOGIC, Level::DEBUG, "inner user: ", data["isInnerUser"]);
        std::string missing;
        const Value addresses = dataModule("launcher.addresses", missing);
        if (!data["isInnerUser"].truth() || config().isDesktop() || !logManager()) return;
        if (addresses["collector"].text().empty())
            return print(Category::LOGIC, Level::WARN, "there is no collector for this log");
        HttpPostAppender::Configs configs;
        configs.uri = addresses["collector"].text();
        configs.channal = config().CHANNAL_SDK;
        if (!userInfo().getNickname().empty()) configs.nickname = userInfo().getNickname();
        configs.post = post;
        logManager()->addAppender(std::make_shared<HttpPostAppender>(std::move(configs)), uploads, true);
    });
}

void endLogOfInnerUser() {
    if (!logManager()) return;
    // Loggers are reached by category number, from 0 up to CONNECT; one numbered beyond it would
    // keep the appender.
    for (int one = 0; one <= static_cast<int>(Category::CONNECT); ++one)
        logManager()->getLogger(static_cast<Category>(one)).removeOneAppenderByKey(uploads);
}
