#include "app/scenes/sub_scenes.h"

#include <gtest/gtest.h>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/items/item_config_manager.h"
#include "tests/battle/sample_tables.h"
#include "tests/engine/ui/ui_test.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

struct SubScenesTest : engine::UiTest {
    ~SubScenesTest() override {
        ItemConfigManager::Instance().Read(SampleContent().Resource("item.bytes"));
        BSYZBattleConfigManager::Instance().Read(SampleContent().Resource("bsyz_battle_config.bytes"));
    }
    std::string Loaded() const {
        std::string loaded;
        for (const char* name : {"grass_0", "grass_1", "snow_0", "snow_1", "cave"}) {
            if (runtime.FindScene(name)) loaded += std::string(name) + ' ';
        }
        return loaded;
    }
};

TEST_F(SubScenesTest, EverybodySitsInTheLandThatHeLikes) {
    constexpr int32_t level = 7, grass = 1200001, snow = 1200002;
    ItemConfigVO items;
    items.map_skin.Add(grass).index = 0;
    items.map_skin.Add(snow).index = 1;
    ASSERT_TRUE(ReplaceTable<ItemConfigManager>(items));
    BSYZBattleConfigVO battles;
    BSYZBattleVO& battle = battles.level_info.Add(level);
    battle.sub_scene = {0, 1};
    battle.sub_scene_count = 3;  // for the last seat there is none
    battle.default_map = grass;
    battles.sub_scene.Add().sub_scene_name = {"grass_0", "grass_1"};
    battles.sub_scene.Add().sub_scene_name = {"snow_0", "snow_1"};
    ASSERT_TRUE(ReplaceTable<BSYZBattleConfigManager>(battles));
    BattleConfigManager::Instance().SetBattle(GameMode::bsyz, level);
    BattleUserDBManager::Instance().userDB.sites = {11, 22, 33};
    for (const char* name : {"grass_0", "grass_1", "snow_0", "snow_1", "cave"})
        runtime.DefineScene(name, [](engine::Scene&) {});

    SubScenes& land = SubScenes::Instance();
    land.LoadSubScene({{22, snow}});
    EXPECT_TRUE(land.Load("cave"));
    EXPECT_FALSE(land.Load("cave")) << "once is enough";
    runtime.Frame();
    EXPECT_EQ(Loaded(), "grass_0 snow_1 cave ");
    land.LoadSubScene({});
    runtime.Frame();
    EXPECT_EQ(Loaded(), "grass_0 grass_1 ") << "the next level goes on on the same field";
    land.Unload();
    runtime.Frame();
    EXPECT_EQ(Loaded(), "");
}

}  // namespace
}  // namespace game
