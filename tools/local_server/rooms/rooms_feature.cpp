#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/chat.h"
#include "net/messages/items.h"
#include "net/messages/rooms.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/emojis/emoji_price.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/rooms/room_answers.h"

// Requests that are the same for the rooms and battles of all modes. Each mode answers its own requests.
namespace game {

Messages SetReady(const Asked& asked, const C2S_PlayerReady& wanted) {
    asked.service.rooms.SetReady(asked.player, wanted.is_ready);
    return {};
}
Messages HandRoomOver(const Asked& asked, const C2S_TransferRoomLeader& wanted) {
    Room* room = asked.service.rooms.Of(asked.player);
    const RoomMember* next = room ? room->Find(wanted.player_id) : nullptr;
    if (next && next->is_company)
        return {Refuse(S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE, refused::LeadsNoRoom)};
    asked.service.rooms.HandOver(asked.player, wanted.player_id);
    return {};
}

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A client tells its own as soon as it shows the room or the battle, and so learns those of the others.
template <auto told>
Messages ShareVoiceState(const Asked& asked, const C2S_ChangeVoiceState& wanted) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return {};
    room->Find(asked.player)->voice_state = wanted.state;
    asked.service.rooms.TellVoices(*room, told);
    return {};
}

Messages ChangeSites(const Asked& asked, const C2S_ChangeSites& wanted) {
    asked.service.rooms.ChangeSites(asked.player, wanted.from_site, wanted.to_site);
    return {};
}

Messages ComeBack(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    // He hadn't heard yet that its next battle begins.
    if (room->Find(asked.player)->stage == RoomMember::Stage::Loading)
        return {room->kind->start(asked.service, *room, asked.player)};
    asked.service.rooms.ComeBack(*room, asked.player);
    return {};
}
// Sent after a new login: leads the player into his battle, or else back into his room.
Messages StartAgain(const Asked& asked) {
    // His client may have signed in once more on its way into the hall.
    asked.service.LetIn(asked.connection);
    Room* room = asked.service.rooms.Of(asked.player);
    if (room && room->Find(asked.player)->IsInBattle())
        return {room->kind->start(asked.service, *room, asked.player)};
    if (room) asked.service.rooms.ComeBack(*room, asked.player);
    return {Say(answer::DO_NOT_NEED_RECONNCET_BATTLE)};
}

Messages TakeCommand(const Asked& asked, const C2S_SyncAction& sent) {
    if (!asked.service.IsLatest(asked.connection)) return {};
    BattleRelay& relay = asked.service.rooms.relay;
    relay.TakeChecks(asked.player, sent.verifys);
    const Price price = PriceOf(asked.service.tables, sent.action.cmds);
    const bool is_free = price.items.empty();
    if (!is_free && !price.IsPayableBy(asked.Self())) return {};
    if (!relay.Take(asked.player, sent.action.cmds) || is_free) return {};
    asked.players.Change(asked.player, [&](Player& player) { price.TakeFrom(player); });
    return {Say(answer::PACKAGE_BASE_SYNC, asked.Self().items)};
}
// Sends the frames that a client has missed. If the battle no longer exists, perhaps because the server was
// started anew, the client is told that it's over.
Messages TellMissingFrames(const Asked& asked, const C2S_FrameSupplement& missing) {
    if (!asked.service.rooms.relay.Plays(asked.player)) return {Say(answer::BATTLE_FINISH_REPLY)};
    if (!MayCatchUp(asked.service, asked.player)) return {};
    asked.service.rooms.relay.CatchUp(asked.player);
    return {Say(answer::BATTLE_FRAME_SUPPLEMENT,
                Packed(asked.service.rooms.relay.PlayedSince(asked.player, missing.start_frame)))};
}
Messages TakeChecks(const Asked& asked, const C2S_FrameVerifys& checks) {
    asked.service.rooms.relay.TakeChecks(asked.player, checks);
    return {};
}

constexpr ServerAnswer answers[] = {
    On<ask::PLAYER_READY, SetReady>(),
    On<ask::TRANSFER_ROOM_LEADER, HandRoomOver>(),
    On<ask::OBTAIN_ROOM_INFO, ComeBack>(),
    On<ask::IS_NEED_RECONNECT_BATTLE, StartAgain>(),
    On<ask::SYNC_PLAYER_ACTION, TakeCommand>(),
    On<ask::BATTLE_FRAME_SUPPLEMENT, TellMissingFrames>(),
    On<ask::FRAME_VERIFY, TakeChecks>(),
    On<ask::CHANGE_SITE, ChangeSites>(),
    On<ask::CHANGE_VOICE_STATE, ShareVoiceState<answer::SYNC_VOICE_STATES>>(),
    On<ask::CHANGE_VOICE_STATE_BATTLE, ShareVoiceState<answer::SYNC_VOICE_STATES_BATTLE>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature rooms{.answers = answers,
                                 .tick = [](GameService& service) { service.rooms.Tick(); }};
}

}  // namespace game
