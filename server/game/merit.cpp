#include "server/game/merit.h"

#include "server/game/battles.h"

Merit meritOf(const Battle& battle, int seat) {
    const Room& room = *battle.room;
    const Figures& figures = room.referee().figures(seat);
    return {figures.strokes, figures.potted, room.winner() == seat, room.quitter() == seat};
}
