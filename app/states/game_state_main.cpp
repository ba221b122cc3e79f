#include "app/states/game_state_main.h"

#include <cstdlib>
#include <utility>

#include "app/feature.h"
#include "app/game.h"
#include "app/scripts/script_call.h"
#include "app/scripts/script_events.h"
#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/question.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/chat_from_ui.h"
#include "config/constants/define.h"
#include "config/constants/sound_define.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/honours.h"
#include "net/messages/items.h"
#include "net/messages/line_ups.h"
#include "net/messages/recharge.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/main_ui.h"
#include "ui/pvp/pvp_number_of_people_choose_ui.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"

namespace game {

using engine::Bind;

namespace {

bool DoesSomething() {
    if (!engine::Display::Exists()) return false;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    return input.pressed || input.held || input.wheel != engine::Vec2() || !input.keys.empty();
}

}  // namespace

void GameStateMain::InitWith(const tolvi::StateData& data) {
    const auto kind = data.Get<int32_t>(0);
    is_frist_enter_state_ = kind == after_login;
    is_base_battle_due_ |= is_frist_enter_state_;
    if (kind == back_to_mode) mod_type_ = data.Get<EModType>(1);
}

void GameStateMain::OpenMode(EModType mode) {
    constexpr int32_t mode_screen = 4;
    const bool is_duel = mode == EModType::Arena || mode == EModType::PVP || mode == EModType::PVP2V2;
    if (is_duel && !Serves(engine::Concat(mode_screen)))
        return HallScreens::Open<PvpNumberOfPeopleChooseUI>(
            [](PvpNumberOfPeopleChooseUI& choice) { choice.Open(); });
    EVENT_DEFINE::YVK_OPEN_UI.Raise(mode_screen, static_cast<int32_t>(mode));
}

bool GameStateMain::LeadsBack() {
    constexpr std::string_view name = "GAME_STATE_MAIN";
    const Game& game = *Game::Instance();
    const auto* hall = game.GetState<GameStateMain>(name);
    return hall && game.IsState(name) && hall->is_need_get_battle_again_;
}

void GameStateMain::Enter() {
    BaseGameState::Enter();
    TakeTempChats(ChatFromUI::MAIN);
    LeadToPlayers();
    if (mod_type_ != EModType::None) OpenMode(std::exchange(mod_type_, EModType::None));
    OFFLINE_TIME_ = SettingOr(static_cast<SYSTEMCONFIG_ID>(10128), 300);
    offline_time_ = OFFLINE_TIME_;
    Listen(S2C_MESSAGE_TYPE::DO_NOT_NEED_RECONNCET_BATTLE,
           Bind<&GameStateMain::DontNeedReconnectBattle>(this));
    Listen(S2C_MESSAGE_TYPE::BATTLEPASS_INFO, Bind<&GameStateMain::GetBattlePassInfoFinish>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_PRELOAD_MAP, Bind<&GameStateMain::AskForTeams>(this));
    Listen(EVENT_DEFINE::SHOW_MAIN_UI, Bind<&GameStateMain::ShowMainUI>(this));
    Listen(EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN, Bind<&GameStateMain::ResetOfflineTime>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&GameStateMain::AskForBattleAgain>(this));
    road_.Open();

    is_need_get_battle_again_ = false;
    if (auto* hall = MainSceneCanvasUI::Instance()) {
        hall->mainUI->all_button_shield->Object().SetActive(is_frist_enter_state_);
        hall->SetSkyBox();
    }
    TutorialMainManager& lesson = TutorialMainManager::Instance();
    const bool is_taught = TutorialDBManager::Instance().GetIsOpenTutorial(TutorialType::MAIN, false);
    if (is_taught && !lesson.IsFinish()) lesson.MainInit();
    base_battle_timer_ = 0;
    if (!IntoBaseBattle()) IntoMain();
    if (Store<Accessories>().petRuneSuit.pet_suit_rune_map.Empty()) {
        Server::Send(C2S_MESSAGE_TYPE::SYNC_PET_RUNE_INFO);
    }
    if (std::exchange(game.battle_data_exception, false)) game.Restart();
}

void GameStateMain::Exit() {
    road_.Close();
    BaseGameState::Exit();
}

void GameStateMain::CloseUI() {
    if (auto* hall = MainSceneCanvasUI::Instance()) hall->mainUI->Close();
    offline_time_ = timer_off;
}

void GameStateMain::IntoMain() {
    if (auto* preview = HeroPreviewManager::Instance()) preview->ShowPet(is_frist_enter_state_);
    if (std::exchange(is_frist_enter_state_, false)) {
        // The hall opens when the pet has come in.
        is_need_get_battle_again_ = true;
        get_battle_timer_ = 2;
        AskForBattle();
        // Pages of other players ask for theirs.
        Question::AskOnce(*this, C2S_MESSAGE_TYPE::HISTORY_SEASON_INFOS,
                          {.session_id = Store<UserCurrentDBVO>().session_id},
                          S2C_MESSAGE_TYPE::HISTORY_SEASON_INFOS,
                          Bind<&GameStateMain::SetHistorySeasonData>(this));
    } else {
        ShowMainUI();
    }
    using namespace C2S_MESSAGE_TYPE;
    for (const Request<C2S_EmptyVO> request :
         {BATTLEPASS_INFO, GVE_INFO, GET_ALCHEMY_INFO, STORY_INFO, BATTLE_SKILL_ALL_MAP}) {
        Server::Send(request);
    }
    AskForTeams();
}

// A level of the prologue where the player's way leads through it, else a battle of its own.
bool GameStateMain::IntoBaseBattle() {
    constexpr double patience = 10;
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    if (!std::exchange(is_base_battle_due_, false) || tutorials.IsFinish(TutorialType::BASE)) return false;
    const bool is_prologue = Store<CampaignProgress>().IsOpenSpecialChannel;
    const bool is_open = is_prologue || tutorials.GetIsOpenTutorial(TutorialType::BASE, false);
    const int32_t level = is_prologue ? std::abs(tutorials.singleprologueBaseID)
                                      : TutorialBaseConfigManager::Instance().GetBaseLevelID();
    const BattleRow* battle = FindBattle(is_prologue ? "single_prologue" : "tutorial");
    if (!is_open || level <= 0 || !battle) return false;
    Server::Send(C2S_MESSAGE_TYPE::SELECT_TUTORIAL_TYPE,
                 {.int_value = static_cast<int32_t>(TutorialType::BASE)});
    if (!is_prologue) BattleUserDBManager::Instance().curTutorial_type = TutorialType::BASE;
    base_battle_timer_ = patience;
    battle->start(level);
    return true;
}

void GameStateMain::AskForTeams() {
    constexpr int32_t side_by_side = 1;  // a kind of teams
    Question::AskOnce(*this, C2S_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY, {.int_value = side_by_side},
                      S2C_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY, Bind<&GameStateMain::TakeTeams>(this));
}

// The hall shows those first with whom he goes into battle.
void GameStateMain::TakeTeams(const S2C_RecommondBattleArrays& teams) {
    if (std::exchange(Store<HeldRecords>().gve_recommond_battle_arrays, teams) != teams)
        EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK.Raise();
}

void GameStateMain::ShowMainUI() {
    if (auto* hall = MainSceneCanvasUI::Instance()) hall->mainUI->Open();
}

void GameStateMain::SetHistorySeasonData(const S2C_PVPSeasonInfos& data) {
    Store<PvpRanks>().history_pvpSeasonInfo.SetData(data);
}

// The store has taken the rest by then.
void GameStateMain::GetBattlePassInfoFinish(const S2C_BattlePassInfo& data) {
    Store<UserCurrentDBVO>().openNewYearActivity = data.is_festival_activity;
    EVENT_DEFINE::REFRESH_NEW_YEAR_OPEN.Raise();
}

// ---- a battle that the player has left behind

void GameStateMain::AskForBattle() {
    Server::Send(C2S_MESSAGE_TYPE::IS_NEED_RECONNECT_BATTLE);
}

// The question, or its answer, was lost with the connection. Until then no button of the hall can be touched.
void GameStateMain::AskForBattleAgain() {
    if (is_need_get_battle_again_) AskForBattle();
}

void GameStateMain::DontNeedReconnectBattle() {
    if (!std::exchange(is_need_get_battle_again_, false)) return;  // asked after a lost connection
    SoundPlayManager& sounds = SoundPlayManager::Instance();
    sounds.PlayBgMusics(SoundPlayManager::main_music_id);
    sounds.PlaySound(279, 2);
    if (auto* hall = MainSceneCanvasUI::Instance())
        hall->mainUI->all_button_shield->Object().SetActive(false);
}

void GameStateMain::Update() {
    const double seconds = engine::Runtime::Current().Clock().delta;
    CheckIdle(seconds);
    if (base_battle_timer_ > 0 && !game.scenes.IsEnteringBattle()) {
        base_battle_timer_ -= seconds;
        if (base_battle_timer_ <= 0) IntoMain();
    }
    if (!is_need_get_battle_again_ || get_battle_timer_ <= 0) return;
    get_battle_timer_ -= seconds;
    if (get_battle_timer_ <= 0) AskForBattle();
}

// ---- players who do nothing

void GameStateMain::ResetOfflineTime(bool runs) {
    offline_time_ = runs ? OFFLINE_TIME_ : timer_off;
}

void GameStateMain::CheckIdle(double seconds) {
    if (offline_time_ == timer_off) return;
    if (DoesSomething()) offline_time_ = OFFLINE_TIME_;
    offline_time_ -= seconds;
    if (offline_time_ > 0) return;
    offline_time_ = OFFLINE_TIME_;
    UDPNetManager& connection = UDPNetManager::Instance();
    if (!connection.IsConnected()) return;
    offline_time_ = timer_off;
    connection.CloseConnect();
    if (auto* hall = MainSceneCanvasUI::Instance()) {
        hall->error_ui->OpenError(TextOf("SYSTEM_TIPS_619"), TextOf("SYSTEM_TIPS_1"),
                                  Bind<&GameStateMain::ReConnect>(this));
    }
}

void GameStateMain::ReConnect() {
    offline_time_ = OFFLINE_TIME_;
    UDPNetManager& connection = UDPNetManager::Instance();
    if (connection.IsConnected()) return;
    // Meanwhile the chat may have told of things that nobody could ask for.
    connection.DoConnect(DEFINE::CURRENT_SERVER, DEFINE::Port, [](bool connected) {
        if (connected) EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    });
}

}  // namespace game
