/*
 * Lists the requests of the first loading and keeps what they bring. Each pull is a name with a
 * task: plain ones store their whole reply under that name, while the user's fills the record
 * instead. The constructor only builds the list, and a request goes out when its task is run.
 */
#include "game/session/session.h"

#include "framework/log/log_manager.h"
#include "game/base/config.h"

#include <cassert>

namespace {
// Set by the constructor and cleared by the destructor, so session() may be called only between
// the two.
GameSession* current = nullptr;
}

GameSession& session() {
    assert(current && "the game's entry makes the session");
    return *current;
}

GameSession::GameSession() {
    current = this;
    const Value none = Value::of();
    pulls = {
        plain("unitStates", "newGames.getAllGameUnitState", Value::of({{"channel", config().CHANNAL_SDK}}),
              OnError::goOn),
        plain("vip", "vip.initVipInfo", none),
        {"user", [this](const async::Done& done) { user.getInfo(done); }},
        plain("cues", "cue.getOwnedCues", none),
        plain("equips", "equip.getOwnedEquips", none),
        plain("master", "master.getLevelProgress", none, OnError::goOn),
        plain("masterVideos", "master.getOwnedMasterVideo", none),
        plain("famous", "famous.getLevelProgress", none),
        plain("ladder", "ladder.getLadderInfo", none),
        plain("friends", "friend.getList", Value::of({{"count", 0}})),
        plain("applies", "friend.getApplyList", none),
        plain("props", "props.getPropsBackPack", none),
    };
}

GameSession::~GameSession() {
    current = nullptr;
}

GameSession::Pull GameSession::plain(const std::string& name, const std::string& cmd, const Value& args,
                             OnError onError) {
    // Name, command and arguments are copied, as the task runs after this call has returned; the
    // session itself is held only by pointer.
    return {name, [=, this](const async::Done& done) {
                sendRequest(
                    [=, this](const Value& error, const Value& reply) {
                        if (error.truth())
                            print(Category::LOGIC, Level::ERROR, name, " could not be loaded: ", error);
                        else
                            pulled_.set(name, reply);
                        // With goOn a failure is logged but reported as no error;
                        // pulled("unitStates") then stays as it was.
                        done(onError == OnError::fail ? error : Value(), {});
                    },
                    cmd, args);
            }};
}
