#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/endless_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/raid_room_records.h"
#include "net/messages/rooms_records.h"
#include "net/messages/tower_records.h"
#include "net/messages/win_or_die_records.h"

namespace game {

enum class INVITE_TYPE : int32_t {
    GVE = 0,
    MGVE = 1,
    PVP = 2,
    TOWER = 3,
    TOWER_BATTLE_EVENT = 4,
    ENDLESS = 5,
    BSYZ = 6,
    RAID = 7,
    YLQY = 8,
};

struct InviteJoinRoomData {
    int32_t invite_session_id = 0;
    int32_t room_id = 0;
    INVITE_TYPE type = INVITE_TYPE::GVE;
    int64_t start_time = 0;  // when it came, in ms of server time: its key in the map of its type
    int64_t end_time = 0;
};

template <class Invitation>
using InviteDict = tolvi::OrderedMap<int64_t, Invitation>;

struct InvitationsData {
    InviteDict<S2C_InviteFriendJoinRoom> inviteGveDict;
    InviteDict<S2C_InviteFriendJoinRoom> inviteMGveDict;
    InviteDict<S2C_PVPInviteFriendJoinRoom> invitePvpDict;
    InviteDict<S2C_TowerInviteInfo> inviteTowerDict;
    InviteDict<S2C_Tower2PInviteInfo> inviteTowerBattleDict;
    InviteDict<S2C_EndlessGVEInviteFriendJoinRoom> inviteEndlessDict;
    InviteDict<S2C_WinOrDieInviteInfo> inviteBSYZDict;
    InviteDict<S2C_RaidInviteJoinRoom> inviteRaidDict;
    InviteDict<S2C_YingLingInviteInfo> inviteYLQYDict;
    std::vector<InviteJoinRoomData> inviteAllList;  // of all types, as they came
    bool isJoinAnyRoom = false;
};

// Invitations to rooms. Each waits ten seconds for the player, and is refused when
// the next one comes, or as soon as he sees it.
class Invitations : public InvitationsData {
  public:
    void UpdateInviteGveList(const S2C_InviteFriendJoinRoom& invitation);
    void UpdateInviteMGveList(const S2C_InviteFriendJoinRoom& invitation);
    void UpdateInvitePvpList(const S2C_PVPInviteFriendJoinRoom& invitation);
    void UpdateInviteTowerTeamList(const S2C_TowerInviteInfo& invitation);
    void UpdateInviteTowerBattleList(const S2C_Tower2PInviteInfo& invitation);
    void UpdateInviteEndlessList(const S2C_EndlessGVEInviteFriendJoinRoom& invitation);
    void UpdateInviteBSYZList(const S2C_WinOrDieInviteInfo& invitation);
    void UpdateInviteRaidList(const S2C_RaidInviteJoinRoom& invitation);
    void UpdateInviteYLQYList(const S2C_YingLingInviteInfo& invitation);

    // Refuses those whose time is over. Answers whether there were any.
    bool ClearInviteTimeOut();
    void InviteSendRefuse(INVITE_TYPE type, int32_t room_id, int32_t session_id) const;
    void ClearInviteData(INVITE_TYPE type, int64_t key);
    // Once the player has answered.
    void ClearInviteList(INVITE_TYPE type, int32_t room_id, int32_t session_id);
    void ClearInviteAll();

    bool isCanClear = true;
    std::vector<std::string> nonClearList;

  private:
    void Forget(INVITE_TYPE type, int32_t room_id, int32_t session_id);
    template <class Invitation>
    void Keep(INVITE_TYPE type, InviteDict<Invitation>& dict, const Invitation& invitation);
};

}  // namespace game
