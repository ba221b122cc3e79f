#include "tools/local_server/collection/enemies_met.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/enemies.h"
#include "config/records/raid.h"
#include "tools/local_server/collection/collected.h"
#include "tools/local_server/game_service.h"

namespace game {

namespace {

template <class Table>
std::string PathIn(const ServerTables& tables, int32_t level) {
    const auto* row = tables.Get<Table>().level_info.Find(level);
    return row ? row->spawns_path : std::string();
}

constexpr struct {
    GameMode mode;
    std::string (*path)(const ServerTables& tables, int32_t level);
} levels[] = {
    {GameMode::single_prologue, PathIn<PrologueBattleConfigVO>},
    {GameMode::story, PathIn<StoryBattleConfigVO>},
    {GameMode::tower, PathIn<TowerBattleConfigVO>},
    {GameMode::stone, PathIn<StoneBattleConfigVO>},
    {GameMode::pve, PathIn<BossBattleConfigVO>},
    {GameMode::gve, PathIn<GveBattleConfigVO>},
    {GameMode::mgve, PathIn<MgveBattleConfigVO>},
    {GameMode::endless, PathIn<EndlessBattleConfigVO>},
    {GameMode::bsyz, PathIn<BSYZBattleConfigVO>},
    {GameMode::raid, PathIn<RaidBattleConfigVO>},
};

}  // namespace

void MeetEnemies(const Asked& asked, GameMode mode, int32_t level, int32_t waves) {
    const auto* row = std::ranges::find(levels, mode, [](const auto& row) { return row.mode; });
    if (row == std::end(levels)) return;  // there one fights other players
    const ServerTables& tables = asked.service.tables;
    const auto came = tables.Waves(row->path(tables, level));
    if (!came) return;
    const S2C_StringArrayHolder known = asked.players.Find(asked.player, enemies_met);
    std::vector<std::string> met = known.strs;
    ForEachRow(came->spawns, [&](const WaveSVO& wave) {
        const EnemyVO* enemy = wave.wave <= waves ? came->enemys.Find(wave.enemy_id) : nullptr;
        if (enemy && !Has(met, enemy->prefab)) met.push_back(enemy->prefab);
    });
    if (met.size() == known.strs.size()) return;
    asked.players.Change(asked.player, enemies_met,
                         [&](S2C_StringArrayHolder& kept, Player&) { kept.strs = std::move(met); });
}

}  // namespace game
