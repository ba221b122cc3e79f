#include "ui/main/main_ui.h"

#include <algorithm>

#include "app/feature.h"
#include "app/later/tutorials.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/tutorials/tutorial_events.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/gve.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/user_information_ui.h"
#include "ui/rewards/reward_tips.h"

namespace game {

FIELDS(MainUI, pet_button, pet_name, pet_desc,
       In(player_gob, player_button, player_icon, player_name, player_level, player_exp, player_exp_progress),
       resourceTopUI, energy_text, pingUI, quit_button, pvp_button, gve_button, endless_button, tower_button,
       start_button, gift_button, season_button, chat_button,
       In(menu_gob, hero_button, backpack_button, shop_button, guild_button, friend_button, mail_button,
          rank_button),
       mainBattleUI, all_button_shield);

using tolvi::StringData;

// A way out of the hall. One whose state no family has yet isn't shown.
struct MainUI::Entry {
    Widget<Button> MainUI::*button;
    std::string_view state;
    // Of the gold button, which leads to the first entry that has these.
    std::string_view gold_text = {};  // its key
    std::string_view gold_icon = {};
};
const MainUI::Entry MainUI::entries[] = {
    {&MainUI::tower_button, "GAME_STATE_TOWER_MAIN", "HALL_START", "crossed-swords"},
    {&MainUI::gve_button, "GAME_STATE_GVE_CREATROOM", "HALL_START", "crossed-swords"},
    {&MainUI::endless_button, "GAME_STATE_ENDLESS_MAIN", "HALL_START", "crossed-swords"},
    {&MainUI::pvp_button, "GAME_STATE_RANK_PVP_PREPAER", "HALL_START", "crossed-swords"},
    {&MainUI::mail_button, "GAME_STATE_MAIL", "HALL_READ_MAIL", "envelope"},
    {&MainUI::hero_button, "GAME_STATE_HAND_BOOK"},
    {&MainUI::backpack_button, "GAME_STATE_GVE_BACK_PACK"},
    {&MainUI::shop_button, "GAME_STATE_MAIN_SHOP"},
    {&MainUI::guild_button, "GAME_STATE_GUILD"},
    {&MainUI::friend_button, "GAME_STATE_FRIEND"},
    {&MainUI::rank_button, "GAME_STATE_RANK"},
    {&MainUI::gift_button, "GAME_STATE_ACTIVITY"},
    {&MainUI::season_button, "GAME_STATE_SEASON"},
    {&MainUI::chat_button, "GAME_STATE_GVE_CHAT"},
};

Widget<Button> MainUI::ButtonTo(std::string_view state) const {
    for (const Entry& entry : entries) {
        if (entry.state == state) return this->*entry.button;
    }
    return {};
}

void MainUI::ShowEntries() {
    bool has_menu = false;
    start_button.SetActive(false);
    const auto offer = [this](std::string_view text, std::string_view icon, const Click& then) {
        if (!start_button || start_button->Object().Active()) return;
        start_button->SetLabel(StringData::Instance().GetString(text));
        start_button->SetIcon(std::string(icon));
        start_button.SetActive(true);
        Listen(start_button, then);
    };
    if (const BattleRow* prologue = FindBattle("single_prologue")) {
        offer("HALL_PROLOGUE", "crossed-swords", [this, start = prologue->start] {
            LockUntilAnswer(start_button, {S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK});
            start(0);
        });
    }
    for (const Entry& entry : entries) {
        const Widget<Button>& button = this->*entry.button;
        const bool is_open = HasState(entry.state);
        button.SetActive(is_open);
        if (!button || !is_open) continue;
        has_menu |= menu_gob && button->Object().IsBelow(*menu_gob);
        const auto enter = [state = std::string(entry.state)] { EVENT_DEFINE::SET_GAME_STATE.Raise(state); };
        Listen(button, enter);
        if (!entry.gold_text.empty()) offer(entry.gold_text, entry.gold_icon, enter);
    }
    menu_gob.SetActive(has_menu);
}

void MainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&MainUI::RefreshUserInfo>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&MainUI::RefreshUserInfo>(this));
    Listen(EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN, Bind<&MainUI::OnResetOfflineTime>(this));
    Listen(EVENT_DEFINE::ON_INIT_MAIN_UI_CONTROL, Bind<&MainUI::OnLoadHotFinish>(this));
    Listen(player_button, Bind<&MainUI::ShowPlayer>(this));
    Listen(quit_button, Bind<&MainUI::ShowQuitDialog>(this));
    // The store has taken it by then.
    Listen(S2C_MESSAGE_TYPE::GVE_INFO, Bind<&MainUI::RefreshEnergy>(this));
    Listen(pet_button, [] {
        if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->GreetPet();
    });
    ShowEntries();
    if (mail_button) RedDotManager::Instance().Register(RedDotType::MAIL, mail_button->Object(), {-16, -12});
    RefreshUserInfo();
    RefreshEnergy();
    RefreshPet();
    PlayAnimation();
    EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::MainScene);
    Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION);
    if (UserDBManager::Instance().is_init_main_ui_control) OnLoadHotFinish();
    EVENT_DEFINE::ON_MAIN_UI_ENABLE.Raise();
    RewardTips::Instance().CheckRewardTips();
}

void MainUI::OnStart() {
    Server::Send(C2S_MESSAGE_TYPE::BATTLE_SKILL_ALL_MAP);
}

void MainUI::OnStep() {
    if (!RunTutorial()) return;
    // The connection is back.
    if (const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance())
        canvas->error_ui->Withdraw(Bind<&MainUI::ReconnectAfterTimeout>(this));
}

void MainUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::None);
    EVENT_DEFINE::ON_MAIN_UI_DISENABLE.Raise();
}

void MainUI::Open() {
    Object().SetActive(true);
}

void MainUI::Close() {
    Object().SetActive(false);
}

void MainUI::RefreshUserInfo() {
    const UserCurrentDBVO& store = Store<UserCurrentDBVO>();
    const UserCurrentDBVO& player = store;
    player_icon->SetUserInfo(player.peerage_hide);
    player_name->SetValue(player.name);
    player_level->SetValue(engine::Concat("Lv. ", player.level));
    const int64_t needed = PlayerConfigManager::Instance().GetUserLevelUpNeedEXP(player.level);
    const int64_t shown = std::min(player.exp, needed);
    player_exp->SetValue(engine::Concat(shown, '/', needed));
    player_exp_progress->SetValue(needed > 0 ? static_cast<float>(shown) / static_cast<float>(needed) : 1);
}

void MainUI::RefreshEnergy() {
    const UserDBManager& store = UserDBManager::Instance();
    energy_text->SetValue(engine::Concat(store.gveLevelInfo.energy, '/', store.GetMaxEnergy()));
}

void MainUI::RefreshPet() {
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(Store<PetCollection>().current_pet_id);
    if (!pet) return;
    pet_name->SetValue(StringData::Instance().GetString(pet->name));
    pet_desc->SetValue(StringData::Instance().GetString(pet->pet_buff_desc));
}

void MainUI::OnLoadHotFinish() {
    engine::LogInfo("OnLoadHotFinish");
    is_connected_finish_ = false;
    RunTutorial();
    const UserDBManager& store = UserDBManager::Instance();
    if (store.IsSendMainGuideEvent() && !store.IsRunMainTutorial()) {
        EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise(std::string("GAME_STATE_MAIN"));
    }
    TellOfRoomTimeout();
}

// All tutorials are over: see app/later/tutorials.h.
bool MainUI::RunTutorial() {
    if (is_connected_finish_ || !UserDBManager::Instance().is_init_main_ui_control) return false;
    if (!UDPNetManager::Instance().IsConnected()) return false;
    is_connected_finish_ = true;
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    if (tutorials.IsFinish(TutorialType::MAIN) && tutorials.IsFinish(TutorialType::RAID)) {
        EVENT_DEFINE::MAINTUTORIAL_FINISH.Raise();
    }
    return true;
}

void MainUI::TellOfRoomTimeout() {
    bool& was_put_out = Store<EnergyAndLimits>().isRoomOverTime_Quit;
    const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    if (!was_put_out || !canvas) return;
    was_put_out = false;
    canvas->error_ui->OpenError(StringData::Instance().GetString("SYSTEM_TIPS_619"),
                                StringData::Instance().GetString("SYSTEM_TIPS_1"),
                                Bind<&MainUI::ReconnectAfterTimeout>(this));
}

void MainUI::ReconnectAfterTimeout() {
    if (UDPNetManager::Instance().IsConnected()) return;
    UDPNetManager::Instance().DoConnect(DEFINE::CURRENT_SERVER, DEFINE::Port,
                                        [self = engine::Ref<MainUI>(this)](bool connected) {
                                            if (!connected || !self) return;
                                            engine::LogInfo("房间退出断网后大厅服务器连接成功");
                                            self->is_connected_finish_ = false;
                                        });
}

void MainUI::ShowPlayer() {
    HallScreens::Open<UserInformationUI>([](UserInformationUI& screen) { screen.Open(); });
}

void MainUI::ShowQuitDialog() {
    if (const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->quitPopUI->Open();
}

}  // namespace game
