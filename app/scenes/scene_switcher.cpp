#include "app/scenes/scene_switcher.h"

#include "app/assets/addressables_asset_utils.h"
#include "app/assets/download_sync_keeper.h"
#include "app/battles/battle_end.h"
#include "app/battles/clear_battle.h"
#include "app/game.h"
#include "app/scenes/scene_dialogs.h"
#include "app/scenes/sub_scenes.h"
#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "base/invoke_delegate_manager.h"
#include "base/storage/mem_cache_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "engine/core/memory.h"
#include "engine/core/worker_pool.h"
#include "net/messages/account.h"
#include "net/messages/heroes.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/pvp/pvp_random_event_ui.h"
#include "ui/settlement/battle_clean_ui.h"
#include "ui/start/battle_place.h"

namespace game {

using Assets = AddressablesAssetUtils;
using engine::Bind;
using engine::Runtime;

namespace {

constexpr const char* scene_missing = "场景加载失败，请重试";

}  // namespace

bool SceneSwitcher::StartSwitchMainScene() {
    if (pending_) return false;
    pending_ = {.frames = 1};
    return true;
}

bool SceneSwitcher::StartSwitchBattleScene(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    if (!row || !StartSwitchScene(row->scene)) return false;
    if (auto* canvas = MainSceneCanvasUI::Instance()) {
        canvas->logoStateUI->SetPlace(BattlePlace::Next());
        canvas->logoStateUI.SetActive(!PvpRandomEventUI::IsFor(mode));
    }
    return true;
}

bool SceneSwitcher::StartSwitchScene(GameScene scene) {
    // Also until the loading screen of the last way has gone: a second one would stay.
    if (pending_ || is_switch_scene_ || BattleCleanSceneCanvasUI::Instance()) return false;
    pending_ = {.to_battle = true, .scene = scene, .frames = 2};
    if (auto* canvas = MainSceneCanvasUI::Instance()) canvas->logoStateUI.SetActive(true);
    EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::None);
    return true;
}

void SceneSwitcher::CheckSwitchScene() {
    if (pending_ && !pending_->started && --pending_->frames < 1) {
        pending_->started = true;
        if (pending_->to_battle) {
            SwitchSceneToBattle();
        } else {
            pending_.reset();
            SwitchSceneToMain();
        }
    }
    ShowProgress();
}

// What loads a scene may keep the loop busy, so the bar stands where it begins.
void SceneSwitcher::Follow(std::shared_ptr<engine::Operation> task, float from, float to) {
    task_ = std::move(task);
    task_from_ = told_progress_ = from;
    task_to_ = to;
    EVENT_DEFINE::UPDATE_LOADING_PROGRESS.Raise(from, 0.0f);
}

// Only what is new: the bar would never arrive if it set out again in each frame.
void SceneSwitcher::ShowProgress() {
    constexpr float glide = 0.2f;  // seconds
    if (!task_) return;
    const float progress = task_from_ + (task_to_ - task_from_) * task_->Progress();
    if (std::exchange(told_progress_, progress) != progress)
        EVENT_DEFINE::UPDATE_LOADING_PROGRESS.Raise(progress, glide);
    if (task_->Done()) task_.reset();
}

// ---- the hall

void SceneSwitcher::SwitchSceneToMain() {
    game_.SetState("GAME_STATE_TRANSITION");
    is_switch_scene_ = true;
    is_preset_main_scene_ = false;
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::no_in_game;
    UserDBManager::Instance().is_init_main_ui_control = false;
    if (MainSceneCanvasUI::Instance()) {
        UserDBManager::Instance().is_init_main_ui_control = true;
        return SetMainUIData();
    }
    SoundPlayManager::Instance().StopBgMusic();
    Follow(Assets::SceneManagerLoadScene("main", Assets::Scene::Important, Runtime::Load::Add,
                                         {.before_done = Bind<&SceneSwitcher::PresetHall>(this),
                                          .done = Bind<&SceneSwitcher::HallCompleted>(this),
                                          .failed = Bind<&SceneSwitcher::HallMissing>(this)}),
           0, 1);
}

void SceneSwitcher::PresetHall() {
    EnterHall();
    if (!Store<UserCurrentDBVO>().is_init_finish) {
        game_.battle_data_exception = false;
        game_.SetState("GAME_STATE_LOGIN");
    }
    is_preset_main_scene_ = true;
}

void SceneSwitcher::HallCompleted() {
    SetMainUIData();
    // The first scene was there before anything was loaded.
    Runtime::Current().UnloadScene("logo")->WhenDone([] { Assets::CleanSceneAsset("logo"); });
}

// There is nowhere else to go.
void SceneSwitcher::HallMissing() {
    is_switch_scene_ = false;
    SceneDialogs::ShowError(scene_missing, Bind<&SceneSwitcher::SwitchSceneToMain>(this));
}

void SceneSwitcher::EnterHall() {
    is_switch_scene_ = false;
    current_scene_ = GameScene::main_scene;
    if (auto* canvas = MainSceneCanvasUI::Instance()) {
        canvas->logoStateUI->SetData();
        canvas->InitUI();
    }
}

void SceneSwitcher::SetMainUIData() {
    if (!is_preset_main_scene_) EnterHall();
    if (Store<UserCurrentDBVO>().is_init_finish) {
        game_.SetState("GAME_STATE_MAIN", {1});
    } else if (!is_preset_main_scene_) {
        game_.battle_data_exception = false;
        game_.SetState("GAME_STATE_LOGIN");
    }
    Server::Send(C2S_MESSAGE_TYPE::LOGIN_PROGRESS_BAR, C2S_LoadingBarVO{.progress = 100});
    Server::Send(C2S_MESSAGE_TYPE::NEW_HERO_STATE);
    game_.ShowWhatWaited();
    if (std::exchange(is_battle_missing_, false)) {
        Assets::SceneManagerUnLoadScene("battle_clean");
        SceneDialogs::ShowError("战斗场景加载失败，请重试");
    }
}

// ---- battles

void SceneSwitcher::SwitchSceneToBattle() {
    SoundPlayManager::Instance().StopBgMusic();
    game_.SetState("GAME_STATE_TRANSITION");
    next_battle_scene_ = pending_->scene;
    Assets::SceneManagerLoadScene("battle_clean", Assets::Scene::Important, Runtime::Load::Add,
                                  {.done = Bind<&SceneSwitcher::PrepareCleanScene>(this),
                                   .failed = Bind<&SceneSwitcher::BattleMissing>(this)});
}

void SceneSwitcher::PrepareCleanScene() {
    auto* canvas = BattleCleanSceneCanvasUI::Instance();
    auto* hall = MainSceneCanvasUI::Instance();
    if (!canvas || !hall) return SwitchCleanSceneCompleted();
    // The same as before, so that nobody sees the change.
    canvas->logoStateUI->SetPlace(BattlePlace::Next());
    canvas->logoStateUI->SetLoadData(hall->logoStateUI->load_hero_index,
                                     Bind<&SceneSwitcher::SwitchCleanSceneCompleted>(this));
}

void SceneSwitcher::SwitchCleanSceneCompleted() {
    is_switch_scene_ = false;
    // A duel's event has a screen of its own there.
    if (auto* canvas = BattleCleanSceneCanvasUI::Instance())
        canvas->logoStateUI.SetActive(
            !PvpRandomEventUI::IsFor(BattleUserDBManager::Instance().userDB.current_game_mode));
    tolvi::InvokeDelegateManager::Instance().Clear();
    const auto go_on = Bind<&SceneSwitcher::LoadBattleScene>(this);
    if (!Assets::SceneManagerUnLoadScene("main", go_on)) go_on();
}

void SceneSwitcher::LoadBattleScene() {
    DownloadSyncKeeper::Clear();
    tolvi::MemCacheManager::Instance().ClearCache();
    is_switch_scene_ = true;
    Follow(Assets::SceneManagerLoadScene(battle_scene_name, Assets::Scene::Important, Runtime::Load::Add,
                                         {.done = Bind<&SceneSwitcher::EnterBattle>(this),
                                          .failed = Bind<&SceneSwitcher::BattleMissing>(this)}),
           0, 0.5f);
}

void SceneSwitcher::EnterBattle() {
    is_switch_scene_ = false;
    current_scene_ = next_battle_scene_;
    if (auto* canvas = BattleCanvasUI::Instance()) canvas->StartSwtichScene();
    pending_->loaded = true;
}

// Back to the hall, where the player reads why.
void SceneSwitcher::BattleMissing() {
    is_battle_missing_ = true;
    pending_.reset();
    StartSwitchMainScene();
}

void SceneSwitcher::FollowUnits(std::shared_ptr<engine::Operation> units) {
    Follow(std::move(units), 0.5f, 1);
}

void SceneSwitcher::SwitchBattleCompleted() {
    pending_.reset();
    if (auto* canvas = BattleCanvasUI::Instance()) canvas->SuccessSwtichScene();
}

void SceneSwitcher::UncoverBattle() {
    Assets::SceneManagerUnLoadScene("battle_clean");
}

namespace {

// Until its pictures are there.
void OpenUnseen(BattleCleanUI& panel, const BattleEnd& end) {
    panel.Open(end, false);
    engine::Area::Of(panel.Object())->SetOpacity(0);
}

}  // namespace

std::shared_ptr<engine::Operation> SceneSwitcher::LeaveBattle(std::shared_ptr<const BattleEnd> shown) {
    auto left = std::make_shared<engine::Operation>();
    keeps_result_ = shown != nullptr;
    game_.StartRoutine(Leave(std::move(shown), left));
    return left;
}

void SceneSwitcher::CloseResult() {
    keeps_result_ = false;
    if (std::exchange(is_result_left_, false)) Assets::SceneManagerUnLoadScene("battle_clean");
}

// The way out of a battle goes on whatever state the game is in.
engine::Routine SceneSwitcher::Leave(std::shared_ptr<const BattleEnd> shown,
                                     std::shared_ptr<engine::Operation> left) {
    DownloadSyncKeeper::Clear();  // what comes from now on belongs to the result
    if (auto* battle = BattleCanvasUI::Instance(); battle && shown) {
        OpenUnseen(*battle->battleCleanUI, *shown);
        for (int frame = 0; frame < BattleCleanUI::frames_to_fill; ++frame) co_await engine::NextFrame();
        if (battle = BattleCanvasUI::Instance(); battle) {
            engine::Area::Of(battle->battleCleanUI->Object())->SetOpacity(1);
            battle->battleResultUI.SetActive(false);
        }
        co_await engine::NextFrame();  // it's seen before scenes keep the loop busy
    }
    ClearBattle();
    SoundPlayManager::Instance().StopBgMusic();
    is_switch_scene_ = true;
    const auto between =
        Assets::SceneManagerLoadScene("battle_clean", Assets::Scene::Important, Runtime::Load::Add, {});
    co_await Finished(between);
    if (auto* canvas = BattleCleanSceneCanvasUI::Instance()) {
        if (shown) {
            OpenUnseen(*canvas->battleCleanUI, *shown);
            for (int frame = 0; frame < BattleCleanUI::frames_to_fill; ++frame) co_await engine::NextFrame();
            if (canvas = BattleCleanSceneCanvasUI::Instance(); canvas)
                engine::Area::Of(canvas->battleCleanUI->Object())->SetOpacity(1);
        } else {
            canvas->logoStateUI->Object().SetActive(true);
            canvas->logoStateUI->SetData();
        }
    }
    Assets::SceneManagerUnLoadScene(battle_scene_name);
    SubScenes::Instance().Unload();
    for (;;) {
        const auto hall =
            Assets::SceneManagerLoadScene("main", Assets::Scene::Important, Runtime::Load::Add, {});
        Follow(hall, 0.5f, 1);
        co_await Finished(hall);
        if (hall->Succeeded()) break;
        const auto again = std::make_shared<bool>(false);
        SceneDialogs::ShowError(scene_missing, [again] { *again = true; });
        co_await engine::Until([&is_asked = *again] { return is_asked; });
    }
    EnterHall();
    SoundPlayManager::Instance().PlayBgMusics(SoundPlayManager::main_music_id);
    if (!keeps_result_) Assets::SceneManagerUnLoadScene("battle_clean");
    is_result_left_ = keeps_result_;
    engine::WorkerPool::Shared().Post(&engine::GiveBackMemory);
    left->Succeed();
}

}  // namespace game
