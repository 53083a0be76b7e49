/*
 * Sums up a seat's own play: with 3 of 7 strokes its own, 6 < 7 means away.
 */
#include "server/game/merit.h"

#include "server/game/battles.h"

Merit meritOf(const Battle& battle, int seat) {
    const Room& room = *battle.room;
    const int strokes = room.ownStrokes(seat);
    return {strokes, room.ownPots(seat), room.winner() == seat, room.quitter() == seat,
            2 * strokes < room.referee().figures(seat).strokes};
}
