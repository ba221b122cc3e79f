#include "tools/local_server/collection/enemies_met.h"

#include <string>
#include <utility>
#include <vector>

#include "config/managers/lookup.h"
#include "config/records/enemies.h"
#include "tools/local_server/collection/collected.h"

namespace game {

void MeetEnemies(const Asked& asked, std::string_view spawns_path, int32_t waves) {
    const auto came = asked.service.tables.Waves(spawns_path);
    if (!came) return;
    const S2C_StringArrayHolder known = asked.players.Find(asked.player, enemies_met);
    std::vector<std::string> met = known.strs;
    for (const WaveSVO& wave : came->spawns) {
        const EnemyVO* enemy = wave.wave <= waves ? came->enemys.Find(wave.enemy_id) : nullptr;
        if (enemy && !Has(met, enemy->prefab)) met.push_back(enemy->prefab);
    }
    if (met.size() == known.strs.size()) return;
    asked.players.Change(asked.player, enemies_met,
                         [&](S2C_StringArrayHolder& kept, Player&) { kept.strs = std::move(met); });
}

}  // namespace game
