#include "ui/battle/chat/voice_buttons.h"

#include <algorithm>

#include "app/chat/voice/room_voice.h"
#include "app/stores/people/friends.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "net/messages/chat.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

namespace {

// A raid has one for all its rooms. Below 1: the battle is fought on this machine.
int32_t NumberOfRoom() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    return battle.is_raid() ? battle.lobby_room_id : BattleReadyManager::Instance().room_id;
}

}  // namespace

bool VoiceButtons::AreThere() {
    constexpr GameMode with_friends[] = {GameMode::gve, GameMode::mgve, GameMode::endless, GameMode::bsyz,
                                         GameMode::raid};
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    return NumberOfRoom() > 0 && std::ranges::count(with_friends, mode) > 0;
}

void VoiceButtons::OnShow() {
    RoomVoiceButtons::OnShow();
    Listen(S2C_MESSAGE_TYPE::SYNC_VOICE_STATES_BATTLE, Bind<&VoiceButtons::OnSyncVoiceStates>());
    RoomVoice::Current().Arrive(true);
    // Who spoke or listened in the room is in the channel again, with both switched off.
    if (Store<Friends>().mic_state != 0) TryOpenVoice();
}

void VoiceButtons::OnHide() {
    RoomVoice::Current().Leave();
    RoomVoiceButtons::OnHide();
}

bool VoiceButtons::Enter() const {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return false;
    // A raid has one voice channel for all its rooms: somebody who is alone in his room hears the others.
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const int32_t members =
        battle.is_raid() ? battle.raid_all_players.Count() : players->GetInGamePlayerCount();
    return RoomVoice::Current().Enter({.room = NumberOfRoom(), .members = members, .is_battle = true});
}

void VoiceButtons::OnSyncVoiceStates(const S2C_SyncVoiceStates& message) {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    for (const S2C_SyncVoiceState& state : message.states)
        hud->userEmojiShowUI->GetItemBySessionid(state.session_id)->SetMicState(state.state);
}

}  // namespace game
