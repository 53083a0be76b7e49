/*
 * Runs small rooms for testers: one tries a connection, one shows the older campaign's map, one
 * sends a single request and leaves. The connection room builds its column of servers and the
 * panel beside it, and the heartbeats of net_ then write into the panel's two rows. Picking a
 * server, connecting and closing go through that same net_.
 */
#include "game/testers/test_screens.h"

#include "engine/view/display.h"
#include "engine/view/text.h"
#include "framework/log/log_manager.h"
#include "game/older/famous_lobby.h"
#include "game/testers/cells.h"
#include "game/testers/test_net.h"

namespace {
constexpr double width = 220, height = 60, pitchX = 222, pitchY = 62;

Box cellAt(int column, int row) {
    // Cells are 220 by 60 with a gap of 2: column 1, row 2 spans 242 to 462 across and 144 to 204
    // down.
    return {20 + column * pitchX, 20 + row * pitchY, 20 + column * pitchX + width,
            20 + row * pitchY + height};
}

template <class... Parts> void tell(const Parts&... parts) {
    print(Category::CONNTEST, Level::DEBUG, parts...);
}
} // namespace

void Logic_connTest::start(const Args&) {
    stage_ = display().newStage2D();
    on(net_.evHeartBeat, [this](const Value& error, const std::string& network) { beat(error, network); });
    showServers();
    showPanel();
}

void Logic_connTest::release() {
    display().removeStage(stage_);
    stage_->remove();
}

void Logic_connTest::showServers() {
    const BasePool& known = netManager().base_pool;
    testers::newCell(*this, stage_, cellAt(0, 0), "选择服务器");
    for (int i = 1; i <= known.getServerCount(); ++i)
        servers_.push_back(testers::newCell(*this, stage_, cellAt(0, i), "", [this, i] { select(i); }));
    // select() writes into servers_, so it has to wait until every button is there.
    select(known.getCurServer().zone);
    testers::newCell(*this, stage_, cellAt(0, known.getServerCount() + 1), "跳过", [] {
        tell("---跳过---");
        leaveFor("main");
    });
}

void Logic_connTest::select(int server) {
    const BasePool& known = netManager().base_pool;
    tell("---", known.getServer(server).name, "---");
    net_.selectServer(server);
    // Servers count from 1 and servers_ from 0. Writing all labels again takes the colour off the
    // one chosen before.
    for (int i = 1; i <= known.getServerCount(); ++i)
        servers_[static_cast<size_t>(i) - 1]->setText((i == server ? "|cFFFF0D00" : "") +
                                                      known.getServer(i).name);
}

void Logic_connTest::showPanel() {
    const auto cell = [this](int column, int row, const char* text, std::function<void()> tapped = {}) {
        return testers::newCell(*this, stage_, cellAt(column + 1, row), text, std::move(tapped));
    };
    cell(0, 0, "连接", [this] {
        tell("==============连接==============");
        net_.testConnect(bound([](const std::shared_ptr<Connection>& connection, const std::string& error) {
            connection ? tell("连接成功") : tell("连接出错:", error);
        }));
    });
    cell(1, 0, "断开", [this] {
        tell("==============断开========");
        net_.closeConnection();
    });
    cell(2, 0, "guest", [this] { net_.ask("user.guest"); });
    for (int i = 0; const char* title : {"连接方式", "网络状态", "心跳"}) cell(i++, 1, title);
    // Panel rows 2 and 3 fill rows_[0] and rows_[1]. beat() finds a row by this network name, so
    // it must equal what the event reports.
    for (int row = 2; const auto& [network, title] : {std::pair{"wifi", "WiFi"}, {"mobile", "Mobile"}}) {
        cell(0, row, title);
        rows_[static_cast<size_t>(row) - 2] = {network, cell(1, row, "未连接"), cell(2, row, "0")};
        ++row;
    }
}

void Logic_connTest::beat(const Value& error, const std::string& network) {
    static constexpr const char* faults[] = {"网络已断开", "网络不给力，正在重连...", "连接服务器失败"};
    for (Row& row : rows_) {
        // Both rows count each beat, though only the named network's is shown: after five on wifi,
        // the first on mobile shows 6.
        row.beats = error.truth() ? 0 : row.beats + 1;
        if (row.network != network) continue;
        row.count->setText(std::to_string(row.beats));
        // Codes 1001 to 1003 pick faults[0] to faults[2]; another error leaves the status as it
        // was.
        if (const int fault = error.whole() - 1001; fault >= 0 && fault < 3)
            row.status->setText(faults[fault]);
        else if (!error.truth())
            row.status->setText("已连接");
    }
}

void FamousReadyTest::start(const Args&) {
    scene_ = make<older::Scene_famousReady>();
}

void Logic_testRequest::start(const Args& args) {
    // The room is left at once, without waiting for the reply.
    net<TestNet>().send(args[0].text(), args[1]);
    leaveFor("main");
}
