#include "app/chat/chat_states.h"

#include <utility>

#include "app/chat/chat_events.h"
#include "net/messages/guild.h"
#include "net/messages/heroes.h"

namespace game {

void RedpackStates::OnGetRedPackState(const S2C_RedPacketStateInfos& told) {
    Keep(told.infos, &S2C_RedPacketStateInfo::id);
    EVENT_DEFINE::REFRESH_REDPACK_STATE.Raise();
    EVENT_DEFINE::REFRESH_REDPACK_TAG.Raise();
}
void RedpackStates::Ask(std::vector<std::string> packets) const {
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_STATE, {.values = std::move(packets)});
}

void DispatchStates::OnGetDispatchState(const S2C_PlayerDispatchTaskStateInfoList& told) {
    Keep(told.list, &S2C_PlayerDispatchTaskStateInfo::uid);
    EVENT_DEFINE::REFRESH_DISPATCH_STATE.Raise();
}
void DispatchStates::Ask(std::vector<std::string> tasks) const {
    Server::Send(C2S_MESSAGE_TYPE::HERO_DISPATCH_STATE, {.values = std::move(tasks)});
}

}  // namespace game
