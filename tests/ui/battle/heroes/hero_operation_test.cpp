#include <algorithm>
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/hero_field.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "tests/battle/test_tables.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/heroes/hero_details.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/shop_skill_item.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/notices/battle_all_tips_ui.h"

namespace game {
namespace {

TEST_F(WorkshopTest, SixPlacesOfAHeroHaveRoomInHisPanel) {
    const int32_t smid = Me().heroInBattleSMID[0];
    InGameShopManager::UpdateHeroEquipMax(Me().session_id, smid, 2);
    HeroOperationUI& panel = *Hud().operationUI;
    panel.Open(smid);
    GoOn();
    const auto area = [](const auto& widget) { return engine::Area::Of(widget->Object())->ScreenRect(); };
    for (const auto& place : panel.operationEquipItems) {
        ASSERT_TRUE(place.Active());
        EXPECT_TRUE(area(panel.face).x <= area(place).x &&
                    engine::Area::Of(*panel.card_gob)->ScreenRect().Contains(area(place).Center()));
        EXPECT_FALSE(area(place->face).Overlaps(area(panel.btn_show_buff)));
    }
}

TEST_F(WorkshopTest, APassiveSkillTellsWhatMoreStarsBringAndHowFarItReaches) {
    constexpr int32_t three_stars = 2, helps_others = 600200;
    HeroOperationUI& panel = *Hud().operationUI;
    panel.Open(Me().heroInBattleSMID[1]);
    GoOn();
    const engine::Vec2 first_place = PixelOf(*panel.show_skill_item->skill_button);
    panel.Open(InGameShopManager::DoMakeHero(Me().session_id, helps_others, three_stars, 0, 0, FreePad()));
    GoOn();
    EXPECT_EQ(PixelOf(*panel.show_passive_skill_item->skill_button), first_place) << "his only skill";
    float reach = 0;
    const engine::Callback<void(float, int32_t)> hear([&](float range, int32_t) { reach = range; });
    EVENT_DEFINE::SKILL_SHOW_RANGE.Listen(hear);
    Press(panel.show_passive_skill_item->skill_button);
    EVENT_DEFINE::SKILL_SHOW_RANGE.Ignore(hear);
    EXPECT_GT(reach, 0);
    const std::string text = Hud().battleAllTipsUI->skillTipsUI->desc_text->Value();
    const std::string now = text.substr(0, text.find("<color"));  // the rest is grey
    EXPECT_THAT(now, testing::HasSubstr("三星"));
    EXPECT_THAT(now, testing::Not(testing::HasSubstr("五星")));
}

// Heroes of one kind may stand there side by side, and only a card makes one of them stronger.
TEST_F(SiegeTest, AHeroIsMergedWithACardWhoeverStandsBesideHim) {
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(me.heroInBattleSMID[0]);
    const int32_t stars = hero->star;
    InGameShopManager::MakeHeroGoBattle(me.session_id, {.skin_id = hero->skin_id, .ditai_index = FreePad()});
    HeroOperationUI& panel = *BattleHud::Current()->operationUI;
    for (int32_t slot = 0; slot < me.hero_backpack.Count(); ++slot)
        me.hero_backpack.Set(slot, PlayerInGameVO::empty_place);
    panel.Open(hero->SMID());
    EXPECT_FALSE(panel.level_up_button->Interactable());
    me.hero_backpack.Set(0, hero->skin_id);
    panel.Open(hero->SMID());
    Press(panel.level_up_button);
    GoOn();
    EXPECT_GT(hero->star, stars);
    EXPECT_FALSE(panel.Object().Active());
}

// Whoever touches the stone on which a hero stands means him.
TEST_F(SiegeTest, AHeroOfAMateOnlyShowsHowFarHeReaches) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const engine::Vec3 pad = BattleField::Instance().FindPad(hero->ditai_index)->place;
    const auto touch = [&](float aside) {
        const engine::Vec2 pixel = engine::Camera::Main()->ToScreen(pad + engine::Vec3(aside, 0, 0)).XY();
        ASSERT_EQ(BattleBoard::HeroAt(pixel), -1) << "his figure is there";
        Tap(pixel);
        GoOn();
    };
    const auto marked = [] {
        engine::DrawQueue world;
        engine::PaintList above;
        StageTexts texts;
        RangeMarkers::Instance().Draw(
            StageFrame(world, above, texts, engine::Camera::Main()->Sight(), 0.001f));
        return world.Groups().size();
    };
    constexpr float rim = 0.95f * BattleField::pad_radius, beside = 1.2f * BattleField::pad_radius;
    touch(rim);
    EXPECT_EQ(BattleHud::Current()->OpenHero(), hero->SMID());
    EXPECT_EQ(marked(), 1u);
    hero->player_session_id = Me().session_id + 1;
    touch(rim);
    EXPECT_EQ(BattleHud::Current()->OpenHero(), -1);
    EXPECT_EQ(marked(), 1u);
    touch(beside);
    EXPECT_EQ(marked(), 0u);
}

class RobotsTest : public HudTest {
  protected:
    RobotsTest() : HudTest(Recorded("gve_robots"), 4000) {}
};

TEST_F(RobotsTest, AHeroHasTheLevelThatHisOwnerGaveHim) {
    constexpr int32_t of_several = 604300;
    std::vector<std::string> levels, told;
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero->skin_id != of_several) continue;
        hero->level = static_cast<int32_t>(levels.size()) + 3;
        levels.push_back(engine::Concat(hero->level + 1, " 级"));
        BattleHud::Current()->operationUI->Open(smid);
        told.push_back(BattleHud::Current()->operationUI->face->level_text->Value());
    }
    EXPECT_GT(levels.size(), 1u);
    EXPECT_EQ(told, levels);
}

TEST_F(RobotsTest, ThePanelKeepsItsPageForOwnHeroes) {
    HeroOperationUI& panel = *BattleHud::Current()->operationUI;
    const auto tells_attack = [&](int32_t smid) {
        panel.Open(smid);
        GoOn();
        return RowIn<HeroDetailRow>(panel.detail_list->Object(), [](const HeroDetailRow& row) {
                   return row.detail_text->Value() == "攻击";
               }) != nullptr;
    };
    const auto heroes = BasicHeroManager::Instance().GetHeroes();
    const auto other =
        std::ranges::find_if(heroes, [](int32_t smid) { return !Me().heroInBattleSMID.Contains(smid); });
    ASSERT_NE(other, heroes.end());
    panel.Open(Me().heroInBattleSMID[0]);
    Press(panel.property_tip_button);
    EXPECT_TRUE(tells_attack(Me().heroInBattleSMID[0]));
    EXPECT_FALSE(tells_attack(*other)) << "of others only buffs are told";
    EXPECT_FALSE(panel.pages_gob.Active());
    EXPECT_TRUE(tells_attack(Me().heroInBattleSMID[0]));
}

TEST_F(RobotsTest, WhoLooksAtAMatesHeroDressesHisOwnOnTheField) {
    const auto hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const PlayerInGameVO& mate =
        *PlayerInGameManager::GetPlayer(PlayerInGameManager::Instance()->player_session_ids[1]);
    const Equipment item = InGameShopManager::CreatEqipment(101);
    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(Me().session_id);
    player.equipment_backpack.Clear();
    player.equipment_backpack.Add(item);
    hero->equipment_backpack.Clear();
    player.RefreshEquipment();
    const BattleHud& hud = *BattleHud::Current();
    hud.ShowHero(mate.heroInBattleSMID[0]);
    hud.OpenEquipment(Wearing::Sort::usual);
    GoOn(10);
    const auto* cell = RowIn<BigEquipBackPackItem>(hud.equipment_big_bp_ui->Object());
    ASSERT_TRUE(cell);
    Drag(PixelOf(*cell->face), PixelOf(hero->ditai_index));
    GoOn(10);
    EXPECT_TRUE(hero->equipment_backpack.Contains(item));
}

TEST_F(RobotsTest, WhatAPlayerCountsForAHeroIsToldOnceAndOnlyThere) {
    const TestTable<TriggerConfigManagerV2, TriggerConfigV2VO> triggers("trigger_configV2", R"({"triggers": {
        "1": {"pipelines": {"p": {"nodes": {
            "task": {"TextLiteralNode": "5#103#hits"},
            "start": {"HeroPassiveViewModel": {"in_desc_key": "task", "out_point": "count"}},
            "shown": {"IntLiteralNode": 103},
            "hits": {"CustomIntLiteralNode": {"in_smid": "shown", "value": 0}},
            "count": {"SetIntNode": {"in_smid": "hits.1", "def_value": 2}}}}}}}})");
    PlayerInGameVO& mate =
        *PlayerInGameManager::GetPlayer(PlayerInGameManager::Instance()->player_session_ids[1]);
    const int32_t helped = mate.heroInBattleSMID[0], other = mate.heroInBattleSMID[1];
    mate.trigger_dispatch.AddTriggerRunTime(mate.session_id, helped, 1);
    const auto told = [](int32_t smid) {
        std::vector<std::string> values;
        for (const HeroDetail& line : HeroDetails::Tasks(*BasicHeroManager::Instance().GetHero(smid)))
            values.push_back(line.value);
        return values;
    };
    EXPECT_THAT(told(helped), testing::ElementsAre("", "2/5")) << "below a title";
    EXPECT_THAT(told(other), testing::IsEmpty());
}

TEST_F(RobotsTest, WhatMakesAHeroWeakerIsToldWithItsOwnSign) {
    const int32_t smid = Me().heroInBattleSMID[0];
    BuffManagerV2::Instance().AddBuff({.source = smid,
                                       .target = smid,
                                       .type = TriggerBuffType::add_long_range_attack_per,
                                       .BuffValue = -150});
    GoOn();
    std::string all;
    for (const HeroDetail& line : HeroDetails::Buffs(*BasicHeroManager::Instance().GetHero(smid)))
        all += line.text;
    EXPECT_THAT(all, testing::HasSubstr("远程伤害 -1"));
}

}  // namespace
}  // namespace game
