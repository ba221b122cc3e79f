#include "app/stores/people/invitations.h"

#include "app/stores/people/people_events.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"

namespace game {

namespace {

constexpr int64_t lifetime = 10'000;  // ms

void RaiseChange() {
    EVENT_DEFINE::INVITATION_REFRESH_JOINROOM_DATA.Raise();
}

// The records have several names for who invites, and where to.
template <class Invitation>
int32_t InviterOf(const Invitation& invitation) {
    if constexpr (requires { invitation.invite_session_id; }) {
        return invitation.invite_session_id;
    } else if constexpr (requires { invitation.invate_session_id; }) {
        return invitation.invate_session_id;
    } else {
        return invitation.session_id;
    }
}
template <class Invitation>
int32_t RoomOf(const Invitation& invitation) {
    if constexpr (requires { invitation.room_info; }) {
        return invitation.room_info.room_id;
    } else {
        return invitation.room_id;
    }
}

template <auto Dict>
void Remove(InvitationsData& data, int64_t key) {
    (data.*Dict).Remove(key);
}
// By INVITE_TYPE.
constexpr void (*remove_from[])(InvitationsData& data, int64_t key) = {
    Remove<&InvitationsData::inviteGveDict>,         Remove<&InvitationsData::inviteMGveDict>,
    Remove<&InvitationsData::invitePvpDict>,         Remove<&InvitationsData::inviteTowerDict>,
    Remove<&InvitationsData::inviteTowerBattleDict>, Remove<&InvitationsData::inviteEndlessDict>,
    Remove<&InvitationsData::inviteBSYZDict>,        Remove<&InvitationsData::inviteRaidDict>,
    Remove<&InvitationsData::inviteYLQYDict>,
};

}  // namespace

template <class Invitation>
void Invitations::Keep(INVITE_TYPE type, InviteDict<Invitation>& dict, const Invitation& invitation) {
    constexpr size_t most = 100;  // that wait for an answer: nobody could read them
    // Whoever asks once more would take the refusal of his earlier invitation for the answer to this one.
    Forget(type, RoomOf(invitation), InviterOf(invitation));
    ClearInviteTimeOut();
    if (inviteAllList.size() >= most) return;
    // Several may come at once, also of several kinds, and each needs a key of its own.
    int64_t key = Server::Now();
    while (std::ranges::count(inviteAllList, key, &InviteJoinRoomData::start_time) > 0) ++key;
    dict.Add(key, invitation);
    inviteAllList.push_back({InviterOf(invitation), RoomOf(invitation), type, key, key + lifetime});
    RaiseChange();
}

void Invitations::UpdateInviteGveList(const S2C_InviteFriendJoinRoom& invitation) {
    // Levels of the prologue are for those who still play it.
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(invitation.room_info.level);
    if (Is(level, GVELevelType::PROLOGUE) && !Store<CampaignProgress>().IsHasPrologue())
        return void(ClearInviteTimeOut());
    Keep(INVITE_TYPE::GVE, inviteGveDict, invitation);
}
void Invitations::UpdateInviteMGveList(const S2C_InviteFriendJoinRoom& invitation) {
    Keep(INVITE_TYPE::MGVE, inviteMGveDict, invitation);
}
void Invitations::UpdateInvitePvpList(const S2C_PVPInviteFriendJoinRoom& invitation) {
    Keep(INVITE_TYPE::PVP, invitePvpDict, invitation);
}
void Invitations::UpdateInviteTowerTeamList(const S2C_TowerInviteInfo& invitation) {
    Keep(INVITE_TYPE::TOWER, inviteTowerDict, invitation);
}
void Invitations::UpdateInviteTowerBattleList(const S2C_Tower2PInviteInfo& invitation) {
    Keep(INVITE_TYPE::TOWER_BATTLE_EVENT, inviteTowerBattleDict, invitation);
}
void Invitations::UpdateInviteEndlessList(const S2C_EndlessGVEInviteFriendJoinRoom& invitation) {
    Keep(INVITE_TYPE::ENDLESS, inviteEndlessDict, invitation);
}
void Invitations::UpdateInviteBSYZList(const S2C_WinOrDieInviteInfo& invitation) {
    Keep(INVITE_TYPE::BSYZ, inviteBSYZDict, invitation);
}
void Invitations::UpdateInviteRaidList(const S2C_RaidInviteJoinRoom& invitation) {
    Keep(INVITE_TYPE::RAID, inviteRaidDict, invitation);
}
void Invitations::UpdateInviteYLQYList(const S2C_YingLingInviteInfo& invitation) {
    Keep(INVITE_TYPE::YLQY, inviteYLQYDict, invitation);
}

bool Invitations::ClearInviteTimeOut() {
    const int64_t now = Server::Now();
    const size_t count = inviteAllList.size();
    std::erase_if(inviteAllList, [&](const InviteJoinRoomData& invitation) {
        if (now < invitation.end_time) return false;
        InviteSendRefuse(invitation.type, invitation.room_id, invitation.invite_session_id);
        ClearInviteData(invitation.type, invitation.start_time);
        return true;
    });
    return inviteAllList.size() < count;
}

void Invitations::InviteSendRefuse(INVITE_TYPE type, int32_t room_id, int32_t session_id) const {
    if (type == INVITE_TYPE::PVP) {
        Server::Send(C2S_MESSAGE_TYPE::PVP_REFUSE_INVITE_JOINROOM,
                     C2S_PVPRefuseInviteJoinRoom{.room_id = room_id, .invate_session_id = session_id});
        return;
    }
    Server::Send(type == INVITE_TYPE::MGVE ? C2S_MESSAGE_TYPE::MGVE_REFUSE_INVITE_JOIN_ROOM
                                           : C2S_MESSAGE_TYPE::REFUSE_INVITE_JOINROOM,
                 C2S_RefuseInviteJoinRoom{.room_id = room_id, .invate_session_id = session_id});
}

void Invitations::ClearInviteData(INVITE_TYPE type, int64_t key) {
    const size_t row = static_cast<size_t>(type);
    if (row < std::size(remove_from)) remove_from[row](*this, key);
}

void Invitations::ClearInviteList(INVITE_TYPE type, int32_t room_id, int32_t session_id) {
    if (inviteAllList.empty()) return;
    Forget(type, room_id, session_id);
    RaiseChange();
}

void Invitations::Forget(INVITE_TYPE type, int32_t room_id, int32_t session_id) {
    const auto found = std::ranges::find_if(inviteAllList, [&](const InviteJoinRoomData& invitation) {
        return invitation.type == type && invitation.room_id == room_id &&
               invitation.invite_session_id == session_id;
    });
    if (found == inviteAllList.end()) return;
    ClearInviteData(type, found->start_time);
    inviteAllList.erase(found);
}

void Invitations::ClearInviteAll() {
    const bool is_in_room = isJoinAnyRoom;
    static_cast<InvitationsData&>(*this) = {};
    isJoinAnyRoom = is_in_room;
}

}  // namespace game
