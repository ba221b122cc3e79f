#include "tools/local_server/battles/server_battles.h"

#include <mutex>

#include "base/serialization/byte_buf.h"
#include "battle/loop/battle_start.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/table_loaders.h"
#include "config/records/enemies.h"
#include "config/records/maps.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

template <class Table>
Table ReadLevelFile(const ContentFiles& content, std::string_view folder, std::string_view name) {
    const engine::Bytes file = content(engine::Concat(folder, '/', name, ".bytes"));
    tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
    Table table;
    table.read(bytes);
    return table;
}

}  // namespace

void LoadBattleTables(const ContentFiles& content) {
    static std::mutex loading;
    const std::scoped_lock lock(loading);
    const auto load = [&](std::string_view file, tolvi::ManifestFile& manager) {
        if (!manager.IsInitialized() && !manager.Read(content(file)))
            engine::Throw(engine::ErrorKind::Format, engine::Concat(file, " can't be read"));
    };
    for (const TableLoader& table : TableLoaders()) load(table.file, table.manager());
    load("behavior/pvp.bytes", ParallelBehaviorConfigManager::Instance());
}

RaidFiles LevelFilesOf(const ContentFiles& content, const BattleConfigVO& level) {
    return {std::make_shared<const BattleSpawnsConfigVO>(
                ReadLevelFile<BattleSpawnsConfigVO>(content, "battle_spawns", level.spawns_path)),
            std::make_shared<const BattleMap>(ReadLevelFile<MapDataConfigVO>(content, "map", level.map_key))};
}

}  // namespace game
