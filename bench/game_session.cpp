/*
 * Times the booking of one large reply, in which chips, goods and equipment take turns. The reply
 * is built once and booked anew in every pass, so building it isn't measured. The connections are
 * cleared at the end.
 */
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "game/base/net_manager.h"
#include "game/session/config_reward.h"
#include "game/session/user_info.h"

#include <benchmark/benchmark.h>

#include <filesystem>

// A reply with a thousand rewards of all kinds, as long as any can be.
static void bookRewards(benchmark::State& state) {
    files::setRoots({"build/package/", std::filesystem::temp_directory_path()});
    App app;
    NetManager connection({});
    const Value entries = Value::of();
    // Number 0 is chips, 1 goods, 2 equipment, and so on. The goods share the indices 1 to 50,
    // while every piece of equipment has its own.
    for (int i = 0; i < 1000; ++i) {
        const Value prop =
            Value::of({{"index", 1 + i % 50}, {"itemID", "15801007"}, {"indexType", "giftBox"}, {"num", 1}});
        const Value piece = Value::of({{"index", i + 1}, {"id", "12101000"}, {"star", 1}});
        entries.add(i % 3 == 0 ? Value::of({{"type", "chip"}, {"itemID", "16102521"}, {"num", 60}})
                    : i % 3 == 1
                        ? Value::of({{"type", "goods"}, {"itemID", "15801007"}, {"num", 1}, {"obj", prop}})
                        : Value::of({{"type", "equip"}, {"itemID", "10501001"}, {"num", 1}, {"obj", piece}}));
    }
    for (auto _ : state) Config_reward::bookReward(entries);
    // Counted per reward, not per reply.
    state.SetItemsProcessed(state.iterations() * 1000);
    GameNetManager::clearNets();
}
BENCHMARK(bookRewards)->Unit(benchmark::kMicrosecond);
