/*
 * Shows the connection manager's servers as a grid of tiles and passes on the number of the tapped
 * one. All tiles hang on one root node, so removing that takes the whole list away. Server numbers
 * start at 1.
 */
#include "game/launcher/server_choose.h"

#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "engine/view/textkeys.h"
#include "engine/view/ttffont.h"
#include "framework/log/log_manager.h"
#include "framework/touch/node.h"
#include "game/base/net_manager.h"
#include "game/frame/director.h"

namespace {
constexpr double width = 220, height = 60, gap = 2;
constexpr int rows = 7;
} // namespace

ServerChoose::ServerChoose(std::function<void(int serverID)> chosen)
    : chosen_(std::move(chosen)), root_(GDirector().getStage("scene")->createNode()) {
    root_->setPosition(display().getContentSize().width / 2 - width / 2, 58);
    for (int i = 1; i <= netManager().base_pool.getServerCount(); ++i) addTile(i);
}

void ServerChoose::addTile(int serverID) {
    // Fills columns of seven from the top, with rows counted from 1: server 7 ends column 0,
    // server 8 starts column 1 at x 222, y 62.
    const int column = (serverID - 1) / rows, row = (serverID - 1) % rows + 1;
    const NodePtr tile = root_->createNode();
    tile->setPosition(column * (width + gap), row * (height + gap));
    tile->create<Rect>(width, height)->setMaskColor({0.2, 0.2, 0.2, 1});
    const ServerEntry& server = netManager().base_pool.getServer(serverID);
    newText(tile, ttffont::cached({.style = "text", .pixelHeight = 18}),
            format("|cff00ff00%d.%s", {server.zone, server.name}));

    const auto touch = ui::getOrRegisterNode(tile);
    touch->withShape(Box{-width / 2, -height / 2, width / 2, height / 2}).catchTap();
    touch->evTapped.add(bound([this, serverID](ui::Node&, const ui::Tap&) {
        if (serverID == 1) return print(Category::LAUNCHER, Level::DEBUG, "调皮，不要选择正式服务器哦~");
        // Copied before remove, after which this object's members may be gone.
        const auto chosen = chosen_;
        remove();
        chosen(serverID);
    }));
}
