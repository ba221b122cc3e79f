#include "tests/battle/sample_tables.h"

#include <set>
#include <string_view>

#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/lobby/alliance_war_map_config_manager.h"
#include "config/managers/table_loaders.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "tools/pack_content/sample_content.h"

namespace game {

namespace {

std::set<const tolvi::ManifestFile*> loaded;  // with the table of the content

}  // namespace

void LoadSampleTables() {
    // Who leaves the guild war puts its map away.
    const AllianceWarMapConfigManager& war_map = AllianceWarMapConfigManager::Instance();
    if (!war_map.HasData()) ForgetSampleTable(war_map);
    const auto load = [](std::string_view file, tolvi::ManifestFile& manager) {
        if (!loaded.insert(&manager).second) return;
        if (!manager.Read(SampleContent().Resource(file)))
            engine::Throw(engine::ErrorKind::Format, engine::Concat(file, " can't be read"));
    };
    for (const TableLoader& table : TableLoaders()) load(table.file, table.manager());
    load("behavior/pvp.bytes", ParallelBehaviorConfigManager::Instance());
}

void ForgetSampleTable(const tolvi::ManifestFile& manager) {
    loaded.erase(&manager);
}

}  // namespace game
