#include "app/settlement/raid_finale.h"

#include <gtest/gtest.h>

#include "app/battles/battle_end.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "tests/engine/ui/ui_test.h"
#include "ui/battle/raid/raid_battle_canvas.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {
namespace {

struct RaidFinale : engine::UiTest {};

TEST_F(RaidFinale, SomebodySaysWhatFollows) {
    constexpr int32_t nothing = 0;
    const struct {
        int32_t phase, level;
        bool is_won, is_other_room_lose;
        int32_t room;
        int32_t tip;
        bool waits = true;
    } cases[] = {
        {0, 2, true, false, 0, 1},
        // Two rooms defend one map.
        {0, 2, false, false, 0, 2},
        {0, 2, false, false, 1, 3},
        {0, 2, false, true, 0, 3},
        {0, 2, false, true, 1, 2},
        // Only the second defeat ends it.
        {0, 3, false, false, 0, nothing, false},
        {0, 3, false, true, 0, 8},
        {0, 4, true, false, 0, nothing},
        {1, 4, false, false, 0, nothing, false},
        {2, 3, false, false, 0, nothing, false},
        {2, 4, false, false, 0, 13},
        {2, 4, true, false, 0, 12},
        {7, 1, true, false, 0, nothing, false},
    };
    int32_t told = nothing;
    const engine::Callback<void(int32_t)> listen = [&](int32_t tip) { told = tip; };
    EVENT_DEFINE::RAID_BATTLE_SHOW_TIPS.Listen(listen);
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    for (const auto& raid : cases) {
        SCOPED_TRACE(engine::Concat(raid.phase, '.', raid.level, ' ', raid.is_won, ' ', raid.room));
        battle.phase = raid.phase;
        battle.level = raid.level;
        battle.room_index = raid.room;
        battle.is_other_room_lose = raid.is_other_room_lose;
        told = nothing;
        EXPECT_EQ(PlayRaidFinale({.exit = raid.is_won ? ExitGameType::Win : ExitGameType::Lose}), raid.waits);
        EXPECT_EQ(told, raid.tip);
    }
    EVENT_DEFINE::RAID_BATTLE_SHOW_TIPS.Ignore(listen);
    battle = {};
}

TEST_F(RaidFinale, TheFieldIsSeenAgainWhenTheDragonHasRoared) {
    engine::SceneObject& place = engine::SceneObject::Make("raid", root);
    place.Add<engine::Area>(engine::AreaLayout::Fill());
    const auto& canvas = engine::MakeView<RaidBattleSceneCanvasUI>(place);
    EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT.Raise();
    EXPECT_TRUE(canvas.lose_effect_gob.Active());
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.phase = 2;
    battle.level = 1;
    EXPECT_TRUE(PlayRaidFinale({.exit = ExitGameType::Lose}));
    runtime.Frame(4);
    EXPECT_TRUE(canvas.lose_effect_gob.Active());
    runtime.Frame(2);
    EXPECT_FALSE(canvas.lose_effect_gob.Active());
    battle = {};
}

}  // namespace
}  // namespace game
