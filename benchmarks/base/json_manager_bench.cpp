#include <nlohmann/json.hpp>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "benchmarks/pairs.h"

// A list of players as text and back, beside the library that JsonManager reads with.

namespace {

struct Player {
    int32_t session_id = 0;
    std::string name;
    std::vector<int32_t> skins;

    static const tolvi::RecordType Type;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE(Player, session_id, name, skins)
};
RECORD(Player, session_id, name, skins);

const std::vector<Player>& Players() {
    static const std::vector<Player> players = [] {
        std::vector<Player> made;
        for (int32_t i = 0; i < 200; ++i) {
            made.push_back({100'000 + i, "玩家 \"" + std::to_string(i) + "\"", {i, 2 * i, 3 * i, 4 * i}});
        }
        return made;
    }();
    return players;
}

void Write(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(tolvi::JsonManager::JsonVoToString(Players()));
}
void WriteByPeer(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json(Players()).dump());
}
BENCHMARK_PAIR(json_write, Write, WriteByPeer);

void Read(benchmark::State& state) {
    const std::string text = tolvi::JsonManager::JsonVoToString(Players());
    for (auto _ : state) {
        benchmark::DoNotOptimize(tolvi::JsonManager::StringToVO<std::vector<Player>>(text));
    }
}
void ReadByPeer(benchmark::State& state) {
    const std::string text = tolvi::JsonManager::JsonVoToString(Players());
    for (auto _ : state) {
        benchmark::DoNotOptimize(nlohmann::json::parse(text).get<std::vector<Player>>());
    }
}
BENCHMARK_PAIR(json_read, Read, ReadByPeer);

}  // namespace
