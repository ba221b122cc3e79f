#include "ui/rooms/basic_room_ui.h"

#include <algorithm>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/chat/voice/room_voice.h"
#include "app/rooms/room_events.h"
#include "app/rooms/room_invites.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/rooms/rooms.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/chat.h"
#include "ui/base/player_name.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/rooms/room_password_ui.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"

namespace game {

using engine::Concat;

FIELDS(BasicRoomUI, landscape_gob, level_gob, quit_button, room_name, room_chapter,
       In(roomid_bg_gob, lock_room_gob, room_id), seats, voiceButtons, prepare_for_war_button,
       invitation_button, cd_text,
       Hidden(In(object_channel, btn_channel_world, btn_channel_guild, btn_close_channel_guild)),
       ready_button, cancel_ready_button, start_game_button, Hidden(ready_button_speed),
       Hidden(cancel_ready_button_speed), Hidden(start_game_button_speed), start_note,
       monster_interval_active_gob, monster_speed_active_gob, btn_open_monster_adjust, btn_open_friend,
       invitationSmallUI, chatCreatRoomSmallUI, inviteUI,
       Hidden(In(nostart_gob, nostart_time_text, nostart_tips_text)), monsterAdjustUI);

namespace {

int32_t OwnId() {
    return Store<UserCurrentDBVO>().session_id;
}

// Some rooms are opened from here: until the answer nobody is in them, and there is nothing to say or to do.
bool IsThere(const RoomView& room) {
    return !room.members.empty();
}

// Behind the room, where the player can hear it.
void SendPetOff() {
    HeroPreviewManager* stage = HeroPreviewManager::Instance();
    if (!stage) return;
    stage->ShowPet(false, [] {
        if (HeroPreviewManager* preview = HeroPreviewManager::Instance())
            preview->ShowPetGotoBattleScene(1, true);
    });
}
void UpdatePetList() {
    const HeroPreviewManager* stage = HeroPreviewManager::Instance();
    if (stage && stage->current_pet_id != Store<PetCollection>().current_pet_id) SendPetOff();
}

}  // namespace

void BasicRoomUI::Open(const RoomRules& rules) {
    rules_ = &rules;
    room_ = {};
    first_seat_ = 0;
    mic_states_.clear();
    Object().SetActive(true);
    quit_button->SetInteractable(true);  // pressed to leave another room
    Store<Friends>().mic_state = 0;
    prepare_for_war_button.SetActive(RoomPrepareUI_V2::IsFor(rules.mode));
    reminder_.Begin();
    inviteUI.SetActive(false);
    object_channel.SetActive(false);
    monsterAdjustUI.SetActive(false);
    invitationSmallUI->Refresh();
    for (const Widget<RoomSeat>& seat : seats)
        seat->invite = rules.invite ? Bind<&BasicRoomUI::OpenFriend>(this) : Callback<void()>();
    chatCreatRoomSmallUI->Open(rules.chat_page);
    SendPetOff();
}

void BasicRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(quit_button, Bind<&BasicRoomUI::QuitRoom>(this));
    for (const Widget<Button>& ready : {ready_button, ready_button_speed})
        Listen(ready, [this] { PlayerReady(true); });
    for (const Widget<Button>& cancel : {cancel_ready_button, cancel_ready_button_speed})
        Listen(cancel, [this] { PlayerReady(false); });
    for (const Widget<Button>& start : {start_game_button, start_game_button_speed})
        Listen(start, Bind<&BasicRoomUI::StartBattle>(this));
    Listen(invitation_button, Bind<&BasicRoomUI::OpenInviteeChannel>(this));
    Listen(btn_channel_world, [this] { Invitee(CallChannel::World); });
    Listen(btn_channel_guild, [this] { Invitee(CallChannel::Guild); });
    Listen(btn_close_channel_guild, [this] { object_channel.SetActive(false); });
    Listen(prepare_for_war_button, [this] {
        HallScreens::Open<RoomPrepareUI_V2>([this](RoomPrepareUI_V2& screen) { screen.Open(rules_->mode); });
    });
    Listen(btn_open_monster_adjust, [this] {
        // With all of the mode's screen behind it: below this one, it would put this one in front of the
        // rest.
        monsterAdjustUI->Object().SetParent(Object().Parent());
        monsterAdjustUI->Open(*rules_, room_);
    });
    Listen(btn_open_friend, Bind<&BasicRoomUI::OpenFriend>(this));
    Listen(EVENT_DEFINE::INVITATION_UI_CLOSE, Bind<&BasicRoomUI::ShowInviteButton>(this));
    Listen(EVENT_DEFINE::INVITATION_REFRESH_JOINROOM_DATA,
           Bind<&InvitationSmallUI::Refresh>(&*invitationSmallUI));
    Listen(EVENT_DEFINE::NEWPLAYERROOM_TRANSFER_LEADER_TIPS, Callback<void(int32_t)>([](int32_t player) {
               HallScreens::Open<NewRoomTransferTipUI>(
                   [player](NewRoomTransferTipUI& tip) { tip.Open(player); });
           }));
    Listen(EVENT_DEFINE::REFRESH_USER_GVE_PET_BACKPACK, Bind<&UpdatePetList>());
    Listen(S2C_MESSAGE_TYPE::SYNC_VOICE_STATES, Bind<&BasicRoomUI::OnSyncVoiceStates>(this));
    EVENT_DEFINE::SYN_PACKAGE_MSG.Raise();
    EVENT_DEFINE::CHECK_OPEN_GIFT_POP_UI.Raise();
}

void BasicRoomUI::OnHide() {
    CancelCalls();
    BasicUIScreen::OnHide();
}

bool BasicRoomUI::player_self_is_leader() const {
    return room_.leader == OwnId();
}

Widget<RoomSeat> BasicRoomUI::GetPlayerItemBySessionId(int32_t session_id) const {
    const auto seat = std::ranges::find(room_.sites, session_id);
    const size_t place = static_cast<size_t>(seat - room_.sites.begin()) - first_seat_;
    return seat != room_.sites.end() && place < seats.size() ? seats[place] : Widget<RoomSeat>();
}

void BasicRoomUI::ShowSeatsFrom(size_t first) {
    first_seat_ = first;
    if (rules_) ShowSeats(false);  // else the player is in no room yet
}

void BasicRoomUI::ShowSeats(bool delay) {
    // If this client doesn't know the level, only the taken seats are shown.
    const int32_t known = rules_->SeatsIn(room_);
    const size_t count = known > 0 && IsThere(room_) ? static_cast<size_t>(known) : room_.sites.size();
    for (size_t i = 0; i < seats.size(); ++i) {
        const size_t seat = first_seat_ + i;
        seats[i].SetActive(seat < count);
        if (seat >= count) continue;
        seats[i]->SetData(*rules_, room_, seat, delay);
        const auto mic = mic_states_.find(seats[i]->player_session_id());
        seats[i]->SetMicState(mic == mic_states_.end() ? 0 : mic->second);
    }
}

void BasicRoomUI::UpdatePlayerUI(const RoomView& room, bool delay) {
    const bool is_new = room_.room_id != room.room_id;  // the screen may have come before it
    const bool was_there = std::exchange(Store<Rooms>().entered, room.room_id) == room.room_id;
    room_ = room;
    if (is_new) ChatDataManager::Instance().JoinLobbyRoomChannel(rules_->chat);
    if (!was_there) RoomInvites::Instance().friends_invite_time.clear();  // they were for another room
    if (!was_there && rules_->invites_at_once && room.members.size() == 1) OpenFriend();
    std::erase_if(mic_states_, [&room](const auto& state) { return !room.Find(state.first); });
    RoomQuitTimeManager::Instance().SetRoomData(*rules_, room);
    const RoomLevel level = rules_->level(room.level);
    if (landscape_gob) {
        engine::PaintedPicture::On(*landscape_gob, engine::PaintedPicture::Style::Landscape)
            .SetAddress(level.landscape);
    }
    if (level_gob) {
        auto& card = engine::PaintedPicture::On(*level_gob, engine::PaintedPicture::Style::Card);
        card.SetRadius(10);
        card.SetAddress(level.landscape);
    }
    const bool has_name = !room.room_name.empty() && !rules_->is_called_by_level;
    ShowPlayerName(room_name, has_name ? room.room_name : TextOf(level.name));
    room_chapter->SetValue(TextOf(level.chapter));
    roomid_bg_gob.SetActive(level.hall_type != GVELevelType::SINGLE_PROLOGUE);
    room_id->SetValue(IsThere(room) ? Concat(TextOf("ROOM_NUMBER"), ' ', room.room_id) : "");
    lock_room_gob.SetActive(room.has_password);
    ShowSeats(delay);
    invitation_button.SetActive(HasCall());
    if (!CanCall()) object_channel.SetActive(false);
    const bool has_voices = rules_->voice && level.hall_type != GVELevelType::HALL;
    if (is_new && has_voices) RoomVoice::Current().Arrive(false);
    voiceButtons.SetActive(has_voices);
    if (has_voices) voiceButtons->SetMembers(static_cast<int32_t>(room.members.size()));
    RefreshMonsterAdjustState();
    ShowInviteButton();
    Remind();
    ShowStart(room);
    UpdateQuitTips();
}

void BasicRoomUI::RefreshMonsterAdjustState() {
    const RoomMemberView* self = room_.Find(OwnId());
    const bool can_adjust = rules_->speed_up && player_self_is_leader() && self && self->is_allow_speed_up;
    btn_open_monster_adjust.SetActive(can_adjust);
    if (!can_adjust) monsterAdjustUI.SetActive(false);
    monster_interval_active_gob.SetActive(room_.has_short_interval);
    monster_speed_active_gob.SetActive(room_.has_fast_enemies);
}

void BasicRoomUI::OpenFriend() {
    inviteUI->Open();
    ShowInviteButton();
}

void BasicRoomUI::ShowInviteButton() {
    chatCreatRoomSmallUI.SetActive(IsThere(room_) && !inviteUI.Active());
    btn_open_friend.SetActive(RoomInvites::CanInvite() && !inviteUI.Active());
}

bool BasicRoomUI::HasCall() const {
    const bool may_others_come = !rules_->why_not || rules_->why_not(room_.level, RoomWay::Invite).empty();
    return rules_->calls.by_leader && may_others_come &&
           rules_->level(room_.level).hall_type != GVELevelType::SINGLE_PROLOGUE;
}
bool BasicRoomUI::CanCall() const {
    return HasCall() && player_self_is_leader() && rules_->SeatsIn(room_) > 1;
}

void BasicRoomUI::Remind() {
    const bool has_seats = std::ssize(room_.members) < rules_->SeatsIn(room_);
    const bool is_told = rules_->reminders && CanCall() && has_seats;
    reminder_.SetCallTime(is_told ? RoomReminder::CALLTIPS_TYPE::EmptySeats
                                  : RoomReminder::CALLTIPS_TYPE::Nothing);
}

// Also remembers the state of players whose seats aren't shown now.
void BasicRoomUI::OnSyncVoiceStates(const S2C_SyncVoiceStates& states) {
    for (const S2C_SyncVoiceState& state : states.states) {
        mic_states_[state.session_id] = state.state;
        GetPlayerItemBySessionId(state.session_id)->SetMicState(state.state);
    }
}

void BasicRoomUI::ShowStart(const RoomView& room) {
    const bool is_leader = player_self_is_leader();
    const RoomMemberView* self = room.Find(OwnId());
    const bool is_ready = self && self->is_ready;
    const bool is_fast = room.has_short_interval || room.has_fast_enemies;
    // No button is needed while the room looks for opponents.
    const auto show = [&](const Widget<Button>& usual, const Widget<Button>& fast, bool is_for_him) {
        usual.SetActive(IsThere(room) && !room.is_match && is_for_him && !is_fast);
        fast.SetActive(IsThere(room) && !room.is_match && is_for_him && is_fast);
    };
    show(ready_button, ready_button_speed, !is_leader && !is_ready);
    show(cancel_ready_button, cancel_ready_button_speed, !is_leader && is_ready);
    show(start_game_button, start_game_button_speed, is_leader);
    const bool is_alone = room.members.size() < 2;
    LetStart(CanStart());
    const auto waiting = std::ranges::count(room.members, false, &RoomMemberView::is_ready);
    const auto note = [&]() -> std::string_view {
        if (room.is_match) return "PVP_LOOKS_FOR_OPPONENT";
        const bool others_wait = waiting == (is_ready ? 0 : 1);
        if (!is_leader && is_ready) return others_wait ? "ROOM_WAITS_FOR_LEADER" : "ROOM_WAITS_FOR_OTHERS";
        if (!is_leader) return others_wait ? "ROOM_WAITS_FOR_READY" : "ROOM_WAITS_FOR_YOU";
        if (waiting > 0) return "ROOM_WAITS_FOR_OTHERS";
        if (!is_alone) return "ROOM_ALL_READY";
        return rules_->needs_others ? "ROOM_NEEDS_OTHERS" : "ROOM_ALONE";
    };
    start_note->SetValue(IsThere(room) ? TextOf(note()) : "");
}

bool BasicRoomUI::CanStart() const {
    const bool is_leaving = !quit_button->Interactable();
    return !is_leaving && room_.IsAllReady() && (room_.members.size() > 1 || !rules_->needs_others);
}

void BasicRoomUI::LetStart(bool can_start) {
    start_game_button->SetInteractable(can_start);
    start_game_button_speed->SetInteractable(can_start);
}

// The button changes with the next record of the room.
void BasicRoomUI::PlayerReady(bool is_ready) {
    rules_->ready(is_ready);
}

void BasicRoomUI::StartBattle() {
    const std::string_view question = rules_->start_question ? rules_->start_question(room_) : "";
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (question.empty() || !hall) return StartBattleMessage();
    hall->confirmUI->ShowConfirm(TextOf(question), Bind<&BasicRoomUI::StartBattleMessage>(this),
                                 TextOf("SYSTEM_TIPS_1"));
}

void BasicRoomUI::StartBattleMessage() {
    constexpr float patience = 5;  // seconds: a refused start tells nothing
    rules_->start(BattleReadyManager::Instance().room_id);
    LetStart(false);
    CallLater(patience, [this] { LetStart(CanStart()); });
    if (!rules_->begins_quietly)
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_zhandoukaishi);
}

void BasicRoomUI::QuitRoom() {
    constexpr float patience = 2;  // seconds
    rules_->quit(BattleReadyManager::Instance().room_id);
    quit_button->SetInteractable(false);
    LetStart(false);
    CallLater(patience, [this] {
        quit_button->SetInteractable(true);
        LetStart(CanStart());
    });
}

void BasicRoomUI::OpenInviteeChannel() {
    const CallChannel to = rules_->calls.to;
    if (to != CallChannel::World || !Store<Guild>().HasGuild()) return Invitee(to);
    object_channel.SetActive(true);
    engine::PutInFront(*object_channel);  // of the seats
}

void BasicRoomUI::Invitee(CallChannel channel) {
    object_channel.SetActive(false);
    if (CallUp(*rules_, room_, channel) && rules_->reminders)
        reminder_.SetCallTime(RoomReminder::CALLTIPS_TYPE::Call);
}

void BasicRoomUI::OnStep() {
    BasicUIScreen::OnStep();
    reminder_.Update();
    UpdateQuitTips();
}

void BasicRoomUI::UpdateQuitTips() {
    const int64_t rests = CallUpRests();
    const bool can_call = CanCall() && invitation_button.Active();
    invitation_button->SetInteractable(can_call && rests == 0);
    cd_text->SetValue(can_call && rests > 0 ? Concat(rests / 1000, 's') : "");
    const RoomQuitTimeManager& timers = RoomQuitTimeManager::Instance();
    const QuitTimeData& own = timers.GetQuitTimeData(RoomQuitTimeManager::self);
    nostart_gob.SetActive(own.IsShown());
    start_note.SetActive(!own.IsShown());  // stands in the same place
    if (!own.IsShown()) return;
    nostart_time_text->SetValue(Concat(timers.SecondsLeft(RoomQuitTimeManager::self)));
    nostart_tips_text->SetValue(
        TextOf(own.quitTimeType == QUITTIMETYPE::LEADER_SHOW ? "SYSTEM_TIPS_579" : "SYSTEM_TIPS_617"));
}

}  // namespace game
