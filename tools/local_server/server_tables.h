#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/serialization/byte_buf.h"
#include "base/serialization/record.h"
#include "engine/core/bytes.h"

namespace game {

struct BattleSpawnsConfigVO;
struct PackedContent;

// The clients' tables, for the server's own use. Each is loaded when it's first read. Only used on the
// server's thread.
//
//     const TowerConfigVO& tower = asked.service.tables.Get<TowerConfigVO>();
class ServerTables {
  public:
    // Without content all tables are empty.
    ServerTables() = default;
    explicit ServerTables(const PackedContent& content);

    template <class Table>
    const Table& Get() const {
        std::shared_ptr<const void>& known = read_[&Table::Type];
        if (!known) {
            const auto table = std::make_shared<Table>();
            if (const engine::Bytes* file = FileOf(Table::Type)) {
                tolvi::ByteBuf bytes(*file, tolvi::ByteBuf::Content::Borrowed);
                table->read(bytes);
            }
            known = table;
        }
        return *static_cast<const Table*>(known.get());
    }
    // The enemies of a battle, from the file that its level names as "spawns_path". Null if there is no such
    // file.
    std::shared_ptr<const BattleSpawnsConfigVO> Waves(std::string_view spawns_path) const;
    // Another number for other tables, with which battles go another way.
    int64_t Edition() const;

  private:
    const engine::Bytes* FileOf(const tolvi::RecordType& record) const;

    std::map<const tolvi::RecordType*, engine::Bytes> files_;
    std::map<std::string, engine::Bytes, std::less<>> waves_;
    mutable std::map<const tolvi::RecordType*, std::shared_ptr<const void>> read_;
    mutable std::optional<int64_t> edition_;  // once somebody has asked
};

}  // namespace game
