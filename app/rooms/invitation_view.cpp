#include "app/rooms/invitation_view.h"

#include <algorithm>

#include "app/rooms/joining.h"
#include "app/rooms/rooms.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "engine/core/text.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"

namespace game {

namespace {

using engine::Concat;
namespace ask = C2S_MESSAGE_TYPE;

// ---- what is played there, by the records of the modes

template <class Manager>
void ShowLevel(InvitationView& view) {
    const auto* level = Manager::Instance().GetLevelInfo(view.level);
    if (!level) return;
    view.room = TextOf(level->name);
    view.seats = level->room_player_num;
}
void ShowGve(const S2C_InviteFriendJoinRoom&, InvitationView& view) {
    ShowLevel<LevelCampaignConfigManager>(view);
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(view.level);
    if (level) view.room = Concat(TextOf(level->chapters_name), ' ', view.room);
}
template <class Manager>
void ShowNamed(const auto& invitation, InvitationView& view) {
    ShowLevel<Manager>(view);
    view.room = Concat(TextOf(view.kind), ' ', invitation.room_info.room_name);
}
void ShowTower(const S2C_TowerInviteInfo& invitation, InvitationView& view) {
    const int32_t difficulty = invitation.room_info.difficulty;
    view.room = Concat(TextOf("SYSTEM_TIPS_822"), '-', TextOf(Concat("TOWER_LEVEL_0", difficulty)));
    view.seats = 2;
}
void ShowTowerBattle(const S2C_Tower2PInviteInfo&, InvitationView& view) {
    view.room = TextOf("SYSTEM_TIPS_822");
    view.seats = 2;
}
void ShowRaid(const S2C_RaidInviteJoinRoom& invitation, InvitationView& view) {
    const auto& room = invitation.room_info;
    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(room.phase, room.level, room.difficulty);
    if (!phase) return;
    view.room = TextOf(phase->phase_name);
    view.seats = phase->max_player_count;
}
void ShowDuel(const S2C_PVPInviteFriendJoinRoom& invitation, InvitationView& view) {
    view.mode = static_cast<GameMode>(invitation.mode);
    const bool is_friendly = view.mode == GameMode::pvp_1v1_friend;
    if (view.mode == GameMode::pvp_nvn) view.kind = "SYSTEM_TIPS_1005";
    if (is_friendly) view.kind = "SYSTEM_TIPS_702";
    view.room = TextOf(is_friendly ? "SYSTEM_TIPS_543" : view.kind);
}

// ---- the way there

template <auto request, auto skill>
void JoinWithSkill(const auto& invitation) {
    constexpr int32_t invited = 1;
    C2S_JoinRoom join{.room_id = invitation.room_info.room_id,
                      .pass_word = invitation.password,
                      .type = invited,
                      .player_skill_id = Store<PetCollection>().*skill,
                      .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index};
    if constexpr (requires { invitation.agree_flag; }) join.agree_flag = invitation.agree_flag;
    Server::Send(request, join);
}
template <auto request>
void JoinActivity(const auto& invitation) {
    Server::Send(request, {.room_id = invitation.room_info.room_id,
                           .password = invitation.password,
                           .activity_id = invitation.activity_id});
}
void JoinTower(const S2C_TowerInviteInfo& invitation) {
    Server::Send(ask::TOWER_JOIN_ROOM, {.int_value = invitation.room_info.room_id});
}
void JoinTowerBattle(const S2C_Tower2PInviteInfo& invitation) {
    Server::Send(ask::TOWER_BATTLE_CREATE_TEAM_ROOM,
                 {.archive_index = invitation.archive_index, .is_outer = true});
}
void JoinDuel(const S2C_PVPInviteFriendJoinRoom& invitation) {
    Join(static_cast<GameMode>(invitation.mode), invitation.room_id);
}
// The screens of raids choose heroes first, and then join.
void JoinNothing(const S2C_RaidInviteJoinRoom&) {}

// ---- all kinds, by INVITE_TYPE

const auto& PlayersOf(const auto& room) {
    if constexpr (requires { room.players; }) {
        return room.players;
    } else {
        return room.player_state_list;
    }
}
template <class Invitation>
void ShowPlayers(const Invitation& invitation, int32_t inviter, InvitationView& view) {
    if constexpr (requires { invitation.room_info; }) {
        const auto& room = invitation.room_info;
        const auto& players = PlayersOf(room);
        view.players = static_cast<int32_t>(players.size());
        if constexpr (requires { room.level; }) view.level = room.level;
        const auto found =
            std::ranges::find(players, inviter, [](const auto& player) { return player.session_id; });
        if (found != players.end()) view.inviter = CardOf(*found);
    } else {
        view.inviter = CardOf(invitation);
    }
}

struct InviteKind {
    GameMode mode;
    std::string_view name;
    bool (*show)(const InviteJoinRoomData& invitation, InvitationView& view);
    void (*join)(int64_t key);
};

template <auto dict, auto show, auto join>
constexpr InviteKind MakeKind(GameMode mode, std::string_view name) {
    return {mode, name,
            [](const InviteJoinRoomData& entry, InvitationView& view) {
                const auto* invitation = (Store<Invitations>().*dict).Find(entry.start_time);
                if (!invitation) return false;
                ShowPlayers(*invitation, entry.invite_session_id, view);
                show(*invitation, view);
                return true;
            },
            [](int64_t key) {
                if (const auto* invitation = (Store<Invitations>().*dict).Find(key)) join(*invitation);
            }};
}

template <class Manager>
constexpr auto of_level = [](const auto&, InvitationView& view) { ShowLevel<Manager>(view); };
template <class Manager>
constexpr auto of_name =
    [](const auto& invitation, InvitationView& view) { ShowNamed<Manager>(invitation, view); };
template <auto request, auto skill>
constexpr auto with_skill = [](const auto& invitation) { JoinWithSkill<request, skill>(invitation); };
template <auto request>
constexpr auto activity = [](const auto& invitation) { JoinActivity<request>(invitation); };

using Data = InvitationsData;
constexpr InviteKind kinds[] = {
    MakeKind<&Data::inviteGveDict, ShowGve, with_skill<ask::JOIN_ROOM, &PetCollection::gve_player_skill_id>>(
        GameMode::gve, "SYSTEM_TIPS_700"),
    MakeKind<&Data::inviteMGveDict, of_level<MGveLevelCampaignConfigManager>,
             with_skill<ask::MGVE_JOIN_ROOM, &PetCollection::mgve_player_skill_id>>(GameMode::mgve,
                                                                                    "SYSTEM_TIPS_701"),
    MakeKind<&Data::invitePvpDict, ShowDuel, JoinDuel>(GameMode::pvp_1v1, "SYSTEM_TIPS_59"),
    MakeKind<&Data::inviteTowerDict, ShowTower, JoinTower>(GameMode::tower, "TOWER_TIP_9"),
    MakeKind<&Data::inviteTowerBattleDict, ShowTowerBattle, JoinTowerBattle>(GameMode::tower, "TOWER_TIP_9"),
    MakeKind<&Data::inviteEndlessDict, of_level<EndlessLevelCampaignConfigManager>,
             with_skill<ask::ENDLESS_GVE_JOIN_ROOM, &PetCollection::endless_player_skill_id>>(
        GameMode::endless, "SYSTEM_TIPS_899"),
    MakeKind<&Data::inviteBSYZDict, of_name<BSYZLevelCampaignConfigManager>, activity<ask::BSYZ_JOIN_ROOM>>(
        GameMode::bsyz, "SYSTEM_TIPS_1042"),
    MakeKind<&Data::inviteRaidDict, ShowRaid, JoinNothing>(GameMode::raid, "SYSTEM_TIPS_1118"),
    MakeKind<&Data::inviteYLQYDict, of_name<YLQYLevelCampaignConfigManager>,
             activity<ask::YING_LING_JOIN_ROOM>>(GameMode::ylqy, "SYSTEM_TIPS_1213"),
};
const InviteKind& KindOf(const InviteJoinRoomData& invitation) {
    return kinds[static_cast<size_t>(invitation.type)];
}

}  // namespace

std::optional<InvitationView> InvitationView::Of(const InviteJoinRoomData& invitation) {
    const InviteKind& kind = KindOf(invitation);
    InvitationView view{.mode = kind.mode, .kind = kind.name};
    if (!kind.show(invitation, view)) return {};
    return view;
}

bool IsRefused(const InviteJoinRoomData& invitation) {
    const std::optional<InvitationView> view = InvitationView::Of(invitation);
    if (!view || IsStillDownloading(view->mode, view->level)) return true;
    // An invitation brings the password along.
    const RoomRules* rules = Rooms::RulesOf(view->mode);
    return !(rules && rules->opens_by_password) && IsRefused(view->mode, view->level);
}

void Join(const InviteJoinRoomData& invitation) {
    const InviteKind& kind = KindOf(invitation);
    LastAsked() = {};
    kind.join(invitation.start_time);
}

// Refuses an invitation; one that answers the player's own request in another way.
void Refuse(const InviteJoinRoomData& invitation) {
    Invitations& invitations = Store<Invitations>();
    const auto* endless = invitation.type == INVITE_TYPE::ENDLESS
                              ? invitations.inviteEndlessDict.Find(invitation.start_time)
                              : nullptr;
    if (endless && endless->agree_flag) {
        Server::Send(ask::ENDLESS_GVE_REFUSE_ROOM_INVITATION,
                     {.room_id = invitation.room_id, .invate_session_id = invitation.invite_session_id});
    } else {
        invitations.InviteSendRefuse(invitation.type, invitation.room_id, invitation.invite_session_id);
    }
}

}  // namespace game
