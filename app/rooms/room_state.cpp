#include "app/rooms/room_state.h"

#include "app/chat/voice/room_voice.h"
#include "app/game.h"
#include "app/rooms/room_events.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/tutorials/guide_manager.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_mode.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

void ShowFriendApplications() {
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->RefreshFriendApplyTipsUI(false);
}

namespace detail {

void CloseScripts() {
    YVKBridgeManager::Instance().CloseAllUI();
}

void ShowRoomAround() {
    Store<Invitations>().isJoinAnyRoom = true;
    // Why he had to leave another one.
    EnergyAndLimits& limits = Store<EnergyAndLimits>();
    limits.isRoomStartTimeOverLeader_Quit = limits.isRoomStartTimeOverPlayer_Quit = false;
    limits.isRoomOverTime_Quit = false;
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->closeFriendApplyTip();
    // What he has learned in a battle, too.
    GuideManager::Instance().SendNetSave();
}

void NoteVisit(const RoomRules& rules) {
    if (const HallMode* mode = HallMode::To(rules.entry)) mode->Visit();
}

void LeaveRoomScreen() {
    RoomVoice::Current().Leave();
    EVENT_DEFINE::CHAT_UI_CLOSE.Raise();  // its team is no longer there
    RoomQuitTimeManager::Instance().Stop();
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->closeFriendApplyTip();
    Store<Invitations>().isJoinAnyRoom = false;
    Store<Invitations>().ClearInviteAll();
    if (HeroPreviewManager* preview = HeroPreviewManager::Instance())
        preview->ShowPetGotoBattleScene(0, true);
}

void QuitToMain() {
    UDPNetManager::Instance().CloseConnect();
    Game::Instance()->SetState("GAME_STATE_MAIN");
}

}  // namespace detail

}  // namespace game
