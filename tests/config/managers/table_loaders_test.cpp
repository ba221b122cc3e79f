/*
 * Gives each loader an empty table of the record type that the catalogue names for its file, so a
 * manager that can't read that type, or a file the catalogue lacks, is noticed. The reads go into
 * the managers that the loaders hand out, and these keep their content afterwards. The last case
 * checks the lookup of loaders by file name.
 */
#include "config/managers/table_loaders.h"

#include <gtest/gtest.h>

#include "base/serialization/byte_buf.h"
#include "base/storage/manifest_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/records/system.h"
#include "config/records/table_catalogue.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

const tolvi::RecordType* RecordOf(std::string_view file) {
    for (const TableFile& table : TableFiles()) {
        if (table.path == file) return table.record;
    }
    return nullptr;
}

engine::Bytes EmptyTable(const tolvi::RecordType& type) {
    // The one table that must hold something.
    if (&type == &SystemConfigVO::Type) {
        SystemConfigVO table;
        for (const int32_t index : {10219, 10164, 10165}) table.system.Add().index = index;
        return FileOf(table);
    }
    // The type is known only at run time, so the row is created, measured and written through the
    // type's own functions.
    tolvi::AnyRow record;
    record.Create(*type.row);
    tolvi::ByteBuf file(type.bit_length(record.Find()));
    type.write(record.Find(), file);
    const engine::ByteView raw = file.GetRaw();
    // The view points into file, which ends with this function, so the bytes are copied out.
    return {raw.begin(), raw.end()};
}

TEST(TableLoaders, ReadTheRecordsOfTheirFiles) {
    for (const TableLoader& loader : TableLoaders()) {
        const tolvi::RecordType* type = RecordOf(loader.file);
        ASSERT_NE(type, nullptr) << loader.file;
        EXPECT_TRUE(loader.manager().Read(EmptyTable(*type))) << loader.file;
        EXPECT_TRUE(loader.manager().IsInitialized()) << loader.file;
    }
}

TEST(TableLoaders, AreFoundByTheWholeName) {
    EXPECT_EQ(&FindTableLoader("hero_config.bytes")->manager(), &HeroConfigManager::Instance());
    EXPECT_EQ(FindTableLoader("hero_config.bytes")->at_start, AtStart::Wait);
    EXPECT_EQ(FindTableLoader("storydialogue_config.bytes")->at_start, AtStart::GoOn);
    // Nothing but the exact name will do: a missing ending or a capital letter finds no loader.
    for (const char* other : {"hero_config", "Hero_config.bytes", "battle.avpk", ""}) {
        EXPECT_EQ(FindTableLoader(other), nullptr) << other;
    }
}

}  // namespace
}  // namespace game
