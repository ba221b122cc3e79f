// Stores that screens share.
#include "app/stores/people/home_db_manager.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_editor_db_manager.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "config/constants/define.h"
#include "engine/io/files.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class SmallStoresTest : public StoreTest {
  protected:
    static constexpr int64_t day = 86'400'000;
    DataStateManager& state = DataStateManager::Instance();
    BattleEditorDBManager& editor = BattleEditorDBManager::Instance();
};

TEST_F(SmallStoresTest, DaysOfLoginsCountOnceEach) {
    Store<UserCurrentDBVO>().user_id = 30;
    state.LoadAppStoreComment();
    for (const int days : {1, 1, 2}) {
        state.SetAppStoreCommentLoginDate();
        EXPECT_TRUE(state.CheckAppStoreCommentLoginDayCount(days));
        EXPECT_FALSE(state.CheckAppStoreCommentLoginDayCount(days + 1));
        if (days == 1) now += day / 2;
    }
}

TEST_F(SmallStoresTest, DaysThatAnEarlierVersionHasCountedStay) {
    Store<UserCurrentDBVO>().user_id = 33;
    const std::vector<int32_t> numbers = {2020, 1, 2, 5};
    tolvi::ByteBuf file(tolvi::ByteBuf::GET_BIT_SIZE(numbers));
    file.Write(numbers);
    const std::string path = DEFINE::APPSTORECOMMENT_FILE_PATH();
    ASSERT_TRUE(engine::MakeFolder(path));
    ASSERT_TRUE(engine::WriteFile(path + "33app_data", file.GetRaw()));
    for (const bool has_file : {true, false}) {
        state.LoadAppStoreComment();
        EXPECT_TRUE(state.CheckAppStoreCommentLoginDayCount(5));
        if (has_file) engine::DeleteFile(path + "33app_data");
    }
}

TEST_F(SmallStoresTest, ARatingIsAskedForOnceADayAndNeverAgainWhenItsGiven) {
    Store<UserCurrentDBVO>().user_id = 31;
    state.LoadAppStoreComment();
    for (int i = 0; i < 5; ++i, now += day) state.SetAppStoreCommentLoginDate();
    EXPECT_FALSE(state.IsPopAppStoreComment(AppCommentType::PETPASS));
    state.isAppStoreComment_GvePassLevel_PET900024 = true;
    EXPECT_TRUE(state.IsPopAppStoreComment(AppCommentType::PETPASS));
    EXPECT_FALSE(state.IsPopAppStoreComment(AppCommentType::ACHIEVE500, 900)) << "not from a store";

    EXPECT_FALSE(state.CheckAppStoreTodayPop());
    state.SetAppStoreCommentPop();
    EXPECT_TRUE(state.CheckAppStoreTodayPop());
    now += day;
    EXPECT_FALSE(state.CheckAppStoreTodayPop());

    state.SaveAppStoreCommentFinish();
    Store<UserCurrentDBVO>().user_id = 32;
    state.LoadAppStoreComment();
    EXPECT_FALSE(state.IsAppAppStoreCommentFinish()) << "somebody else";
    Store<UserCurrentDBVO>().user_id = 31;
    state.LoadAppStoreComment();
    EXPECT_TRUE(state.IsAppAppStoreCommentFinish());
    EXPECT_FALSE(state.CheckAppStoreCommentLoginDate());
    EXPECT_TRUE(state.CheckAppStoreCommentLoginDayCount(5));
}

TEST_F(SmallStoresTest, WhatWasDoneToTheBossIsThatOfTheDay) {
    BattleReadyManager& ready = BattleReadyManager::Instance();
    engine::BigInt damage;
    engine::BigInt::Parse("123456789012345678901", damage);
    ready.SaveBossDamage(damage, 30);
    using enum BattleReadyManager::Daily;
    ready.Count(BossFights, 30);
    ready.Count(BossFights, 30);
    ready.Count(StoneVictories, 30);
    ready.pve_current_day_max_damage = 0;  // another start
    EXPECT_EQ(ready.LoadBossDamage(30), damage);
    EXPECT_EQ(ready.LoadBossDamage(31), 0) << "somebody else";
    EXPECT_EQ(ready.Today(BossFights, 30), 2);
    EXPECT_EQ(ready.Today(StoneVictories, 30), 1);
    EXPECT_EQ(ready.Today(BossFights, 31), 0);
    now += day;
    EXPECT_EQ(ready.LoadBossDamage(30), 0);
    EXPECT_EQ(ready.Today(BossFights, 30), 0);
}

TEST_F(SmallStoresTest, SetUpsOfTheBattleEditorComeBackByName) {
    editor.player_vo = {
        .game_mode = 101,
        .hero_dict = {{1, {.hero_id = 600100, .element_card_dict = {{2, {.element_card_id = 7}}}}}}};
    const BattleEditorPlayerVO made = editor.player_vo;
    editor.SavePlayerDB("a");
    editor.SavePlayerDB("b");
    editor.player_vo.level = 3;
    editor.SavePlayerDB("b");
    EXPECT_EQ(editor.GetPlayerDBListKeys(), (std::vector<std::string>{"a", "b"}));
    EXPECT_ANY_THROW(editor.SavePlayerDB("../a"));
    EXPECT_EQ(editor.GetPlayerDBListKeys().size(), 2u);

    editor.LoadPlayerDB("a");
    EXPECT_EQ(editor.player_vo, made);
    editor.LoadPlayerDB("c");
    EXPECT_EQ(editor.player_vo, BattleEditorPlayerVO());
    EXPECT_EQ(editor.current_load_key, "a");
    editor.DeletePlayerDB("b");
    EXPECT_EQ(editor.GetPlayerDBListKeys(), (std::vector<std::string>{"a"}));
    editor.LoadPlayerDB("b");
    EXPECT_EQ(editor.player_vo.level, 3);
}

TEST_F(SmallStoresTest, HeroesOnShowKeepWhatAnUpdateLeavesOut) {
    HomeDBManager& home = HomeDBManager::Instance();
    home.Clear();
    S2C_OthersHomeHeroInfo hero{.accessory_infos = {{.site = 1, .config_id = 4, .star = 1}, {.site = 2}},
                                .element_cards = {{6, {.pid = 9, .accessorys = {{1, {.config_id = 5}}}}}}};
    home.UpdateShowHeres({{3, {.hero_info = hero}}});
    hero.accessory_infos = {{.site = 1, .config_id = 8}};
    hero.element_cards = {{6, {.pid = 10}}};
    home.UpdateShowHeres({{3, {.hero_info = hero}}});
    const HomeShowHeroInfo& shown = home.show_heros.At(3);
    EXPECT_EQ(shown.accessory_wear_infos.At(1).config_id, 8);
    EXPECT_TRUE(shown.accessory_wear_infos.Has(2));
    EXPECT_EQ(shown.element_card_wear_infos.At(6).pid, 10);
    EXPECT_EQ(shown.element_card_wear_infos.At(6).accessorys.At(1).config_id, 5);
}

}  // namespace
}  // namespace game
