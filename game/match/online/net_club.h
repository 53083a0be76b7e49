// What a match says to the server. What the server says unasked goes to FSM_poolEight.
#pragma once

#include "game/session/booked.h"
#include "pool/physics.h"

#include <string>

// One match runs at a time: who begins it sets its id, and all commands of the match carry it.
class Net_club : public GameNet {
  public:
    std::string serverID;

    // The player has turned away from a match that is over: the other one sees it.
    void cancel() { sendQuietly(nullptr, "play.cancel", withID({})); }

    void ready(Callback callback) { send("play.ready", {}, withTotals(std::move(callback))); }
    // Where the cue ball lay, and the seconds that were left of the turn.
    void hit(const pool::Hit& hit, pool::Spot from, double time, Callback callback);
    void moveSubline(int x, int y) { sendStream("play.move_subline", x, y); } // the aim
    // The same where the game aims, not the player: nobody need be there.
    void helpSubline(int x, int y) {
        sendQuietly(nullptr, "play.move_subline", withID({{"x", x}, {"y", y}, {"isHelp", true}}));
    }
    void techBall(int x, int y) { sendStream("play.tech_ball", x, y); } // the spin
    void freeBall(int x, int y) { sendStream("play.free_ball", x, y); } // the cue ball in hand
    void talk(const std::string& talkID) { send("play.talk", {{"talkID", talkID}}); }
    void giveUp(Callback callback = nullptr) { send("play.give_up", {}, withTotals(std::move(callback))); }
    // The whole table, for who has lost sight of it.
    void reline(Callback callback) { send("play.reline", {}, withTotals(std::move(callback))); }

    void getClubTask(int clubId, Callback callback) {
        sendForData(std::move(callback), "task.clubTask", {{"clubId", clubId}});
    }
    // What these change in the player is booked; see booked.h.
    void getTaskReward(int clubId, const std::string& taskId, Callback callback) {
        sendRequest(booked(std::move(callback)), "task.rewardClubTask",
                    Value::of({{"clubId", clubId}, {"taskId", taskId}}));
    }
    void resetClubTask(int clubId, Callback callback) {
        sendRequest(booked(std::move(callback)), "task.resetClubTask", Value::of({{"clubId", clubId}}));
    }

    // The room that the player chose last, from 1.
    int getCurCity() const { return curCity_; }
    void setCurCity(int room) { curCity_ = room; }

    // No screen sends these: `Matching` looks for opponents in all modes, and `Logic_loading` asks for a match that still
    // runs.

    // Looking for an opponent in a club room; the reply is the match record.
    void apply(int room, Callback callback) {
        sendRequest(std::move(callback), "play.apply", Value::of({{"id", room}, {"withVudizo", false}}));
    }
    void guideApply(int room, Callback callback) {
        sendRequest(std::move(callback), "play.guideApply", Value::of({{"id", room}, {"withVudizo", false}}));
    }
    void cancelApply(int room, Callback callback) {
        sendRequest(std::move(callback), "play.cancelApply", Value::of({{"id", room}}));
    }
    // Again against the same player; gives a new match record.
    void reapply(int room, Callback callback) {
        sendForData(std::move(callback), "play.reapply", {{"id", room}});
    }
    // Whether a match of this player still runs somewhere.
    void getGameStatus(Callback callback) { sendForData(std::move(callback), "play.getIsGamingStatus"); }
    // How many players are in a mode: "club", "ladder". Nobody waits for it, and it is told only if it is known.
    void getClubCountOL(const std::string& gameState, std::function<void(int)> tell);

  private:
    using Fields = std::initializer_list<Value::Field>;
    Value withID(Fields fields) const;
    void send(const char* cmd, Fields fields = {}, Callback callback = nullptr) {
        sendRequest(std::move(callback), cmd, withID(fields));
    }
    void sendForData(Callback callback, const char* cmd, Fields fields = {});
    void sendStream(const char* cmd, int x, int y);

    // Books what the player has by then: a match may have cost something, or may give back what it had taken.
    static Callback withTotals(Callback callback);

    int curCity_ = 1;
};
