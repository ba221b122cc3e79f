#include "tools/local_server/server_tables.h"

#include "config/records/table_catalogue.h"
#include "tools/pack_content/pack_content.h"

namespace game {

ServerTables::ServerTables(const PackedContent& content) {
    for (const TableFile& table : TableFiles()) {
        const bool is_one = table.path.find('*') == std::string_view::npos;
        if (is_one) files_[table.record] = content.Resource(table.path);
    }
}

const engine::Bytes* ServerTables::FileOf(const tolvi::RecordType& record) const {
    const auto file = files_.find(&record);
    return file == files_.end() ? nullptr : &file->second;
}

}  // namespace game
