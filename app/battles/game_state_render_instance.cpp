#include "app/battles/game_state_render_instance.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include "app/battles/kept_line_ups.h"
#include "app/battles/lessons.h"
#include "app/battles/lobby_start.h"
#include "app/battles/story_scenes.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "base/async_action_manager.h"
#include "base/utils.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/quitting_commands.h"
#include "battle/commands/waves_commands.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/math/random.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "net/messages/battle.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/shared_records.h"
#include "net/messages/tower_records.h"
#include "net/udp_net_manager.h"
#include "ui/base/reconnect_ui.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/canvases/battle_canvas_ui.h"

namespace game {

using engine::Bind;
using engine::Until;

namespace {

const BattleMode& ModeOf(GameMode mode) {
    const BattleMode* row = FindBattleMode(mode);
    if (!row) {
        engine::Throw(engine::ErrorKind::Argument, engine::Concat("no feature has a BattleMode for the mode ",
                                                                  static_cast<int32_t>(mode)));
    }
    return *row;
}

}  // namespace

// Takes the first end that the battle is told to have. Whoever listens for it shares this, since a battle may
// outlive its view.
class BattleFate {
  public:
    BattleFate(const BattleMode& mode, int32_t level) : mode_(mode), level_(level) {}

    std::atomic<bool> is_decided{false};
    std::atomic<bool> is_skipped{false};
    std::atomic<int32_t> begun_at{0};  // frame: before it, the player has prepared himself
    // While the story tells of it. Main thread only.
    std::optional<BattleEnd> told_end;

    void Settle(BattleEnd end) const {
        const std::string_view other = mode_.finish ? mode_.finish(level_) : "";
        LeadTo(other.empty() ? FindModeRow(mode_.mode)->settlement.state : other, std::move(end));
    }
    void LeadTo(std::string_view state, BattleEnd end) const {
        end.mode = mode_.mode;
        end.level = level_;
        end.is_skipped = is_skipped;
        engine::LogInfo("battle ", static_cast<int32_t>(end.mode), " level ", level_, " is over in frame ",
                        end.frames, ", digest ", end.digest);
        end.frames -= begun_at;
        engine::MainThread::Post([end = std::move(end), state] {
            Game* game = Game::Instance();
            if (game && game->IsState("GAME_STATE_PLAYING")) game->SetState(state, {end});
        });
    }
    const BattleMode& Mode() const { return mode_; }

  private:
    const BattleMode& mode_;
    const int32_t level_;
};

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr double answer_patience = 15;  // seconds without an answer, until the player may leave
// With which servers say that the battle here went another way than for the others.
constexpr int32_t went_wrong[] = {answer::RELOAD_GVE_ROOM_DATA, answer::RELOAD_MGVE_ROOM_DATA,
                                  answer::RELOAD_PVP_ROOM_DATA, answer::RELOAD_WPVP_ROOM_DATA};

// The clouds part in one of two ways.
void PlayOpening() {
    constexpr int32_t first = 291;
    static engine::SeededRandom random(static_cast<uint32_t>(tolvi::Utils::GetCurrentMillisecond()));
    SoundPlayManager::Instance().PlayFunctionSound(random.Range(first, first + 2));
}

void RunAt(engine::Fixed speed) {
    BattleUserDBManager::Instance().game_speed = speed;
    LocalServerManager::Instance().SetFrameDelay(speed.ToInt());
}

BattleControlsUI& Controls() {
    const BattleCanvasUI* canvas = BattleCanvasUI::Instance();
    return *(canvas ? canvas->battleUI : Widget<BattleControlsUI>()).operator->();
}

void ShowScreens(bool are_seen) {
    const float opacity = are_seen ? 1 : 0;
    engine::Area::Of(Controls().Object())->SetOpacity(opacity);
    if (const BattleHud* hud = BattleHud::Current()) engine::Area::Of(hud->Object())->SetOpacity(opacity);
}

}  // namespace

GameStateRenderInstance::GameStateRenderInstance(const BattleStart& start,
                                                 std::shared_ptr<const MapCameraConfigVO> cameras)
    : mode_(ModeOf(start.game_mode)),
      battle_level_(start.battle_level),
      fate_(std::make_shared<BattleFate>(mode_, start.battle_level)),
      lobby_(mode_.lobby ? &mode_.lobby() : nullptr),
      story_(mode_.tells_story ? std::make_unique<StoryScenes>(start.battle_level) : nullptr) {
    const bool goes_on = std::exchange(BattleReadyManager::Instance().story_battle_is_continue, false);
    BattleStage::Instance().Enter({.battle = start, .cameras = std::move(cameras), .goes_on = goes_on});
    if (mode_.has_opening) PlayOpening();
    if (mode_.teaches) {
        lessons_ = std::make_unique<Lessons>();
        lessons_->Prepare(start);
    }
    BattleHud::Enter(start.game_mode);
    mode_.hear(*this);
    Listen(EVENT_DEFINE::FORCE_BATTLE_RESULT, engine::Callback<void()>([fate = fate_] {
               if (!fate->is_decided.exchange(true)) fate->LeadTo("GAME_STATE_BATTLE_FORCE_OVER", {});
           }));

    Listen(EVENT_DEFINE::SYNC_CHASE_FRAME, engine::Callback<void(float)>([](float caught_up) {
               if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance())
                   canvas->logoChaseFrameUI->SetProgress(std::clamp(caught_up, 0.0f, 1.0f));
           }));
    Listen(EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH, engine::Callback<void()>([] {
               BattleSyncFrameManager::Instance().MainThreadSync();
               if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance())
                   canvas->logoChaseFrameUI.SetActive(false);
               EVENT_DEFINE::INSTANCE_ALL_WAIT_ECS_PREFAB.Raise();
           }));

    ShowScreens(false);

    // Whoever watches a battle again knows how it began.
    if (mode_.is_replay) RunAt(2);

    Listen(answer::BATTLE_FINISH_REPLY, [this] { BattleError(); });
    for (const int32_t reply : went_wrong)
        Listen(reply, Bind<&GameStateRenderInstance::BattleVerifyError>(this));

    if (!Game::Instance()->battle_server_ip_address.empty()) {
        Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
               engine::Callback<void()>([] { BattleSyncFrameManager::Instance().Reconnected(); }));
    }

    BattleControlsUI& controls = Controls();
    controls.InitData();
    Listen(controls.btn_exit_battle, Bind<&GameStateRenderInstance::LeaveIfSure>(this));
    controls.WithdrawStart();
    controls.btn_skip_battle.SetActive(false);
    if (lessons_) {
        Listen(EVENT_DEFINE::TUTORIAL_PAUSE, Bind<&GameStateRenderInstance::Pause>(this));
        GoOnAfter([](FrameSyncActionType) { return true; });
    }
    if (story_) {
        Listen(EVENT_DEFINE::STORYDIALOGUE_PAUSE, Bind<&GameStateRenderInstance::Pause>(this));
        Listen(EVENT_DEFINE::STORYDIALOGUE_BATTLERESULT, Bind<&GameStateRenderInstance::SettleTold>(this));
    }
    if (lobby_ || mode_.line_up) routine_ = Game::Instance()->StartRoutine(Begin());
    if (!lobby_) return;
    Listen(controls.btn_start_battle, engine::Callback<void()>([this] { is_started_ = true; }));
    if (lobby_->skip)
        Listen(controls.btn_skip_battle, Bind<&GameStateRenderInstance::SkipBattleExitGame>(this));
    Listen(lobby_->answer, Bind<&GameStateRenderInstance::TakeId>(this));
    Listen(lobby_->refusal, Bind<&GameStateRenderInstance::TakeRefusal>(this));
    if (lobby_->skipped) Listen(*lobby_->skipped, Bind<&GameStateRenderInstance::SkipBattleResult>(this));
}

GameStateRenderInstance::~GameStateRenderInstance() {
    Game::Instance()->StopRoutine(routine_);
    // Whoever leaves at once keeps the one that he had.
    if (mode_.keep_line_up && AreHeroesBack(heroes_called_at_))
        engine::Guard("line-up", [&] { mode_.keep_line_up(battle_level_); });
    BattleHud::Leave();
    BattleStage::Instance().Exit();
    if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance()) {
        canvas->battleUI.SetActive(false);
        canvas->obj_loading.SetActive(false);
        canvas->logoChaseFrameUI.SetActive(false);
    }
}

void GameStateRenderInstance::Update() {
    BattleStage::Instance().Update();
    // A player who fights alone couldn't defend himself while the connection is made again.
    const ReconnectUI* reconnect = SceneScreens::GetReconnectUI();
    const bool is_away =
        Game::Instance()->battle_server_ip_address.empty() && reconnect && reconnect->Object().Active();
    if (std::exchange(is_away_, is_away) != is_away) HoldFrames();
    // First the eye comes down to the field.
    if (is_opening_ && !CameraMove::IsOpening()) {
        is_opening_ = false;
        // What a story begins with hides them again, and comes with the next events: so do they.
        if (story_) {
            tolvi::AsyncActionManager::Instance().DoAsyncAction([] { ShowScreens(true); });
        } else {
            ShowScreens(true);
        }
        if (lessons_) lessons_->Begin();
    }
    if (story_) story_->Update();
    if (lessons_) lessons_->Update();
    if (lobby_ && lobby_->begins_at) Controls().ShowTimeLeft(begins_at_ - TimeUtils::GetCurrentTimeIndex());
}

// ---- the end

void GameStateRenderInstance::Decide(const std::shared_ptr<BattleFate>& fate, BattleEnd end) {
    if (fate->is_decided.exchange(true)) return;
    end.TakeStatistics();
    if (!fate->Mode().tells_story || end.exit == ExitGameType::Exit) return fate->Settle(std::move(end));
    engine::MainThread::Post([fate, end = std::move(end)] {
        fate->told_end = end;
        if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance()) canvas->battleUI->obj_exit->Close();
        EVENT_DEFINE::STORYDIALOGUE_BATTLE_FINISH.Raise(static_cast<int32_t>(end.exit));
    });
}

void GameStateRenderInstance::SettleTold(int32_t) {
    if (fate_->told_end) fate_->Settle(*std::exchange(fate_->told_end, std::nullopt));
}

void GameStateRenderInstance::Leave() {
    if (fate_->told_end) return EVENT_DEFINE::STORYDIALOGUE_PASSRUN.Raise();
    if (mode_.leave) return mode_.leave();
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(mode)) battle->ForceGameOver();
}

void GameStateRenderInstance::LeaveIfSure() {
    if (fate_->told_end) return Leave();
    Controls().obj_exit->ShowConfirm(TextOf("BATTLE_LEAVE_QUESTION"),
                                     Bind<&GameStateRenderInstance::Leave>(this), TextOf("QUIT_BATTLE"));
}

void GameStateRenderInstance::WaitForChoices() {
    const int32_t self = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_PLAYER_SHOP(self), engine::Callback<void()>([this] {
               const PlayerInGameVO* me = OwnPlayer::Vo();
               const auto is_there = [](const HeroShopVO& offer) { return !offer.IsEmpty(); };
               if (me && me->hero_shop.GetReadOnlyArray().FindIndex(is_there) != -1) Pause(true);
           }));
    GoOnAfter([](FrameSyncActionType given) {
        static constexpr FrameSyncActionType choices[] = {command::buy_hero_shop, command::refresh_hero_shop,
                                                          command::quit_game};
        return std::ranges::find(choices, given) != std::end(choices);
    });
}

// Only a battle that runs takes a command.
void GameStateRenderInstance::GoOnAfter(bool (*is_one)(FrameSyncActionType given)) {
    const engine::Callback<void(FrameSyncActionType)> go_on = [this, is_one](FrameSyncActionType given) {
        if (is_one(given)) Pause(false);
    };
    OwnPlayer::Current().acted.Add(go_on);
    WhenItEnds([go_on] { OwnPlayer::Current().acted.Remove(go_on); });
}

void GameStateRenderInstance::Pause(bool is_paused) {
    is_paused_ = is_paused;
    HoldFrames();
}

// For the lobby, or because it's paused.
void GameStateRenderInstance::HoldFrames() {
    const bool is_held = answer_ == Lobby::Asked || answer_ == Lobby::Refused;
    LocalServerManager::Instance().SetPause(is_held || is_paused_ || is_away_);
}

void GameStateRenderInstance::PutLineUp() {
    if (!mode_.line_up) return;
    heroes_called_at_ = TimeUtils::GetCurrentTimeIndex();
    for (D2D_CommondVO& command : mode_.line_up(battle_level_))
        BattleSyncFrameManager::Instance().SendPlayerAction(std::move(command));
}

// ---- the lobby

// Also by somebody else.
bool GameStateRenderInstance::HasBegun() {
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    return battle && battle->IsFirstWaveKnown();
}

// Whoever comes back into a fight has missed that.
int32_t GameStateRenderInstance::BegunAt() {
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (!battle || !battle->IsFirstWaveKnown()) return now;
    return std::clamp(battle->FirstWaveAt() - BattleConfigManager::Instance().GetMakeEnemyFrame(), 0, now);
}

engine::Routine GameStateRenderInstance::Begin() {
    const auto now = [] { return engine::Runtime::Current().Clock().total; };
    // Before that, commands are lost.
    co_await Until([] { return BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL; });
    PutLineUp();
    if (!lobby_) co_return;
    // First the player looks around, and hears what the story says.
    if (story_) co_await Until([] { return !CameraMove::IsOpening(); });
    Controls().OfferStart(lobby_->hint);
    const int32_t begins_at = lobby_->begins_at ? lobby_->begins_at() : LobbyStart::never;
    if (begins_at != LobbyStart::never) begins_at_ = begins_at;
    co_await Until([this, begins_at] {
        return is_started_ || HasBegun() || TimeUtils::GetCurrentTimeIndex() >= begins_at;
    });
    begins_at_ = 0;
    Controls().WithdrawStart();
    Controls().btn_skip_battle.SetActive(lobby_->skip != nullptr);
    Controls().btn_skip_battle->SetInteractable(story_ != nullptr);  // the others need the battle's id
    if (!HasBegun()) BattleSyncFrameManager::Instance().SendPlayerAction(command::make_enemy());
    // What the player still does in this second of the battle belongs to what the lobby hears.
    const int32_t begun = fate_->begun_at = BegunAt();
    co_await Until([begun] { return TimeUtils::GetCurrentTimeIndex() >= begun + BATTLE_DEFINE::FRAME_RATE; });
    answer_ = Lobby::Asked;
    HoldFrames();
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, engine::Callback<void()>([this] { has_reconnected_ = true; }));
    const auto is_over = [this] { return answer_ != Lobby::Asked || has_reconnected_; };
    // What was lost with a connection is asked again on the next one.
    while (answer_ == Lobby::Asked) {
        has_reconnected_ = false;
        lobby_->ask();
        co_await Until(
            [is_over, now, until = now() + answer_patience] { return is_over() || now() >= until; });
        if (!is_over()) ShowBroken(TextOf("KEY_ERROR_1"), Bind<&GameStateRenderInstance::Leave>(this));
        co_await Until([&is_over] { return is_over(); });
        if (answer_ != Lobby::Refused) WithdrawBroken();
    }
}

void GameStateRenderInstance::TakeId(const S2C_MessageVO& message) {
    if (answer_ != Lobby::Asked) return;
    answer_ = Lobby::Agreed;
    BattleReadyManager::Instance().battle_uid = lobby_->battle_uid(message);
    Controls().btn_skip_battle->SetInteractable(true);
    HoldFrames();
}

void GameStateRenderInstance::TakeRefusal(const S2C_MessageVO& message) {
    if (answer_ != Lobby::Asked) return;
    answer_ = Lobby::Refused;
    ShowBroken(ErrorCodeUtils::GetErrorCodeTips(message.GetData<S2C_Lobby_Error>()),
               Bind<&GameStateRenderInstance::Leave>(this));
}

// There is only one way on, for whoever has read this.
void GameStateRenderInstance::ShowBroken(std::string_view text, const engine::Callback<void()>& go_on) {
    if (BattleCanvasUI::Instance()) UIUtils::ShowError(std::string(text), go_on);
}

// Of the server, before the battle has ended here.
void GameStateRenderInstance::BattleError() {
    if (fate_->is_decided) return;
    const bool is_late = BattleSyncFrameManager::Instance().IsChaseFrame();
    ShowBroken(TextOf(is_late ? "SYSTEM_TIPS_272" : "KEY_ERROR_1"),
               Bind<&GameStateRenderInstance::Leave>(this));
}

void GameStateRenderInstance::BattleVerifyError(const S2C_MessageVO&) {
    if (fate_->is_decided) return;
    Game::Instance()->battle_data_exception = true;
    ShowBroken(TextOf("KEY_ERROR_32"), engine::Callback<void()>([] { engine::Runtime::Current().Quit(); }));
}

void GameStateRenderInstance::WithdrawBroken() {
    if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance())
        canvas->syncErrorUI->Withdraw(Bind<&GameStateRenderInstance::Leave>(this));
}

// Whoever is first with the end, the server or the battle on this machine, which runs as fast as it can.
void GameStateRenderInstance::SkipBattleExitGame() {
    if (!lobby_->skip()) return;
    if (story_) StoryDialogueManager::Instance().SetQuickRun();
    fate_->is_skipped = lobby_->skipped.has_value();
    ShowScreens(false);
    Controls().Object().SetActive(false);
    if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance()) canvas->obj_loading.SetActive(true);
    RunAt(BattleUserDBManager::skipping_speed);
}

void GameStateRenderInstance::SkipBattleResult(const S2C_TowerDirectBattleResult& result) {
    // An earlier battle may have ended here before the server told its end.
    const bool is_of_other = result.battle_uid != BattleReadyManager::Instance().battle_uid;
    if (!fate_->is_skipped || (!result.battle_uid.empty() && is_of_other)) return;
    if (fate_->is_decided.exchange(true)) return;
    const auto record = [](const S2C_TowerResultDetail& detail) {
        const auto hero = std::make_shared<HeroInBattleStaisVO>();
        hero->damage = detail.damage;
        hero->dps = detail.dps;
        hero->kill = detail.kill;
        hero->control = detail.control;
        hero->gold = detail.gold;
        return hero;
    };
    const auto best = record(result.hero_detail);
    best->skin_id = result.skin_id;
    best->star = result.star;
    std::vector<EquipmentStaisVO> worn;
    for (const int32_t id : result.equips) {
        if (const auto* equipment = ShopConfigManager::Instance().TryGetEquipmentVOByID(id))
            worn.push_back({equipment->id, equipment->lv});
    }
    best->equipmentStaisVOs->Set(std::move(worn));
    fate_->Settle({.exit = result.is_win ? ExitGameType::Win : ExitGameType::Lose,
                   .hp = result.hp,
                   .heroes = {best},
                   .all_heroes = record(result.total_detail)});
}

}  // namespace game
