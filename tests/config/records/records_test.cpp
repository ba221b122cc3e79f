#include "config/records/downloads.h"
#include "config/records/maps.h"
#include "config/records/table_catalogue.h"
#include "config/records/triggers.h"
#include "tests/support/record_checks.h"

namespace game {
namespace {

using tolvi::ByteBuf;

TEST(TableRecords, GoRound) {
    RecordSamples samples(1);
    for (const tolvi::RecordType* type : AllTableRecords()) {
        for (int i = 0; i < 20; ++i) ExpectGoesRound(*type, samples.Make(*type));
    }
}

TEST(TableRecordsUntrusted, EveryCutFails) {
    RecordSamples samples(2);
    for (const tolvi::RecordType* type : AllTableRecords()) ExpectEveryCutFails(*type, samples.Make(*type));
}

TEST(TableRecords, TakeTheRoomThatFilesExpect) {
    // Absent rows take one byte, lists four and maps eight.
    EXPECT_EQ(TriggerConfigV2VO().bit_length(), 328);
    EXPECT_EQ(ActionTypeSetInt().bit_length(), 7);
    ActionTypeSetInt set;
    set.in_smid.Create();
    set.in_value.Create();
    set.out_point.Create() = {.node_id = 3, .node_index = 2};
    EXPECT_EQ(set.bit_length(), 43);

    // A map writes its keys, then its values. Points have no flags.
    MapDataConfigVO map;
    map.paths["p"] = {.name = "a", .points = {{engine::Fixed::FromRaw(1), 0, engine::Fixed::FromRaw(2)}}};
    const engine::Bytes paths{0, 0, 0, 1,   0,   0,   0,   4, 'c', 'A', '=', '=', 0, 0, 0, 1, 0, 0,
                              0, 0, 4, 'Y', 'Q', '=', '=', 0, 0,   0,   1,   0,   0, 0, 0, 0, 0, 0,
                              1, 0, 0, 0,   0,   0,   0,   0, 0,   0,   0,   0,   0, 0, 0, 0, 2};
    const ByteBuf written = Encode(MapDataConfigVO::Type, &map);
    const engine::ByteView bytes = written.GetRaw();
    EXPECT_EQ(engine::Bytes(bytes.begin() + 2, bytes.end() - 1), paths);
}

TEST(TableRecords, OfEqualImageNamesTheFirstCounts) {
    ByteBuf buffer(1000);
    for (const char* text : {"root", "folder"}) buffer.Write(std::string_view(text));
    buffer.Write(int32_t{7});
    buffer.Write(int64_t{300});
    buffer.Write(std::vector<std::string>{"a", "b", "a"});
    tolvi::Rows<ImageFileVO> images;
    for (const char* path : {"1", "2", "3", "4"}) images.Add().path = path;
    buffer.Write(images);

    ImageMainfestVO manifest;
    manifest.read(buffer);
    ASSERT_EQ(manifest.files.Count(), 2u);
    EXPECT_EQ(manifest.files["a"].path, "1");
    EXPECT_EQ(manifest.files["b"].path, "2");
}

}  // namespace
}  // namespace game
