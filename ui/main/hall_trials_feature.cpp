// For --screen: the hall, and what opens over it.
#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/main/activity_sync.h"
#include "ui/main/box_buttons.h"
#include "ui/main/friend_apply_tip_ui.h"
#include "ui/main/gacha_preview_manager.h"
#include "ui/main/hall_popups.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/level_up_reward_ui.h"
#include "ui/main/level_up_tips.h"
#include "ui/main/main_ui.h"
#include "ui/main/user_information_ui.h"

namespace game {

namespace {

// The hall with all its buttons, for somebody who has played for a while.
void ShowWholeHall(MainUI& hall) {
    UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    player.level = 27;
    player.exp = PlayerConfigManager::Instance().GetUserLevelUpNeedEXP(player.level - 1) * 3 / 5;
    player.resources[0] = 128450;
    player.resources[1] = 2310;
    Store<CampaignProgress>().SetGveLevelInfo({.guide_level_open = true, .energy = 86});
    StoryDBManager::Instance().infos.used_stamina = 86;
    // Makes the stage on a canvas behind the hall, as the game has it.
    if (SceneObject* sky = hall.Object().Root().Find("sky")) sky->SetActive(false);
    if (HeroPreviewManager* before = HeroPreviewManager::Instance()) before->Object().Destroy();
    SceneObject& stage = SceneObject::Make("stage");
    stage.Add<engine::Canvas>(-1);
    engine::MakeView<HeroPreviewManager>(stage).ShowPet(false);
    hall.Close();
    hall.Open();
    for (const char* button : {"gift_button", "season_button"}) hall.ButtonNamed(button).SetActive(true);
}
template <class Screen>
void OpenScreen(Screen& screen) {
    screen.Open();
}
void ShowLevelUp(LevelUpTipUI& tip) {
    tip.Open({.level = 2,
              .up_level_reward_resource = {{.type = 1, .count = 50}},
              .up_level_reward_items = {{.id = 100001, .count = 2}}});
}
void ShowWeeklyLimits(UserInformationUI& screen) {
    screen.Open();
    for (const auto& button : {screen.gold_limit, screen.exp_limit}) button.SetActive(true);
    screen.gold_limit->tips_gob->Open({.earned = 3200, .limit = 5000});
}
void ShowFunctions(LevelUpFuncOpenTipUI& tip) {
    Store<UserCurrentDBVO>().level = 6;
    tip.Open();
    for (const auto& function : tip.functions) function->jumpbutton.SetActive(true);
}
template <class Tip>
void ShowFirst(Tip& tip) {
    tip.Open(1);
}
void ShowApply(FriendApplyTipUI& tip) {
    tip.Open({.session_id = 90001, .name = "白露"});
}
void ShowAdvert(AdvertiseTipUI& tip) {
    tip.ShowTipUI({.type = 1, .count = 50}, {}, {});
}
void ShowRating(AppStoreCommentPopUI& screen) {
    screen.OpenTap(AppCommentType::GACHA_CARD10_2);
}
void ShowGift(LimitTimeGiftButton& button) {
    button.Open(1, Server::Now() + 3'600'000);
}
void ShowDraw(GachaPreviewManager& stage) {
    stage.ShowGachaEffect(false, GachaSceneType::Hero, false, 6, true);
}
void ShowTenPets(GachaPreviewManager& stage) {
    stage.ShowGachaEffect(true, GachaSceneType::Pet, true, 0, false);
}

// A page of an activity, with the names of pictures and the times that a server would send.
class ActivityPage final : public UIActivitySyncPannel {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        UIActivitySyncPannel::OnShow();
        atalas = {{.name = "trophy"}, {.name = "open-treasure-chest"}};
        prize->SetImageSprite("open-treasure-chest");
        prize->SetImageSprite("unknown");  // stays
        time_left->auto_reduction_time = true;
        time_left->TextString(std::to_string(GameUtils::GetCurrentMillSecond() + 93'784'000));
    }

  private:
    Widget<UIActivitySyncImage> prize;
    Widget<UIActivitySyncText> time_left;
};
FIELDS(ActivityPage, prize, time_left);

constexpr TrialRow trials[] = {
    Trial<GachaPreviewManager, ShowDraw>("test/draw"),
    Trial<GachaPreviewManager, ShowTenPets>("test/draw_ten"),
    Trial<ActivityPage>("test/activity"),
    Trial<MainUI, ShowWholeHall>("test/hall"),
    Trial<LevelUpRewardUI, OpenScreen<LevelUpRewardUI>>("test/level_rewards"),
    Trial<UserInformationUI, ShowWeeklyLimits>("test/weekly_limits"),
    Trial<LevelUpTipUI, ShowLevelUp>("test/level_up"),
    Trial<LevelUpFuncOpenTipUI, ShowFunctions>("test/functions_open"),
    Trial<PvpLevelUpTipUI, ShowFirst<PvpLevelUpTipUI>>("test/rank_level_up"),
    Trial<HallOpenTipUI, ShowFirst<HallOpenTipUI>>("test/hall_open"),
    Trial<EndlessOpenTipUI, ShowFirst<EndlessOpenTipUI>>("test/endless_open"),
    Trial<FriendApplyTipUI, ShowApply>("test/friend_apply"),
    Trial<AchievementTipUI, ShowFirst<AchievementTipUI>>("test/achievement"),
    Trial<AdvertiseTipUI, ShowAdvert>("test/advert"),
    Trial<AppStoreCommentPopUI, ShowRating>("test/rating"),
    Trial<LimitTimeGiftButton, ShowGift>("test/limited_gift"),
    Trial<FirstChargeUI, OpenScreen<FirstChargeUI>>("test/first_charge"),
};

}  // namespace

namespace features {
extern const Feature hall_trials{.trials = trials};
}

}  // namespace game
