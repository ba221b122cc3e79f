#include "app/battles/game_state_playing.h"
#include "app/feature.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "net/messages/battle.h"
#include "ui/canvases/battle_canvas_ui.h"

// What battles of all modes have. Each family of modes has a file in app/battles/modes.
namespace game {

namespace {

void TakeFrame(const D2D_SyncFrameAction& frame) {
    BattleSyncFrameManager::Instance().AddBattleFrame(frame);
}

constexpr Way ways[] = {{"btn_start_battle"}, {"btn_continue"}};
constexpr MessageHandler handlers[] = {On<S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION, TakeFrame>()};
constexpr CanvasRow canvases[] = {SceneCanvas<BattleCanvasUI>("battle")};
constexpr StateRow states[] = {GameState<GameStatePlaying>("GAME_STATE_PLAYING")};

}  // namespace

namespace features {
extern const Feature battles{.canvases = canvases, .states = states, .handlers = handlers, .ways = ways};
}

}  // namespace game
