#include <algorithm>
#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/training_commands.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/shared_events.h"
#include "config/records/campaign.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/effects/effect_places.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/shop_skill_item.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/skills/hero_tutorial_events.h"
#include "ui/battle/skills/hero_tutorial_ui.h"
#include "ui/battle/skills/skill_aim.h"

namespace game {
namespace {

using engine::Shared;
using engine::Vec2;

constexpr int32_t web = 604600, water = 602100;       // cast at the ground
constexpr int32_t healer = 601500, berserk = 603200;  // at a hero, and without any aim

// Training, with one hero for each way to aim. The first two and a third cast by hand.
class HandSkillsTest : public HudTest {
  protected:
    explicit HandSkillsTest(std::string_view battle = "skills")
        : HudTest(Recorded(battle), Recorded(battle).frames - 1) {}

    static HandSkillsUI& Skills() { return *BattleHud::Current()->heroSkillUseUI; }
    static Shared<BasicHero> Hero(int32_t skin) {
        for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray()) {
            Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            if (hero->skin_id == skin) return hero;
        }
        return nullptr;
    }
    // Null when he casts by himself.
    static HeroSkillSlot* SlotOf(int32_t skin) {
        for (const auto& slot : Skills().heroSkillUseItems) {
            if (slot.Active() && slot->HeroSmid() == Hero(skin)->SMID()) return slot.Get();
        }
        return nullptr;
    }
    // Since the latest cast, in frames.
    static int32_t Rested(int32_t skin) {
        return TimeUtils::GetCurrentTimeIndex() - Hero(skin)->last_skill_index_time;
    }
    static int32_t HelpedBy(int32_t skin) {
        const auto* helped = Me().hero_spell_skill_to_ground.TryGetRefValue(Hero(skin)->SMID());
        return helped ? helped->Get() : -1;
    }
};

TEST_F(HandSkillsTest, IsPulledOntoTheFieldAndCastThere) {
    const Vec2 slot = PixelOf(*SlotOf(web));
    ASSERT_GT(Rested(web), 30);
    Drag(slot, slot + Vec2{-30, 0});
    GoOn(10);
    EXPECT_GT(Rested(web), 30) << "its own place isn't the field";

    Drag(slot, PixelOf(Card(1)));
    GoOn(10);
    EXPECT_LT(Rested(web), 30) << "the bench makes room";
    EXPECT_EQ(PixelOf(*SlotOf(web)), slot);
    EXPECT_TRUE(SlotOf(web)->skill_cd_text.Active()) << "it rests";
}

TEST_F(HandSkillsTest, LiesInARowBelowAVote) {
    BattleHud::Current()->optionVote->window_gob.SetActive(true);
    GoOn();
    EXPECT_EQ(PixelOf(*SlotOf(web)).y, PixelOf(*SlotOf(water)).y);
}

TEST_F(HandSkillsTest, ALentSkillIsAimedAtTheField) {
    GvePlayerSkillVO skill;
    skill.id = 7;
    skill.skill_range = 3;
    const GveConcentrateFireUI& slot = *Skills().concentrateFireUI;
    EXPECT_FALSE(slot.Object().Active());
    Skills().concentrateFireUI->SetLent(&skill);
    OwnPlayer::Current().changed.Raise();
    runtime.Frame();
    const auto sent = std::make_shared<std::vector<FrameSyncActionType>>();
    OwnPlayer::Current().acted.Add(engine::Callback<void(FrameSyncActionType)>(
        [sent](FrameSyncActionType code) { sent->push_back(code); }));
    Drag(PixelOf(slot), PixelOf(slot) + Vec2{-30, 0});
    Drag(PixelOf(slot), PixelOf(*BattleHud::Current()->setting_button));
    EXPECT_TRUE(sent->empty()) << "nothing is cast in its own place, nor behind buttons";
    Drag(PixelOf(slot), PixelOf(FreePad()));
    EXPECT_THAT(*sent, testing::ElementsAre(FrameSyncActionType::gve_use_player_skill));
    Skills().concentrateFireUI->SetLent(nullptr);
    EXPECT_FALSE(slot.Object().Active());
}

TEST_F(HandSkillsTest, ATouchStrikesTheNearestEnemy) {
    Press(SlotOf(water)->skill_button);
    GoOn(10);
    EXPECT_LT(Rested(water), 30);
}

// A touch means the place where he has cast last.
TEST_F(HandSkillsTest, ATouchAfterwardsStrikesTheSamePlace) {
    const Vec2 aimed =
        engine::Camera::Main()
            ->ToScreen(BattleField::Instance().ToWorld(Hero(web)->hero_pos.Get()) + engine::Vec3(0, 0, -3))
            .XY();
    Drag(PixelOf(*SlotOf(web)), aimed);
    GoOn(10);
    const engine::FixedVec3 place = Hero(web)->record_hand_skill_target_pos.Get();
    EXPECT_NE(place, engine::FixedVec3());
    const std::optional<D2D_CommondVO> again = SkillAim::ByItself(*Hero(web));
    ASSERT_TRUE(again);
    EXPECT_EQ(*again, command::hand_use_skill(Hero(web)->SMID(), 0, 0, 0)) << "the battle remembers it";
}

// He casts when he can, and the player only tells him where.
TEST_F(HandSkillsTest, WhoAimsHimselfCanBeToldAPlaceAtAnyTime) {
    constexpr int32_t semi_automatic = 2;
    BasicHero& hero = *Hero(water);
    hero.first_skill_type = semi_automatic;
    hero.SetCurrentMp(0);
    GoOn();
    EXPECT_EQ(SlotOf(water)->ring->Current(), SkillRing::State::Ready);
    EXPECT_FALSE(SlotOf(water)->cd_bar.Active());
    Press(SlotOf(water)->skill_button);
    GoOn();
    EXPECT_NE(hero.hand_skill_target_pos, engine::FixedVec3());
}

TEST_F(HandSkillsTest, IsPulledOntoAHeroWhoIsInReach) {
    int cast = 0;
    Hear(EVENT_DEFINE::HERO_TUTORIAL_SKILLUSE, engine::Callback<void()>([&] { ++cast; }));
    Drag(PixelOf(*SlotOf(healer)), PixelOf(FreePad()));
    Drag(PixelOf(*SlotOf(healer)), PixelOf(Hero(web)->ditai_index));
    EXPECT_EQ(HelpedBy(healer), -1) << "nobody stands there, or too far away";
    EXPECT_EQ(cast, 0);
    std::string told;
    Hear(EVENT_DEFINE::TIPS, engine::Callback<void(std::string_view)>([&](auto text) { told = text; }));
    Press(SlotOf(healer)->skill_button);
    EXPECT_EQ(told, "把技能拖到英雄身上");

    Drag(PixelOf(*SlotOf(healer)), PixelOf(Hero(berserk)->ditai_index));
    EXPECT_EQ(HelpedBy(healer), Hero(berserk)->SMID());
    EXPECT_TRUE(SlotOf(healer)->to_hero_gob.Active());
    EXPECT_EQ(cast, 1);
}

TEST_F(HandSkillsTest, ThePlayerDecidesWhoCastsByHand) {
    const HeroOperationUI& panel = *BattleHud::Current()->operationUI;
    BattleHud::Current()->operationUI->Open(Hero(water)->SMID());
    Press(panel.use_skill_button);
    GoOn();
    EXPECT_TRUE(Hero(water)->is_auto_use_skill);
    EXPECT_EQ(SlotOf(water), nullptr);
    Press(panel.use_skill_button);
    GoOn();
    EXPECT_NE(SlotOf(water), nullptr);
}

// Of those who teach it, the battle decides whether it does.
TEST_F(HandSkillsTest, ThePlayerIsTaughtToAimUntilHeHas) {
    const HeroTutorialUI& tutorial = *BattleHud::Current()->heroTutorialUI;
    EXPECT_FALSE(tutorial.IsRunning());
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    battle.is_has_hero_tutorial = true;
    EVENT_DEFINE::HERO_TUTORIAL_SET_USE_SKILL_HERO.Raise(Hero(healer)->SMID());
    OwnPlayer::Current().changed.Raise();
    ASSERT_TRUE(tutorial.IsRunning());
    EXPECT_TRUE(tutorial.finger.Active());
    EXPECT_FALSE(tutorial.arrow_gob->IsEmpty());

    Drag(PixelOf(*SlotOf(healer)), PixelOf(Hero(berserk)->ditai_index));
    EXPECT_FALSE(tutorial.IsRunning());
    EXPECT_FALSE(tutorial.finger.Active());
    EXPECT_TRUE(battle.is_hero_tutorial_finish);
}

TEST_F(HandSkillsTest, TellsWhatItDoesWhileItIsHeld) {
    const BattleAllTipsUI& tips = *BattleHud::Current()->battleAllTipsUI;
    const Vec2 slot = PixelOf(*SlotOf(web));
    const int32_t rested = Rested(web);
    for (int frame = 0; frame < 30; ++frame) Hold(slot);
    ASSERT_TRUE(tips.Object().Active());
    EXPECT_EQ(tips.skillTipsUI->skill_name->Value(), "蛛网束缚");
    const engine::Rect card = engine::Area::Of(*tips.card_gob)->ScreenRect();
    EXPECT_LT(card.x + card.width, slot.x) << "beside it";
    Hover(slot);
    GoOn(10);
    EXPECT_GE(Rested(web), rested) << "that was no touch";
    EXPECT_TRUE(tips.Object().Active()) << "it can be read now";
    Hold({640, 300});
    EXPECT_FALSE(tips.Object().Active());
}

TEST_F(HandSkillsTest, WhoIsSoldWhileHeAimsCastsNothing) {
    const int32_t hero = Hero(web)->SMID();
    const Vec2 slot = PixelOf(*SlotOf(web));
    Hold(slot);
    Hold(slot + Vec2{-300, 0});
    SendCommand(command::sell_hero_from_battle, hero);
    GoOn();
    Hover(slot + Vec2{-300, 0});
    GoOn();
    EXPECT_EQ(BasicHeroManager::Instance().GetHero(hero), nullptr);
    EXPECT_NE(SlotOf(water), nullptr) << "the others are still there";
}

TEST_F(HandSkillsTest, AFingerThatSlipsUsesASkillWithoutAim) {
    constexpr int32_t recruits = 1;
    PlayerSkillVO& own = PlayerInGameManager::GetPlayer(Me().session_id)->player_skill;
    own = PlayerSkillVO(recruits, 0, false);
    PlayerSkillSlot& skill = *Skills().player_skill_item;
    skill.InitData();
    const Vec2 place = PixelOf(skill), aside = place + Vec2{15, 0};
    Hold(place);
    Hold(aside);
    Hover(aside);
    GoOn();
    EXPECT_GT(own.next_can_use_time_index, TimeUtils::GetCurrentTimeIndex());
}

TEST_F(HandSkillsTest, ACardIsGivenForABetterOne) {
    const PlayerSkillSlot& skill = *Skills().player_skill_item;
    const int32_t before = Bench()[1];
    Drag(PixelOf(Card(1)), PixelOf(skill));
    EXPECT_NE(Bench()[1], before);
    EXPECT_TRUE(skill.skill_cd_text.Active());
    const int32_t after = Bench()[1];
    Drag(PixelOf(Card(1)), PixelOf(skill));
    EXPECT_EQ(Bench()[1], after) << "it rests";
}

constexpr int32_t watchman = 609700, healer_with_flasks = 605100;

// Training, with those whose skills are touched, and can't be aimed.
class TouchedSkillsTest : public HandSkillsTest {
  protected:
    using State = SkillRing::State;

    TouchedSkillsTest() : HandSkillsTest("touched") {}

    static std::string TextOn(int32_t skin) { return SlotOf(skin)->state_text->Value(); }
    static State RingOf(int32_t skin) { return SlotOf(skin)->ring->Current(); }
    void GoOnUntil(int32_t skin, State state) {
        for (int second = 0; second < 20 && RingOf(skin) != state; ++second) GoOn(30);
        ASSERT_EQ(RingOf(skin), state);
    }
};

TEST_F(TouchedSkillsTest, WhoCountsCanBeTouchedWhenHeHasDone) {
    ASSERT_NE(SlotOf(watchman), nullptr) << "he casts by himself, and counts all the same";
    GoOnUntil(watchman, State::Waits);
    EXPECT_THAT(TextOn(watchman), testing::EndsWith("s"));
    const int32_t before = Rested(watchman);
    Press(SlotOf(watchman)->skill_button);
    GoOn();
    EXPECT_GT(Rested(watchman), before) << "it's up to him";

    SendCommand(command::set_use_skill_type, Hero(watchman)->SMID(), 0);
    GoOnUntil(watchman, State::Ready);
    EXPECT_EQ(TextOn(watchman), "");
    SendCommand(command::train_kill_all_enemy);
    GoOn(40);  // not when he has just counted
    EXPECT_GT(Rested(watchman), 360) << "now he waits";
    Press(SlotOf(watchman)->skill_button);
    for (int frame = 0; frame < 40; ++frame) {
        GoOn(1);
        EXPECT_NE(RingOf(watchman), State::Waits) << "his drum is heard at once";
    }
    EXPECT_LE(Rested(watchman), 40) << "also without an enemy: it helps the others";
    EXPECT_EQ(RingOf(watchman), State::WorksOn);
    GoOnUntil(watchman, State::Waits);

    SendCommand(command::set_use_skill_type, Hero(watchman)->SMID(), 1);
    GoOnUntil(watchman, State::Ready);
    std::string told;
    Hear(EVENT_DEFINE::TIPS, engine::Callback<void(std::string_view)>([&](auto text) { told = text; }));
    Press(SlotOf(watchman)->skill_button);
    EXPECT_EQ(told, "他会自己放。想亲手来，点英雄改成手动");
}

TEST_F(TouchedSkillsTest, OnlyWhoCanAlsoCastByHimselfIsToldTo) {
    HeroOperationUI& panel = *BattleHud::Current()->operationUI;
    panel.Open(Hero(watchman)->SMID());
    EXPECT_TRUE(panel.use_skill_button->Interactable());
    panel.Open(Hero(healer_with_flasks)->SMID());
    EXPECT_TRUE(panel.use_skill_button.Active());
    EXPECT_FALSE(panel.use_skill_button->Interactable());
}

TEST_F(TouchedSkillsTest, ThreeSkillsFollowOneAnother) {
    std::string shown;
    for (int flask = 0; flask < 4; ++flask) {
        GoOnUntil(healer_with_flasks, State::Ready);
        for (int second = 0; second < 20 && Hero(healer_with_flasks)->firstAttackEnemyTarget() == -1;
             ++second)
            GoOn(30);
        shown += TextOn(healer_with_flasks);
        Press(SlotOf(healer_with_flasks)->skill_button);
        GoOn(30);
        Press(SlotOf(healer_with_flasks)->skill_button);  // while he rests
    }
    EXPECT_EQ(shown, "1231");

    GoOnUntil(healer_with_flasks, State::Ready);
    Hero(healer_with_flasks)->HeroBeSilence(60);
    GoOn(2);
    EXPECT_EQ(RingOf(healer_with_flasks), State::Waits) << "he can't";

    const std::string next = TextOn(healer_with_flasks);
    SendCommand(command::train_kill_all_enemy);
    GoOnUntil(healer_with_flasks, State::Ready);
    Press(SlotOf(healer_with_flasks)->skill_button);
    GoOn(30);
    EXPECT_EQ(TextOn(healer_with_flasks), next) << "there's nobody to throw it at";
    EXPECT_EQ(RingOf(healer_with_flasks), State::Ready) << "so he keeps his mana";
}

}  // namespace
}  // namespace game
