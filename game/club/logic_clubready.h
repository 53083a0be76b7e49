// "clubReady": the player chooses a room of the club, looks after its task, and looks for an opponent.
#pragma once

#include "game/frame/logic.h"

#include <memory>

class Dialog_frameIcon;
class Matching;
class Scene_clubReady;

class Logic_clubReady : public Logic {
  public:
    void start(const Args&) override;

  private:
    void greet();
    int openRooms() const;
    void hintAfterLosses();
    void changeRoom(int room);
    void showTask(const Value& task);

    void askToRenew();
    void renewed(const Value& error, const Value& task);
    void claim();

    void startMatch();
    void found(const Value& record);
    void notFound();

    std::shared_ptr<Scene_clubReady> scene_;
    std::shared_ptr<Matching> matching_;
    int room_ = 1;
    int playedIn_ = 0; // the room that an opponent is looked for in
    Value task_;       // of the room, as the server tells it
    Handle cancelTime_;
};
