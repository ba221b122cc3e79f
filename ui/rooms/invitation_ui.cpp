#include "ui/rooms/invitation_ui.h"

#include <algorithm>

#include "app/rooms/joining.h"
#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/scripts/script_events.h"
#include "app/services/sound_play_manager.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "net/messages/pvp.h"
#include "ui/base/player_name.h"
#include "ui/base/stands_for.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/team_preparation/slot_editor.h"

namespace game {

using engine::Concat;

FIELDS(InviteListItem, choose_button, icon, invite_name, invite_text);
FIELDS(InvitationAllUI, icon, friend_name, room_name, count, time_left_text, time_left_bar, refuse_button,
       ok_button, In(listbg_gob, item_gob));
FIELDS(InvitationSmallUI, show_button, icon, invite_text, invite_num);

namespace {

const std::vector<InviteJoinRoomData>& All() {
    return Store<Invitations>().inviteAllList;
}
// Nothing when the invitation is over.
std::optional<InviteJoinRoomData> FindInvitation(int64_t id) {
    const auto found = std::ranges::find(All(), id, &InviteJoinRoomData::start_time);
    return found == All().end() ? std::nullopt : std::optional(*found);
}

// Those that nobody has answered in time.
bool DropOldInvitations() {
    if (!Store<Invitations>().ClearInviteTimeOut()) return false;
    EVENT_DEFINE::INVITATION_REFRESH_JOINROOM_DATA.Raise();
    return true;
}

}  // namespace

// ---- one of several

void InviteListItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { EVENT_DEFINE::INVITATION_CHOOSE_JOINROOM_ID.Raise(id_); });
}

void InviteListItem::SetData(const InviteJoinRoomData& invitation, int64_t curid) {
    id_ = invitation.start_time;
    const InvitationView view = InvitationView::Of(invitation).value_or(InvitationView());
    choose_button->SetStyle(id_ == curid ? Button::Style::Chosen : Button::Style::Row);
    icon->SetData(view.inviter);
    ShowPlayerName(invite_name, view.inviter.name);
    invite_text->SetValue(TextOf(view.kind));
}

// ---- all of them

void InvitationAllUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(ok_button, Bind<&InvitationAllUI::AgreeClick>(this));
    Listen(refuse_button, Bind<&InvitationAllUI::RefuseClick>(this));
    using namespace EVENT_DEFINE;
    Listen(INVITATION_CHOOSE_JOINROOM_INDEX, Bind<&InvitationAllUI::ChooseJoinRoomByIndex>(this));
    Listen(INVITATION_CHOOSE_JOINROOM_ID, Bind<&InvitationAllUI::ChooseJoinRoomByID>(this));
    Listen(RAID_AGREE_JOIN_ROOM, Bind<&InvitationAllUI::OnRaidAgree>(this));
    Listen(RAID_REFUSE_JOIN_ROOM, Bind<&InvitationAllUI::OnRaidRefuse>(this));
    Listen(GAME_STATE_CHANAGED_EXIT("GAME_STATE_MAIN"), Bind<&InvitationAllUI::Close>(this));
}

void InvitationAllUI::Open() {
    constexpr int32_t knock = 343;  // a sound
    Object().SetActive(!All().empty());
    if (All().empty()) return;
    SoundPlayManager::Instance().PlayFunctionSound(knock);
    UpdateList();
}

void InvitationAllUI::UpdateList() {
    if (FindInvitation(cur_choose_id_)) {
        ChooseJoinRoomByID(cur_choose_id_);
    } else {
        EVENT_DEFINE::INVITATION_CHOOSE_JOINROOM_INDEX.Raise(0);
    }
}

void InvitationAllUI::ChooseJoinRoomByIndex(int32_t index) {
    if (index >= 0 && index < std::ssize(All()))
        ChooseJoinRoomByID(All()[static_cast<size_t>(index)].start_time);
}

void InvitationAllUI::ChooseJoinRoomByID(int64_t id) {
    const std::optional<InviteJoinRoomData> invitation = FindInvitation(id);
    if (!invitation) return;
    cur_choose_id_ = id;
    StandsFor::On(this)->Set(id);
    listbg_gob.SetActive(All().size() > 1);
    invite_list_.Show(item_gob, All().size() > 1 ? All() : std::vector<InviteJoinRoomData>(),
                      [id](InviteListItem& item, const InviteJoinRoomData& one) { item.SetData(one, id); });
    RefreshInviteData(*invitation);
}

// Sets everything anew, as another invitation was shown before.
void InvitationAllUI::RefreshInviteData(const InviteJoinRoomData& invitation) {
    const InvitationView view = InvitationView::Of(invitation).value_or(InvitationView());
    icon->SetData(view.inviter);
    ShowPlayerName(friend_name, view.inviter.name);
    ShowPlayerName(room_name, view.room);
    count->SetValue(view.seats > 0 ? Concat(view.players, '/', view.seats) : "");
}

void InvitationAllUI::OnStep() {
    BasicUIScreen::OnStep();
    if (DropOldInvitations()) return;
    if (All().empty()) return Close();
    const std::optional<InviteJoinRoomData> invitation = FindInvitation(cur_choose_id_);
    if (!invitation) return;
    const int64_t left = std::max<int64_t>(invitation->end_time - Server::Now(), 0);
    time_left_text->SetValue(Concat(left / 1000, 's'));
    time_left_bar->SetValue(static_cast<float>(left) /
                            static_cast<float>(invitation->end_time - invitation->start_time));
}

void InvitationAllUI::AgreeClick() {
    const std::optional<InviteJoinRoomData> invitation = FindInvitation(cur_choose_id_);
    if (!invitation || IsRefused(*invitation)) return;
    const bool is_asked_first = SlotEditor::AsksFirst([id = cur_choose_id_] {
        HallScreens::Open<InvitationAllUI>([id](InvitationAllUI& inbox) {
            inbox.Open();
            inbox.ChooseJoinRoomByID(id);
            if (inbox.cur_choose_id_ == id) inbox.AgreeClick();
        });
    });
    if (is_asked_first) return Close();
    const InvitationView view = *InvitationView::Of(*invitation);
    if (view.mode == GameMode::raid) {
        const S2C_RaidInviteJoinRoom& raid =
            *Store<Invitations>().inviteRaidDict.Find(invitation->start_time);
        DataStateManager::Instance().raid_join_room_id = invitation->room_id;
        DataStateManager::Instance().raid_join_room_password = raid.password;
        EVENT_DEFINE::RAID_SEND_POLLUTE_HEROES.Raise(raid.room_info.level, raid.room_info.phase);
    } else if (view.mode == GameMode::pvp_nvn) {
        run_.Ask(*this, C2S_MESSAGE_TYPE::PVP_2V2_INFO, {}, S2C_MESSAGE_TYPE::PVP_2V2_INFO,
                 [this, id = invitation->start_time](const S2C_PVP2V2Info& info) { PVP2V2Info(id, info); });
        LockUntilAnswer(ok_button, {S2C_MESSAGE_TYPE::PVP_2V2_INFO});
    } else {
        Join(*invitation);
        ClearInviteList(*invitation);
    }
}

void InvitationAllUI::RefuseClick() {
    const std::optional<InviteJoinRoomData> invitation = FindInvitation(cur_choose_id_);
    if (!invitation) return Close();
    Refuse(*invitation);
    ClearInviteList(*invitation);
}

void InvitationAllUI::ClearInviteList(InviteJoinRoomData invitation) {
    Store<Invitations>().ClearInviteList(invitation.type, invitation.room_id, invitation.invite_session_id);
}

void InvitationAllUI::PVP2V2Info(int64_t id, const S2C_PVP2V2Info& info) {
    constexpr int32_t most_wins = 7, most_defeats = 3;
    const std::optional<InviteJoinRoomData> invitation = FindInvitation(id);
    if (!invitation) return;
    const bool is_over = info.joined && (info.win_times >= most_wins || info.lose_times >= most_defeats);
    if (!is_over) {
        Join(*invitation);
    } else if (const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) {
        canvas->confirmUI->ShowConfirm(
            TextOf("SYSTEM_TIPS_1010"), [] { EVENT_DEFINE::GOTO_PVP2V2_UI.Raise(); }, TextOf("SYSTEM_TIPS_8"),
            [] { InvitationUI::Close(); });
    }
    ClearInviteList(*invitation);
}

namespace {

// Removes and returns the invitation to the raid that the player wants to join.
std::optional<InviteJoinRoomData> TakeRaid() {
    DataStateManager& state = DataStateManager::Instance();
    const auto found = std::ranges::find_if(All(), [&](const InviteJoinRoomData& one) {
        return one.type == INVITE_TYPE::RAID && one.room_id == state.raid_join_room_id;
    });
    if (found == All().end()) return {};
    state.raid_join_room_id = -1;
    state.raid_join_room_password.clear();
    return *found;
}

}  // namespace

void InvitationAllUI::OnRaidAgree() {
    if (const auto invitation = TakeRaid()) ClearInviteList(*invitation);
}

void InvitationAllUI::OnRaidRefuse() {
    const auto invitation = TakeRaid();
    if (!invitation) return;
    Refuse(*invitation);
    ClearInviteList(*invitation);
}

// ---- when it's seen

void InvitationUI::RefreshJoinRoom() {
    if (DropOldInvitations()) return;  // some ran out where nobody saw them; the change leads back here
    if (All().empty()) return Close();
    const bool is_shown = HallScreens::Held<InvitationAllUI>().Active();
    // In a room it waits behind a button. Whoever stands there without one, as before a duel of two, has
    // none.
    const bool has_room = !Rooms::Present().members.empty();
    if (!is_shown && Store<Invitations>().isJoinAnyRoom && has_room) return;
    OpenTips();
}

void InvitationUI::OpenTips() {
    if (All().empty()) return Close();
    // Who has left his account is still connected.
    const bool is_playing = !CurrentState::Is("GAME_STATE_LOGO");
    if (is_playing && !UserDBManager::Instance().IsRunMainTutorial())
        HallScreens::Open<InvitationAllUI>([](InvitationAllUI& inbox) { inbox.Open(); });
}

void InvitationUI::Close() {
    HallScreens::Close<InvitationAllUI>();
}

void InvitationSmallUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(show_button, [] { EVENT_DEFINE::INVITATION_OPEN_TIPS.Raise(); });
}

void InvitationSmallUI::OnStep() {
    BasicUIScreen::OnStep();
    DropOldInvitations();
}

void InvitationSmallUI::Refresh() {
    Object().SetActive(!All().empty());
    if (All().empty()) return;
    const InvitationView view = InvitationView::Of(All().front()).value_or(InvitationView());
    icon->SetData(view.inviter);
    invite_text->SetValue(view.mode == GameMode::raid ? view.room : TextOf(view.kind));
    invite_num->SetValue(Concat(All().size()));
}

}  // namespace game
