#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/states/game_state_main.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_popups.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/level_up_reward_ui.h"
#include "ui/main/level_up_tips.h"
#include "ui/main/user_information_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<UserInformationUI>("mainui/user_information", "userInformationUIRoot"),
    HallScreen<LevelUpRewardUI>("mainui/jiang_li_yu_lan", "levelUpRewardUIRoot"),
    HallScreen<LevelUpTipUI>("mainui/lv_up", "levelUpTipUIRoot"),
    HallScreen<PvpLevelUpTipUI>("mainui/duan_wei_up", "pvpLevelUpTipUIRoot"),
    HallScreen<HallOpenTipUI>("mainui/di_yu_mo_shi_jie_suo", "hallOpenTipUIRoot"),
    HallScreen<EndlessOpenTipUI>("mainui/wu_ji_mo_shi_jie_suo", "endlessOpenTipUIRoot"),
    HallScreen<AppStoreCommentPopUI>("mainui/wu_xing_hao_ping", "appStoreCommentPopUIRoot"),
    HallScreen<FirstChargeUI>("mainui/first_charge", "firstChargeUIRoot"),
};
constexpr CanvasRow canvases[] = {
    SceneCanvas<HeroPreviewManager>("main", -1),
    SceneCanvas<MainSceneCanvasUI>("main"),
};
// From the second level on, when the player knows the game.
bool IsFirstPurchaseOffered() {
    const Offers& offers = Store<Offers>();
    return offers.is_open_first_activity && !offers.has_bought && Store<UserCurrentDBVO>().level > 1;
}
void OpenLevelRewards() {
    HallScreens::Open<LevelUpRewardUI>([](LevelUpRewardUI& screen) { screen.Open(); });
}
constexpr HallButtonRow hall_buttons[] = {
    {.name = "first_charge_button",
     .order = 3,
     .state = "GAME_STATE_FIRST_CHARGE",
     .icon = "cut-diamond",
     .text = "HALL_FIRST_CHARGE",
     .is_open = IsFirstPurchaseOffered},
    {.name = "level_reward_button",
     .order = 6,
     .press = OpenLevelRewards,
     .icon = "laurels",
     .text = "HALL_LEVELS"},
};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::REFRESH_FIRST_EXCHARGE, RedDotManager::LookAgain>(),
};
constexpr StateRow states[] = {
    GameState<GameStateMain>("GAME_STATE_MAIN"),
    GameState<GameStateFirstCharge>("GAME_STATE_FIRST_CHARGE"),
};

}  // namespace

namespace features {
extern const Feature hall{.screens = screens,
                          .hall_buttons = hall_buttons,
                          .canvases = canvases,
                          .states = states,
                          .events = events};
}

}  // namespace game
