#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/new_heroes.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/store.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/animation/animation_controller.h"
#include "engine/core/text.h"
#include "net/messages/account_records.h"
#include "net/messages/chat.h"
#include "net/messages/friends.h"
#include "net/messages/guild.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items.h"
#include "net/messages/mgve_records.h"
#include "net/messages/new_player.h"
#include "net/messages/recharge_records.h"
#include "net/messages/tower.h"
#include "tests/ui/screen_test.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/pack_content/sample_content.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"
#include "ui/main/hall_mode.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/level_up_reward_ui.h"
#include "ui/main/level_up_tips.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_tips.h"
#include "ui/start/user_login_ui.h"
#include "ui/tips/hero_video_tips_ui.h"

namespace game {

namespace {

using testing::Contains;

class HallTest : public ScreenTest {
  protected:
    // Nothing pops up that another player has left.
    HallTest() {
        RewardTips::Instance().Clear();
        Store<PopUpQueue>().anyUp_PopList.clear();
    }

    MainSceneCanvasUI& canvas = (LoadScene("main"), *MainSceneCanvasUI::Instance());
    HeroPreviewManager& stage = *HeroPreviewManager::Instance();
    MainUI& hall = *canvas.mainUI;
};

TEST_F(HallTest, OpensWhenThePetComesIn) {
    int opened = 0;
    Hear(EVENT_DEFINE::SHOW_MAIN_UI, Callback<void()>([&] {
             ++opened;
             hall.Open();
         }));
    EXPECT_FALSE(hall.Visible());
    stage.ShowPet(true);
    EXPECT_TRUE(Wait([&] { return hall.Visible(); }));
    EXPECT_EQ(stage.current_pet_id, 900001);
    const engine::Ref<SceneObject> pet(stage.pet_parent->Child(0));

    // Coming back, it stands there already.
    canvas.InitUI();
    EXPECT_FALSE(hall.Visible() || pet->Visible());
    stage.ShowPet(false);
    for (int i = 0; i < 10; ++i) runtime.Frame();
    EXPECT_TRUE(pet && pet->Visible());
    EXPECT_EQ(opened, 1);
}

TEST_F(HallTest, LeadsABeginnerWithoutAnythingLeftBackToTheFirstBattle) {
    Store<UserCurrentDBVO>().level = 1;
    Store<CampaignProgress>().IsOpenSpecialChannel = false;  // so nothing of the prologue is left
    hall.Open();
    EXPECT_TRUE(hall.start_button.Active());
    EXPECT_THAT(hall.start_note->Value(), testing::HasSubstr("第 1 关"));
}

TEST_F(HallTest, ShowsThePetOnlyBehindTheHall) {
    stage.ShowPet(true);
    ASSERT_TRUE(Wait([&] { return stage.pet_parent->ChildCount() == 1; }));
    const SceneObject& pet = stage.pet_parent->Child(0);
    hall.Open();
    EXPECT_TRUE(pet.Visible());
    hall.Close();
    EXPECT_FALSE(pet.Visible());
    stage.ResumeCamera();
    EXPECT_EQ(stage.GetCurrentCameraType(), PetCameraType::None);
}

TEST_F(HallTest, TellsWhatThePlayerHas) {
    hall.Open();
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION));
    EXPECT_EQ(hall.player_name->Value(), "晨星");
    EXPECT_EQ(hall.player_exp->Value(), "120/150");
    EXPECT_FLOAT_EQ(hall.player_exp_progress->Value(), 0.8f);
    EXPECT_EQ(hall.resourceTopUI->resource_items[0]->count_text->Value(), "128,450");

    Store<UserCurrentDBVO>().exp = 900;
    Store<UserCurrentDBVO>().resources[0] = 7;
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_EQ(hall.player_exp->Value(), "150/150");
    EXPECT_EQ(hall.resourceTopUI->resource_items[0]->count_text->Value(), "7");
}

TEST_F(HallTest, RoundsOnlyWhatHasNoRoom) {
    hall.Open();
    const struct {
        int64_t owned;
        std::string_view shown;
    } rows[] = {{1'234'567, "1,234,567"}, {9'876'543'210, "98亿"}, {20, "20"}};
    for (const auto& [owned, shown] : rows) {
        Store<UserCurrentDBVO>().resources = {owned, owned};
        EVENT_DEFINE::REFRESH_USER_INFO.Raise();
        for (const auto& item : hall.resourceTopUI->resource_items)
            EXPECT_EQ(item->count_text->Value(), shown);
    }
}

TEST_F(HallTest, ThePetAnswersToTouches) {
    hall.Open();
    stage.ShowPet(false);
    ASSERT_TRUE(Wait([&] { return stage.pet_parent->ChildCount() == 1; }));
    EXPECT_EQ(hall.pet_name->Value(), "团团");
    const auto& pet = *stage.pet_parent->Child(0).Get<engine::AnimationController>();
    Press(hall.pet_button);
    EXPECT_TRUE(pet.IsPlaying("happy"));
    EXPECT_TRUE(Wait([&] { return pet.IsPlaying("idle"); }));
}

TEST_F(HallTest, TellsOfNewsUntilThePlayerHasSeenThem) {
    int opened = 0;
    Hear(EVENT_DEFINE::JUMP_TO_VISITOR, Callback<void()>([&] { ++opened; }));
    const auto& messages = *hall.mainBattleUI->messageTipUI;
    const auto& visitors = *hall.mainBattleUI->visitorTipUI;
    hall.Open();
    Store<Friends>().message_leave_ids = {"a"};
    Store<Friends>().visitor_session_ids = {813, 814};
    runtime.Frame();
    EXPECT_THAT(visitors.tips->Value(), testing::HasSubstr("2"));
    Store<Friends>().visitor_session_ids.Add(815);
    runtime.Frame();
    EXPECT_THAT(visitors.tips->Value(), testing::HasSubstr("3"));
    EXPECT_TRUE(visitors.btn_open->Visible());
    EXPECT_TRUE(messages.btn_open->Visible());
    Press(visitors.btn_open);
    Press(messages.btn_close);
    runtime.Frame();
    EXPECT_EQ(opened, 1);
    EXPECT_FALSE(messages.Visible() || visitors.Visible());
    EXPECT_TRUE(Store<Friends>().message_leave_ids.Empty());
    EXPECT_EQ(Store<Friends>().visitor_session_ids.Count(), 3u) << "their page marks them";

    hall.Close();
    Store<Friends>().visitor_session_ids = {816, 817, 818};  // the player has seen the others
    hall.Open();
    runtime.Frame();
    EXPECT_TRUE(visitors.Visible()) << "as many as before";
}

TEST_F(HallTest, AFriendWhoHasComeCanBeTalkedToAtOnce) {
    hall.Open();
    game::Hear(S2C_MESSAGE_TYPE::PUSH_ONLINE_REMIND, {.session_id = 90001, .name = "霜语"});
    const OnlineRemindUI& card = *hall.mainBattleUI->online_remind_ui;
    ASSERT_TRUE(card.Visible());
    Press(card.chat_button);
    EXPECT_THAT(sent, testing::Contains(C2S_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL.id));
}

TEST_F(HallTest, OffersTheFirstPurchaseUntilThereWasOne) {
    Store<UserCurrentDBVO>().level = 1;
    hall.Open();
    const auto is_offered = [&] { return hall.ButtonNamed("first_charge_button").Active(); };
    Store<Offers>().UpdateFirstExchargeInfo({.has_bought = false});
    EVENT_DEFINE::REFRESH_FIRST_EXCHARGE.Raise();
    EXPECT_FALSE(is_offered()) << "he doesn't know the game yet";
    Store<UserCurrentDBVO>().level = 2;
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_TRUE(is_offered());
    Store<Offers>().UpdateFirstExchargeInfo({.has_bought = true});
    EVENT_DEFINE::REFRESH_FIRST_EXCHARGE.Raise();
    EXPECT_FALSE(is_offered());
    Store<Offers>().is_open_first_activity = false;
}

TEST_F(HallTest, AHiddenButtonLeavesNoHole) {
    Store<Offers>().UpdateFirstExchargeInfo({.has_bought = false});
    hall.Open();
    const auto place = [&](std::string_view button) {
        runtime.Frame();
        return engine::Area::Of(hall.ButtonNamed(button)->Object())->ScreenRect().x;
    };
    const float before = place("battle_pass_button");
    EXPECT_LT(place("first_charge_button"), before);
    hall.ButtonNamed("battle_pass_button").SetActive(false);
    EXPECT_FLOAT_EQ(place("first_charge_button"), before);
    Store<Offers>().is_open_first_activity = false;
}

TEST_F(HallTest, StandsUnderTheSkyThatThePlayerHasHungUp) {
    canvas.SetSkyBox();
    EXPECT_EQ(stage.current_sky_id, 401301);
    Store<Backpack>().use_ornament_dict[13] = {.id = 401302};
    canvas.InitUI();
    EXPECT_EQ(stage.current_sky_id, 401302);
    Store<Backpack>().use_ornament_dict[13] = {.id = 1};  // unknown
    canvas.SetSkyBox();
    EXPECT_EQ(stage.current_sky_id, 401301);
    Store<Backpack>().use_ornament_dict.Clear();
}

TEST_F(HallTest, LoadsAScreenOnceAndOpensItAgain) {
    hall.Open();
    runtime.Frame();
    Press(hall.ButtonNamed("level_reward_button"));
    ASSERT_TRUE(Wait([&] { return HallScreens::Held<LevelUpRewardUI>().Active(); }));
    const engine::Ref<LevelUpRewardUI> screen = HallScreens::Held<LevelUpRewardUI>();
    Press(screen->close_button);
    EXPECT_FALSE(screen->Visible());
    Press(hall.ButtonNamed("level_reward_button"));
    EXPECT_TRUE(screen->Visible()) << "at once";
    EXPECT_EQ(canvas.MainSceneFind("levelUpRewardUIRoot")->ChildCount(), 1);
    EXPECT_EQ(canvas.MainSceneFind("levelUpRewardUIRoot/jiang_li_yu_lan"), &screen->Object())
        << "as tutorials name it";
}

// Whoever looks for a way out doesn't fall over a card that is gone.
TEST_F(HallTest, CardsOfModesComeAgain) {
    hall.Open();
    const auto into_tower = [&] { return hall.ButtonTo("GAME_STATE_TOWER_MAIN"); };
    ASSERT_TRUE(into_tower() && into_tower()->Visible());
    for (SceneObject* card :
         std::vector(hall.modes_gob->Children().begin(), hall.modes_gob->Children().end())) {
        if (card->Active()) card->Destroy();
    }
    runtime.Frame();
    EXPECT_FALSE(into_tower());
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_TRUE(into_tower() && into_tower()->Visible());
}

TEST_F(HallTest, AModeIsNewUntilThePlayerHasBeenThere) {
    static int32_t players = 70'000;  // who has been there once has been there for good
    Store<UserCurrentDBVO>().session_id = ++players;
    hall.Open();
    const auto is_new = [&](int32_t level) {
        Store<UserCurrentDBVO>().level = level;
        EVENT_DEFINE::REFRESH_USER_INFO.Raise();
        return hall.ButtonTo("GAME_STATE_TOWER_MAIN")->Object().GetAbove<ModeCard>()->new_gob.Active();
    };
    EXPECT_TRUE(is_new(2));
    EXPECT_TRUE(is_new(3));
    EXPECT_FALSE(is_new(20)) << "on another device, maybe";
    Press(hall.ButtonTo("GAME_STATE_TOWER_MAIN"));
    EXPECT_FALSE(is_new(2));
}

TEST_F(HallTest, NobodyEntersWhatTheServerHasSwitchedOff) {
    Store<UserCurrentDBVO>().level = 5;
    hall.Open();
    std::vector<std::string> entered;
    Hear(EVENT_DEFINE::SET_GAME_STATE,
         Callback<void(std::string)>([&](const std::string& state) { entered.push_back(state); }));
    const std::vector<std::string> states = {"GAME_STATE_TOWER_MAIN", "GAME_STATE_STORY_PREPAER"};
    const auto press_all = [&](const std::string& switches) {
        Store<FunctionOpening>().UpdateFunctionOpenData({.client_param = switches});
        for (const std::string& state : states) Press(hall.ButtonTo(state));
    };
    press_all(R"({"FUNCTION_OFF":"[24]","STORY_OPEN":0})");
    EXPECT_THAT(entered, testing::IsEmpty());
    press_all(R"({"FUNCTION_OFF":"[]","STORY_OPEN":1})");
    EXPECT_EQ(entered, states);
}

TEST_F(HallTest, MarksAModeInWhichAnAwardWaits) {
    hall.Open();
    const auto is_marked = [&] {
        const SceneObject& card =
            hall.ButtonTo("GAME_STATE_TOWER_MAIN")->Object().GetAbove<ModeCard>()->Object();
        const SceneObject* dot = card.Find("_yvk_red_dot");
        return dot && dot->Active();
    };
    EXPECT_FALSE(is_marked());
    TowerDBManager& tower = TowerDBManager::Instance();
    tower.score = 1'000'000;
    tower.received_score_rewards_ids.clear();
    game::Hear(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, {.score = 1'000'000});
    EXPECT_TRUE(is_marked());
    for (const TowerScoreRewardVO& award : TowerConfigManager::Instance().GetScoreReward())
        tower.received_score_rewards_ids.push_back(award.id);
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_FALSE(is_marked());
    tower.score = 0;
    tower.received_score_rewards_ids.clear();
}

TEST_F(HallTest, SaysWhatTodayIsFor) {
    static int32_t players = 80'000;
    Store<UserCurrentDBVO>().session_id = ++players;
    Store<UserCurrentDBVO>().level = 10;  // six modes have just opened
    hall.Open();
    const auto leads_to = [&](std::string_view state) { return static_cast<bool>(hall.ButtonTo(state)); };
    EXPECT_TRUE(leads_to("GAME_STATE_WORLD_BOSS_PREPAER")) << "not fought yet today";
    EXPECT_TRUE(leads_to("GAME_STATE_TOWER_MAIN")) << "new ones don't fill the hall";
    const HallMode* story = HallMode::To("GAME_STATE_STORY_PREPAER");
    EXPECT_THAT(hall.start_note->Value(), testing::Not(testing::HasSubstr(story->Name())));
    story->Visit();
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_THAT(hall.start_note->Value(), testing::HasSubstr(story->Name())) << "where he was last";

    // What he has lately played doesn't push away what waits for him.
    Store<UserCurrentDBVO>().session_id = ++players;
    Store<UserCurrentDBVO>().level = 40;
    for (const HallMode* mode : HallMode::Open()) {
        if (mode != story && mode->state != "GAME_STATE_TOWER_MAIN") mode->Visit();
    }
    for (const bool is_due : {false, true}) {
        StoryDBManager::Instance().infos = {.unlocked_infos = {{.chapter = 1, .levels = {1}}},
                                            .used_stamina = is_due ? 100 : 0};
        TowerDBManager::Instance().has_single_progress = is_due;
        EVENT_DEFINE::REFRESH_USER_INFO.Raise();
        EXPECT_EQ(leads_to("GAME_STATE_STORY_PREPAER"), is_due);
        EXPECT_EQ(leads_to("GAME_STATE_TOWER_MAIN"), is_due);
    }
}

TEST_F(HallTest, LeadsMinorsToTheStartScreen) {
    hall.Open();
    // The game says so again and again.
    const auto told = [&] {
        UserLoginUI::LeadBackFromHall();
        return HallScreens::Held<UserLoginUI>()->antiIndulgeUI->tip1UI->Visible();
    };
    ASSERT_TRUE(Wait(told));
    const auto start = HallScreens::Held<UserLoginUI>();
    EXPECT_TRUE(start->start_game_button->Visible());
    EXPECT_EQ(canvas.MainSceneFind("userLoginUIRoot")->ChildCount(), 1);
    // Who has read it isn't told once more.
    start->antiIndulgeUI->tip1UI->OnClose();
    EXPECT_FALSE(told());
    // He has signed in there, and plays until his time is over again.
    start->logoStateUI.SetActive(true);
    start.SetActive(false);
    ASSERT_TRUE(Wait(told));
    EXPECT_FALSE(start->logoStateUI.Active()) << "nothing but the notice could be touched";
}

// Each comes when the one before is closed: first what the player got, then what has become of him.
TEST_F(HallTest, TellsOneThingAfterTheOther) {
    Store<UserCurrentDBVO>().prelevel = 1;
    Store<CampaignProgress>().endlessInfo.unlock_level = {0b1};
    TutorialDBManager::Instance().SetTutorialResetValue(TutorialType::ENDLESS, 1);
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::ENDLESS_OPEN, .pop_value = 1});
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::GVE_RANK_UP});  // the settlement tells of it
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::HALL_OPEN, .pop_value = 1});  // the lobby did
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = {.level = 2}});
    ResourcesTipUI::Open({ItemAnyInfo::OfResource(0, 500)});
    hall.Open();
    ASSERT_TRUE(Wait([] { return HallScreens::Held<ResourcesTipUI>().Active(); }));
    for (int frame = 0; frame < 90; ++frame) runtime.Frame();
    EXPECT_FALSE(HallScreens::Held<LevelUpTipUI>().Active());
    Press(HallScreens::Held<ResourcesTipUI>()->confirm_button);

    ASSERT_TRUE(Wait([] { return HallScreens::Held<LevelUpTipUI>().Active(); }));
    const Widget<LevelUpTipUI> growth = HallScreens::Held<LevelUpTipUI>();
    EXPECT_EQ(growth->oldlevelText->Value(), "1");
    EXPECT_EQ(growth->newlevelText->Value(), "2");
    EXPECT_THAT(growth->function_tip->Value(), testing::HasSubstr("试炼之塔"));
    EVENT_DEFINE::MGVE_RANK_REWARD.Raise();
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    EXPECT_FALSE(HallScreens::Held<EndlessOpenTipUI>().Active()) << "not over this one";
    Press(growth->close_button);
    EXPECT_EQ(Store<UserCurrentDBVO>().prelevel, 2);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<EndlessOpenTipUI>().Active(); }));
    Press(HallScreens::Held<EndlessOpenTipUI>()->close_button);
    for (int frame = 0; frame < 90; ++frame) runtime.Frame();
    EXPECT_TRUE(Store<PopUpQueue>().anyUp_PopList.empty());
    EXPECT_FALSE(HallScreens::Held<EndlessOpenTipUI>().Active());
}

// As when his mates have won what he has dropped out of.
TEST_F(HallTest, TellsAtOnceOfALevelThatIsReachedThere) {
    hall.Open();
    for (int frame = 0; frame < 90; ++frame) runtime.Frame();
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = {.level = 2}});
    EVENT_DEFINE::LEVELUP_REFRESH.Raise();
    EXPECT_TRUE(Wait([] { return HallScreens::Held<LevelUpTipUI>().Active(); }));
}

// It isn't put over what he looks at.
TEST_F(HallTest, ARankingsRewardWaitsUntilThePlayerIsFree) {
    hall.Open();
    Press(hall.ButtonNamed("level_reward_button"));
    ASSERT_TRUE(Wait([] { return HallScreens::Held<LevelUpRewardUI>().Active(); }));
    const S2C_MGVEAllServerRewards rewards{.rank = 3, .ornaments = {{{401302, now + 1000}}}};
    UserDBManager::Instance().SaveMGveRankReward(rewards);
    EVENT_DEFINE::MGVE_RANK_REWARD.Raise();
    EXPECT_FALSE(RewardTips::Instance().HasMore());
    Press(HallScreens::Held<LevelUpRewardUI>()->close_button);
    EXPECT_TRUE(RewardTips::Instance().HasMore());
    RewardTips::Instance().Clear();
}

TEST_F(HallTest, IsFreeAlsoWhenItWasLeftBeforeWhatLayOverIt) {
    hall.Open();
    EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN.Raise(false);
    hall.Close();
    EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN.Raise(true);
    hall.Open();
    EXPECT_FALSE(hall.IsHasPopupUI());
}

TEST_F(HallTest, TheStripOfLevelsTellsWhatEachBrings) {
    hall.Open();
    Press(hall.ButtonNamed("level_reward_button"));
    ASSERT_TRUE(Wait([] { return HallScreens::Held<LevelUpRewardUI>().Active(); }));
    const Widget<LevelUpRewardUI> levels = HallScreens::Held<LevelUpRewardUI>();
    ASSERT_TRUE(Wait([&] { return levels->levelGridAdapter->GetItemsCount() > 0; }));
    EXPECT_TRUE(levels->locktitle.Active());
    EXPECT_FALSE(levels->lockimg.Active());
    EXPECT_EQ(levels->itemIcons->Count, 2);
    EVENT_DEFINE::LEVELUP_SELECT.Raise(1000);  // the last one
    EXPECT_TRUE(Wait([&] { return !levels->levelGridAdapter->IsScrolling(); }));
    EXPECT_THAT(levels->title_text->Value(), testing::HasSubstr("60"));
    EVENT_DEFINE::LEVELUP_SELECT.Raise(1);
    EXPECT_FALSE(levels->locktitle.Active());
    EXPECT_TRUE(levels->nothing_text.Active());
    Store<UserCurrentDBVO>().level = 1000;  // by another table
    levels->Open();
    EXPECT_THAT(levels->title_text->Value(), testing::HasSubstr("60"));
    Press(levels->close_button);
    EXPECT_FALSE(levels->Visible());
    EXPECT_FALSE(hall.IsHasPopupUI());
}

TEST_F(HallTest, TheStripOfLevelsTellsWhichRunesGrow) {
    hall.Open();
    Press(hall.ButtonNamed("level_reward_button"));
    ASSERT_TRUE(Wait([] { return HallScreens::Held<LevelUpRewardUI>().Active(); }));
    const Widget<LevelUpRewardUI> levels = HallScreens::Held<LevelUpRewardUI>();
    const NewPlayer start(SampleContent().Resource("new_player.bytes"));
    S2C_RunePackage runes = start.Of(S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC);
    for (int32_t level = 2; level <= PlayerConfigManager::Instance().GetUserLevelNum(); ++level) {
        EVENT_DEFINE::LEVELUP_SELECT.Raise(level);
        const std::string told = levels->locktitle.Active() ? levels->lockText->Value() : "";
        const S2C_RunePackage before = std::exchange(runes, WornRunes::Grown(runes, level));
        for (const auto& [id, rune] : runes.rune_map) {
            const PetConfigManager& config = PetConfigManager::Instance();
            std::string name = TextOf(config.GetPetRuneGridVO(id)->name);
            if (const int32_t star = config.GetPetRuneVo(rune.level)->star)
                name += engine::Concat(" +", star);
            const S2C_RuneInfo* const old = before.rune_map.Find(id);
            EXPECT_EQ(told.find(name) != std::string::npos, !old || old->level < rune.level)
                << level << ": " << name;
        }
    }
}

TEST_F(HallTest, TheRowOfHeroesStaysWhereThePlayerHasTurnedIt) {
    hall.Open();
    const auto first = [&] {
        for (const SceneObject* face : hall.lineUpUI->face_template->Object().Parent()->Children()) {
            if (face->Active() && face->Get<LineUpFace>()) return face->Get<LineUpFace>()->Skin();
        }
        return 0;
    };
    const int32_t best = first();
    Press(hall.lineUpUI->more_button);
    const int32_t next = first();
    EXPECT_NE(next, best);
    EVENT_DEFINE::REFRESH_USER_INFO.Raise();
    EXPECT_EQ(first(), next);
    hall.Close();
    hall.Open();
    EXPECT_EQ(first(), best);
}

TEST_F(HallTest, TellsOnceThatARoomWasLeft) {
    Store<EnergyAndLimits>().isRoomOverTime_Quit = true;
    UserDBManager::Instance().is_init_main_ui_control = true;
    hall.Open();
    EXPECT_TRUE(canvas.error_ui->Visible());
    canvas.error_ui->Close();
    hall.Close();
    hall.Open();
    EXPECT_FALSE(canvas.error_ui->Visible());
    UserDBManager::Instance().is_init_main_ui_control = false;
}

}  // namespace

}  // namespace game
