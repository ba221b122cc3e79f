#include "app/feature.h"
#include "app/stores/people/invitations.h"
#include "app/stores/store.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"

namespace game {

namespace {

constexpr MessageHandler invitation_handlers[] = {
    On<S2C_MESSAGE_TYPE::INVITE_FRIEND_JOINROOM, &Invitations::UpdateInviteGveList>(),
    On<S2C_MESSAGE_TYPE::MGVE_INVITE_FRIEND_JOIN_ROOM, &Invitations::UpdateInviteMGveList>(),
    On<S2C_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM, &Invitations::UpdateInvitePvpList>(),
    On<S2C_MESSAGE_TYPE::TOWER_INVITE_FRIEND_JOIN_ROOM, &Invitations::UpdateInviteTowerTeamList>(),
    On<S2C_MESSAGE_TYPE::TOWER_INVITE_2P_ROOM, &Invitations::UpdateInviteTowerBattleList>(),
    On<S2C_MESSAGE_TYPE::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM, &Invitations::UpdateInviteEndlessList>(),
    On<S2C_MESSAGE_TYPE::ENDLESS_GVE_AGREE_APPLY_JOIN_ROOM, &Invitations::UpdateInviteEndlessList>(),
    On<S2C_MESSAGE_TYPE::BSYZ_INVITE, &Invitations::UpdateInviteBSYZList>(),
    On<S2C_MESSAGE_TYPE::YING_LING_INVITE, &Invitations::UpdateInviteYLQYList>(),
};

constexpr StoreRow invitation_stores[] = {StoreOf<Invitations, InvitationsData>()};

}  // namespace

namespace features {
extern const Feature invitations_store{.handlers = invitation_handlers, .stores = invitation_stores};
}

}  // namespace game
