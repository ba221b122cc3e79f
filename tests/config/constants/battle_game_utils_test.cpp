#include "config/constants/battle_game_utils.h"

#include <gtest/gtest.h>

#include "config/constants/game_names.h"
#include "config/constants/sound_define.h"
#include "config/constants/teacher_define.h"

namespace game {
namespace {

using engine::BigInt;

TEST(BattleGameUtils, ShortensNumbers) {
    BattleGameUtils::SetUnits({"万", "亿"});
    const struct {
        int64_t value;
        std::string letters, words;
    } cases[] = {{-5, "0", "0"},
                 {0, "0", "0"},
                 {9999, "9999", "9999"},
                 {15'000, "1W", "1万"},
                 {123'456'789'012, "1234E", "1234亿"}};
    for (const auto& one : cases) {
        EXPECT_EQ(BattleGameUtils::GetSimpleValue(one.value, BattleGameUtils::Units::Letters), one.letters);
        EXPECT_EQ(BattleGameUtils::GetSimpleValue(one.value, BattleGameUtils::Units::Words), one.words);
    }
}

TEST(BattleGameUtils, NumbersTravelInsideCommands) {
    EXPECT_EQ(BattleGameUtils::LongToIntArray(0), (std::vector{1, 0}));
    EXPECT_EQ(BattleGameUtils::LongToIntArray(int64_t{1} << 32), (std::vector{2, 0, 1}));
    for (const int64_t value : {int64_t{0}, int64_t{127}, int64_t{1} << 31, INT64_MAX}) {
        std::vector<int32_t> command = {7};
        for (const int32_t part : BattleGameUtils::LongToIntArray(value)) command.push_back(part);
        EXPECT_EQ(BattleGameUtils::IntArrayToLong(command, 1), BigInt(value));
    }
    // Somebody else's command may say anything.
    for (const std::vector<int32_t>& command :
         {std::vector<int32_t>(), {5}, {-1, 3}, {INT32_MAX, 3}, {2, 1}}) {
        EXPECT_EQ(BattleGameUtils::IntArrayToLong(command, 0), BigInt(0));
    }
    EXPECT_EQ(BattleGameUtils::IntArrayToLong(std::vector{1, 2}, 9), BigInt(0));
}

TEST(Names, KeepTheirPlaces) {
    EXPECT_EQ(SOUND_DEFINE::sfx_sound_1, 2);
    EXPECT_EQ(GetSceneName(GameScene::battle_clean_scene), "battle_clean");
    EXPECT_EQ(GetSceneName(GameScene::stone_scene), "");
    EXPECT_EQ(TEACHER_DEFINE::FINISH_TYPE_TOWAVE, "到达波数");
}

}  // namespace
}  // namespace game
