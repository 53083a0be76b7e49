/*
 * Answers what a client asks around login: the server's state and version, notices, the download
 * address and the return to an earlier session. The handlers work from the server and the
 * connection and don't read request.player, as they are open to clients without one. The
 * connection's waits flag ties two of them together: the status request sets it, and both the
 * status and the notices then answer by it.
 */
#include "server/game/server.h"

namespace {

Value versionOf(const GameServer& server) {
    // Bound by position, so the order of these names has to follow that of the fields in
    // settings.version.
    const auto& [major, minor, patch, build, res] = server.settings.version;
    return Value::of({{"major", major}, {"minor", minor}, {"patch", patch}, {"build", build}, {"res", res}});
}

// What who waits for a place reads. The game shows it as it is written, in whatever language it speaks.
Value allTaken() {
    const Value words =
        Value::of({{"title", "All tables are taken 球桌已满"},
                   {"content",
                    "Stay here: you come in as soon as somebody leaves.\n\n请稍候，有人离开后会自动进入。"}});
    return Value::list({Value::of({{"notice", words}, {"postedBy", "Quorvel"}})});
}

Value getServiceStatus(Request& request) {
    const std::string& status = request.server.status;
    // Asking has a lasting effect: a client without a uid that finds the server not online is
    // marked as waiting. If the status turns to "online" while the mark stands, the next answer is
    // "full"; any other status is passed on as it is.
    if (status != "online" && request.client.uid.empty()) request.client.waits = true;
    return Value::of({{"current", request.client.waits && status == "online" ? "full" : status}});
}

Value getClientVersion(Request& request) {
    return withData(versionOf(request.server));
}

Value getVersion(Request& request) {
    return withData(Value::of({{"serverVersion", versionOf(request.server)}}));
}

Value resume(Request& request) {
    // Looks the session up by the sid from the client; one that matches no player gets notLoggedIn
    // and the connection stays as it was.
    const Player* player = request.server.players.opened("sid", request.args["sid"].text());
    if (!player) return failed(errors::notLoggedIn);
    request.server.letIn(request.client, *player, true);
    return Value::of({{"uid", player->uid}});
}

Value ping(Request&) {
    return done();
}

Value getLoginNotice(Request& request) {
    // The same test that makes getServiceStatus say "full", so the two answers agree. In that case
    // the waiting text takes the place of the server's own notices.
    const bool isFull = request.client.waits && request.server.status == "online";
    return Value::of({{"notices", isFull ? allTaken() : request.server.notices}});
}

Value getDownloadUrl(Request& request) {
    const std::string& url = request.server.settings.downloadUrl;
    // Without an address in the settings the command fails rather than send an empty one.
    return url.empty() ? failed(errors::notHere) : Value::of({{"downloadUrl", url}});
}

Value getServerStartRemainTime(Request&) {
    // A constant: whoever gets this answer has reached a running server.
    return withData(Value::of({{"isServerStart", true}}));
}

} // namespace

Feature featureOf_conn() {
    return {
        .commands =
            {
                {"conn.getServiceStatus", getServiceStatus, Command::open},
                {"conn.getClientVersion", getClientVersion, Command::open},
                {"conn.getVersion", getVersion, Command::open},
                {"conn.resume", resume, Command::open},
                {"conn.p", ping, Command::open},
                {"conn.getLoginNotice", getLoginNotice, Command::open},
                {"conn.getDownloadUrl", getDownloadUrl, Command::open},
                {"conn.getServerStartRemainTime", getServerStartRemainTime, Command::open},
            },
    };
}
