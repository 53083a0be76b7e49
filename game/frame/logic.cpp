/*
 * Puts each module's agent under the "logic" layer's, so a director must exist before any module
 * is made.
 */
#include "game/frame/logic.h"

#include "game/frame/director.h"

Logic::Logic() : GameObject(GDirector().getRtAgent("logic")) {}
