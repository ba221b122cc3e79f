#include "ui/heroes/soul_rows.h"

#include "config/managers/heroes/card_config_manager.h"
#include "tests/battle/test_tables.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

struct SoulRowsTest : ScreenTest {};

TEST_F(SoulRowsTest, ValuesAreToldAsPlayersReadThem) {
    enum { plain = 1, percent = 2, frames = 3, speed = 4 };
    const TestTable<CardConfigManager, CardConfigVO> buffs("card_config", R"({"hero_soul_buff_pool": [
        {"id": 1, "trigger_type": [1], "val_type": 1}, {"id": 2, "trigger_type": [7]},
        {"id": 3, "trigger_type": [15], "val_type": 1}, {"id": 4, "trigger_type": [5]}]})");
    const struct {
        int32_t buff, value;
        std::string text;
    } rows[] = {
        {plain, 350'000, "35"},     {plain, 129'999, "12"},     {percent, 1'234, "0.12%"},
        {percent, 12'250, "1.22%"}, {percent, 12'350, "1.24%"},  // halves become even
        {percent, 15'000, "1.5%"},  {frames, 900'000, "3"},     {frames, 500'000, "1.67"},
        {speed, 25'000, "2.5%"},
    };
    for (const auto& row : rows) EXPECT_EQ(SoulTexts::Value(row.buff, row.value), row.text) << row.value;
}

// A place opens with the score of the whole soul; an open one may still be empty.
TEST_F(SoulRowsTest, PlacesOpenByScore) {
    const SoulState state{.open = 0b011, .buffs = {{.id = 1, .value = 200'000, .score = 400}}};
    const std::vector<SoulBuffRow::Shown> rows = SoulBuffRow::Of(6041001, state);
    ASSERT_EQ(rows.size(), 4u);
    EXPECT_EQ(rows[0].buff.id, 1);
    EXPECT_TRUE(rows[1].is_open && rows[1].buff.id == 0);
    EXPECT_FALSE(rows[2].is_open);
    EXPECT_EQ(rows[2].score, 400);
}

}  // namespace
}  // namespace game
