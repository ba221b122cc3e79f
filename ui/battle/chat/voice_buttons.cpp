#include "ui/battle/chat/voice_buttons.h"

#include <algorithm>

#include "app/chat/voice/room_voice.h"
#include "app/stores/people/friends.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/chat.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(VoiceButtons, mic_button, speaker_button);

namespace {

// A raid has one for all its rooms. Below 1: the battle is fought on this machine.
int32_t NumberOfRoom() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    return battle.is_raid() ? battle.lobby_room_id : BattleReadyManager::Instance().room_id;
}

void ShowMic(int32_t session_id, int32_t state) {
    if (const BattleHud* hud = BattleHud::Current())
        hud->userEmojiShowUI->GetItemBySessionid(session_id)->SetMicState(state);
}

}  // namespace

bool VoiceButtons::AreThere() {
    constexpr GameMode with_friends[] = {GameMode::gve,  GameMode::mgve, GameMode::endless,
                                         GameMode::bsyz, GameMode::raid, GameMode::pvp_1v1_friend};
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    return NumberOfRoom() > 0 && std::ranges::count(with_friends, mode) > 0;
}

void VoiceButtons::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::SYNC_VOICE_STATES_BATTLE, Bind<&VoiceButtons::OnSyncVoiceStates>());
    Listen(mic_button, Bind<&VoiceButtons::SwitchMic>());
    Listen(speaker_button, Bind<&VoiceButtons::SwitchSpeaker>());
    const auto draw = Bind<&VoiceButtons::Draw>(this);
    RoomVoice::Current().state_changed.Add(draw);
    const auto hear = Bind<&VoiceButtons::OnMemberTalks>();
    RoomVoice::Current().member_talks.Add(hear);
    WhenItEnds([draw, hear] {
        RoomVoice::Current().state_changed.Remove(draw);
        RoomVoice::Current().member_talks.Remove(hear);
    });
    RoomVoice::Current().Arrive(true);
    // Who spoke or listened in the room is in the channel again, with both switched off.
    if (Store<Friends>().mic_state != 0) TryOpenVoice();
    Draw();
}

void VoiceButtons::OnHide() {
    RoomVoice::Current().Leave();
    BasicUIScreen::OnHide();
}

bool VoiceButtons::TryOpenVoice() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return false;
    // A raid has one voice channel for all its rooms: somebody who is alone in his room hears the others.
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const int32_t members =
        battle.is_raid() ? battle.raid_all_players.Count() : players->GetInGamePlayerCount();
    return RoomVoice::Current().Enter({.room = NumberOfRoom(), .members = members, .is_battle = true});
}

void VoiceButtons::SwitchMic() {
    RoomVoice& voice = RoomVoice::Current();
    if (!voice.MicOpen() && !TryOpenVoice()) return UIUtils::ShowTip("SYSTEM_TIPS_655");
    voice.SetMic(!voice.MicOpen());
}

void VoiceButtons::SwitchSpeaker() {
    RoomVoice& voice = RoomVoice::Current();
    if (!voice.SpeakerOpen() && !TryOpenVoice()) return UIUtils::ShowTip("SYSTEM_TIPS_655");
    voice.SetSpeaker(!voice.SpeakerOpen());
}

void VoiceButtons::Draw() {
    const RoomVoice& voice = RoomVoice::Current();
    mic_button->SetStyle(voice.MicOpen() ? Button::Style::Main : Button::Style::Quiet);
    speaker_button->SetStyle(voice.SpeakerOpen() ? Button::Style::Main : Button::Style::Quiet);
}

void VoiceButtons::OnSyncVoiceStates(const S2C_SyncVoiceStates& message) {
    for (const S2C_SyncVoiceState& state : message.states) ShowMic(state.session_id, state.state);
}

// The mark says that his microphone is on, as it still is when he is silent.
void VoiceButtons::OnMemberTalks(int32_t session_id, bool talks) {
    constexpr int32_t mic_is_on = 1;
    if (talks) ShowMic(session_id, mic_is_on);
}

}  // namespace game
