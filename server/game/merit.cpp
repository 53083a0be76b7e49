#include "server/game/merit.h"

#include "server/game/battles.h"

Merit meritOf(const Battle& battle, int seat) {
    const Room& room = *battle.room;
    // Strokes that the house has played for who sits a match out earn nothing.
    return {room.ownStrokes(seat), room.referee().figures(seat).potted, room.winner() == seat, room.quitter() == seat};
}
