#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/train_waves.h"
#include "engine/templates/view_template.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/training/preview_the_scene_ui.h"
#include "ui/battle/training/train_line_ups_ui.h"
#include "ui/battle/training/train_pickers.h"
#include "ui/battle/training/train_ui.h"
#include "ui/battle/training/train_waves_ui.h"

namespace game {
namespace {

class TrainingTest : public HudTest {
  protected:
    TrainingTest() : HudTest(Recorded("workshop"), Recorded("workshop").frames - 1, true) {
        screen_ = BattleHud::Current()->Object().Root().FindBelow("trainUI")->Get<TrainUI>();
    }

    TrainUI& Screen() { return *screen_; }
    // Those of a wave let one another go first.
    bool WaitForEnemies() {
        for (int frame = 0; frame < 1200 && Enemies() == 0; ++frame) GoOn(1);
        return Enemies() > 0;
    }
    static int32_t Enemies() {
        return SoldierSystem::Of(BattleUserDBManager::Instance().userDB.current_game_mode)
            ->GetAllSoilder()
            .Count();
    }

  private:
    engine::Ref<TrainUI> screen_;
};

TEST_F(TrainingTest, TheChosenWaveComesWhenItIsCalledAndGoesWhenItIsNotWanted) {
    const TrainWavesUI& waves = *Screen().waves;
    Press(Screen().clear_enemy_button);
    GoOn(10);
    ASSERT_EQ(Enemies(), 0);
    Press(waves.wave_after_button);
    EXPECT_EQ(waves.ChooseWaveIndex(), 1);
    Press(Screen().make_enemy_button);
    EXPECT_TRUE(WaitForEnemies());
    Press(Screen().clear_enemy_button);
    GoOn(10);
    EXPECT_EQ(Enemies(), 0);
}

TEST_F(TrainingTest, TheHealthOfTheFinalBossGoesWithHim) {
    const TrainWavesUI& waves = *Screen().waves;
    const auto has_boss = [](int32_t wave) {
        return BattleConfigManager::Instance().GetWaveEnemysType(wave).contains(EnemyType::FINAL_BOSS_1);
    };
    while (!has_boss(waves.ChooseWaveIndex()) && waves.wave_after_button->Interactable())
        Press(waves.wave_after_button);
    Press(Screen().make_enemy_button);
    for (int frame = 0; frame < 1200 && !Seen("gveFinalBossHpUI"); ++frame) GoOn(1);
    ASSERT_TRUE(Seen("gveFinalBossHpUI"));
    GoOn(30);
    Press(Screen().clear_enemy_button);
    GoOn(10);
    EXPECT_FALSE(Seen("gveFinalBossHpUI"));
}

TEST_F(TrainingTest, WhatIsTakenIsThereAndCostsNothing) {
    const int32_t gold = Me().gold().ToInt();
    const std::vector<int32_t> before = Bench();
    TrainHeroUI& heroes = *Screen().hero_list_gob;
    EXPECT_EQ(heroes.ChooseHeroID(), 600100) << "the first of all, though he isn't blue";
    const int32_t second = (*heroes.trainHeroItems->Data)[1];
    Tap(PixelOf(*RowsIn<TrainHeroItem>(heroes.trainHeroItems->Object())[1]));
    EXPECT_EQ(heroes.ChooseHeroID(), second);
    Press(heroes.buy_hero_button);
    GoOn();
    EXPECT_NE(Bench(), before);
    EXPECT_THAT(Bench(), testing::Contains(second));

    Press(Screen().equip_button);
    GoOn();
    const int32_t items = Me().equipment_backpack.Count();
    for (int touch = 0; touch < 2; ++touch) Press(Screen().equip_list_gob->buy_equipment_button);
    GoOn();
    EXPECT_EQ(Me().equipment_backpack.Count(), items + 2) << "however quickly they are taken";

    Press(Screen().hykes_button);
    GoOn();
    const HykesInGameManager& perks = HykesInGameManager::Instance();
    Press(Screen().hykes_list_gob->clearButton);
    GoOn();
    Press(Screen().hykes_list_gob->useButton);
    GoOn();
    const int32_t first = Screen().hykes_list_gob->ChosenHykes();
    EXPECT_TRUE(perks.IsHasHykes(Me().session_id, first));
    Tap(PixelOf(*RowsIn<TrainHykesItem>(Screen().hykes_list_gob->trainHykesListAdapter->Object())[1]));
    const int32_t another = Screen().hykes_list_gob->ChosenHykes();
    EXPECT_NE(another, first);
    Press(Screen().hero_button);
    Press(Screen().hykes_button);
    GoOn();
    EXPECT_EQ(Screen().hykes_list_gob->ChosenHykes(), another) << "as it was left";
    EXPECT_EQ(Me().gold().ToInt(), gold);
}

TEST_F(TrainingTest, BondsFollowTheHeroesOnTheField) {
    constexpr size_t yellow = 2;
    const TrainFetterUI& bonds = *Screen().fetter_list_gob;
    Press(Screen().fetter_button);
    Press(bonds.color_buttons[yellow]);
    GoOn();
    const auto is_begun = [&] {
        return std::ranges::any_of(
            RowsIn<TrainFetterItem>(bonds.trainFetterListAdapter->Object()),
            [](const auto* row) { return !row->ready_count_text->Value().starts_with("[0/"); });
    };
    ASSERT_TRUE(is_begun());
    Press(Screen().btn_sell_all_hero);
    GoOn(8);
    EXPECT_FALSE(is_begun());
}

TEST_F(TrainingTest, ALineUpComesBackWithAllThatItWears) {
    const auto field = [] {
        std::vector<std::pair<int32_t, int32_t>> heroes;  // and their pads
        for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray()) {
            const auto hero = BasicHeroManager::Instance().GetHero(smid);
            heroes.emplace_back(hero->skin_id, hero->ditai_index);
        }
        return heroes;
    };
    const auto before = field();
    ASSERT_FALSE(before.empty());
    TrainLineUpsUI& line_ups = *Screen().line_ups;
    Press(Screen().btn_open_line_ups);
    for (const char* name :
         {"", "..", "a/b", "HERO_TRAIN_LABEL_LIST_KEY", "HERO_ENDLESS_TRAIN_LABEL_LIST_KEY"})
        EXPECT_FALSE(line_ups.SaveBattleHeros(name)) << name;
    EXPECT_FALSE(line_ups.SaveBattleHeros(std::string(300, 'a'))) << "no file has such a name";
    ASSERT_TRUE(line_ups.SaveBattleHeros("四人"));
    ASSERT_TRUE(line_ups.SaveBattleHeros("四人")) << "the second one takes its place";
    GoOn();
    EXPECT_THAT(*line_ups.trainBattleHeroListAdapter->Data, testing::ElementsAre("四人"));
    line_ups.Close();
    EXPECT_GT(BattleHud::Current()->Object().SiblingIndex(), Screen().Object().SiblingIndex())
        << "its panels open in front of the tools";
    Press(Screen().btn_sell_all_hero);
    GoOn();
    ASSERT_TRUE(field().empty());
    Press(Screen().btn_open_line_ups);
    line_ups.Choose("四人");
    Press(line_ups.btn_put_save_battle_heros_to_battle);
    GoOn(8);
    EXPECT_EQ(field(), before);
}

TEST_F(TrainingTest, AnotherLevelSendsItsOwnWavesOntoTheSameField) {
    BattleSpawnsConfigVO other =
        TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/g4.bytes"));
    TrainMakeEnemyManager& waves = TrainMakeEnemyManager::Instance();
    waves.ChangeMakeEnemyCount(3);
    ASSERT_EQ(waves.DoMakeEnemy(0), Refusal::none);
    ASSERT_TRUE(WaitForEnemies());
    waves.ChangeLevel(8, other);
    GoOn(10);
    EXPECT_EQ(BattleConfigManager::Instance().battle_level(), 8);
    EXPECT_EQ(waves.GetWavesVOByWaveIndex(0).front().enemy_id,
              BattleSpawns(other).GetBattleSpawnsConfigVO().front().enemy_id);
    EXPECT_GT(Enemies(), 0) << "they stay";
    EXPECT_EQ(waves.DoMakeEnemy(0), Refusal::none);
    for (int frame = 0; frame < 300 && Enemies() > 0; ++frame) GoOn(1);
    EXPECT_TRUE(WaitForEnemies()) << "the others are beaten by now";
}

TEST_F(TrainingTest, TheFieldCanBeSeenAlone) {
    Press(Screen().hide_ui_button);
    GoOn();
    EXPECT_FALSE(Screen().train_ui.Active());
    Press(Screen().show_ui_button);
    GoOn();
    EXPECT_TRUE(Screen().train_ui.Active());
    EXPECT_TRUE(BattleHud::Current());
    EXPECT_FALSE(Screen().show_ui_button.Active());

    Press(Screen().delay_hide_button);
    GoOn();
    EXPECT_FALSE(Screen().delay_hide_button.Active());
    EXPECT_TRUE(Screen().train_ui.Active()) << "for three more seconds";
}

class AbyssTrainingTest : public HudTest {
  protected:
    AbyssTrainingTest() : HudTest(Recorded("alchemy"), Recorded("alchemy").frames - 1, true) {}
};

TEST_F(AbyssTrainingTest, WhatIsDefendedAndWhatWasTakenForAlchemyIsSeen) {
    EXPECT_TRUE(Seen("hp_gob"));
    EXPECT_TRUE(Seen("btn_choose_alchemy_equip_ui"));
}

class PreviewTest : public ScreenTest {
  protected:
    void Frames() {
        for (int frame = 0; frame < 6; ++frame) runtime.Frame();
    }
};

TEST_F(PreviewTest, AnotherMapComesOnceTheLastOneIsGone) {
    engine::SceneObject& canvas = engine::SceneObject::Make("preview");
    canvas.Add<engine::Canvas>();
    auto& screen = engine::MakeView<PreviewTheSceneUI>(canvas);
    screen.SceneManagerChangeScene(5);
    Frames();
    EXPECT_TRUE(screen.LoadedScenes().empty()) << "nothing was there to be changed";
    Press(screen.btn_load_scene);
    Press(screen.btn_load_scene);
    Frames();
    EXPECT_EQ(screen.LoadedScenes().size(), 8u);
    screen.SceneManagerChangeScene(5);
    Frames();
    EXPECT_THAT(screen.LoadedScenes(), testing::ElementsAre("gve_scene_5_sub_1", "gve_scene_5_sub_3",
                                                            "gve_scene_5_sub_2", "gve_scene_5_sub_4"));
}

}  // namespace
}  // namespace game
