#include "tools/local_server/server_tables.h"

#include "config/records/enemies.h"
#include "config/records/table_catalogue.h"
#include "engine/core/text.h"
#include "tools/pack_content/pack_content.h"

namespace game {

ServerTables::ServerTables(const PackedContent& content) {
    for (const TableFile& table : TableFiles()) {
        const bool is_one = table.path.find('*') == std::string_view::npos;
        if (is_one) files_[table.record] = content.Resource(table.path);
    }
    constexpr std::string_view folder = "/battle_spawns/", suffix = ".bytes";
    for (const auto& [path, file] : content.files) {
        const size_t place = path.find(folder);
        if (place == std::string::npos || !path.ends_with(suffix)) continue;
        const size_t name = place + folder.size();
        waves_[path.substr(name, path.size() - suffix.size() - name)] = file;
    }
}

std::shared_ptr<const BattleSpawnsConfigVO> ServerTables::Waves(std::string_view spawns_path) const {
    const auto file = waves_.find(spawns_path);
    if (file == waves_.end()) return nullptr;
    const auto waves = std::make_shared<BattleSpawnsConfigVO>();
    tolvi::ByteBuf bytes(file->second, tolvi::ByteBuf::Content::Borrowed);
    waves->read(bytes);
    return waves;
}

int64_t ServerTables::Edition() const {
    if (edition_) return *edition_;
    int64_t sum = 0;  // the same in any order
    for (const auto& [record, file] : files_) sum += engine::StableHash(engine::AsText(file));
    for (const auto& [name, file] : waves_) sum += engine::StableHash(engine::AsText(file));
    edition_ = sum;
    return sum;
}

const engine::Bytes* ServerTables::FileOf(const tolvi::RecordType& record) const {
    const auto file = files_.find(&record);
    return file == files_.end() ? nullptr : &file->second;
}

}  // namespace game
