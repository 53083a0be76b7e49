// WeChat on the player's phone.
#pragma once

#include "engine/view/geometry.h"
#include "game/base/stores.h"

namespace wxloginHelper {
// An iPhone tells whether its WeChat can log in; elsewhere only a login shows it.
bool isThere();
// The record has `code`, `state` and `wxAppId`, by which the server asks WeChat who it is. Where it isn't there the
// player is told so, and no answer comes.
void login(StoreDone done);
} // namespace wxloginHelper

namespace wxshareHelper {
enum class Scene { session, timeline }; // a chat, or the moments
// Each offers the player to send a picture; `failed` when this phone can't. WeChat itself tells nothing.
using Failed = std::function<void()>;
void sendSimpleImage(const std::string& file, Scene scene = Scene::session, Failed failed = nullptr);
// A part of it, in its pixels.
void sendImageWithScissor(const std::string& file, const Box& part, Scene scene = Scene::session,
                          Failed failed = nullptr);
// With a part of it as its thumbnail, in its pixels.
void sendImage(const std::string& file, const Box& thumbnail, Scene scene = Scene::session,
               Failed failed = nullptr);
} // namespace wxshareHelper
