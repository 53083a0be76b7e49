/*
 * Takes an object down: children from newest to oldest, then its nodes, and its agent last.
 */
#include "game/frame/game_object.h"

#include "engine/core/app.h"

void GameObject::onRemove() {
    if (auto self = weak_from_this().lock()) app().bury(std::move(self));
    auto children = std::exchange(children_, {});
    for (auto child = children.rbegin(); child != children.rend(); ++child) (*child)->remove();
    release();
    rtAgent->remove();
}
