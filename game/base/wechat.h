// WeChat on the player's phone.
#pragma once

#include "engine/view/geometry.h"
#include "game/base/stores.h"

// The record has `code`, `state` and `wxAppId`, by which the server asks WeChat who it is.
namespace wxloginHelper {
void login(StoreDone done);
}

namespace wxshareHelper {
enum class Scene { session, timeline }; // a chat, or the moments
// Offers the player to send the picture, with a part of it as its thumbnail, in its pixels. False when this build can't.
bool sendImage(const std::string& file, const Box& thumbnail, Scene scene);
} // namespace wxshareHelper
