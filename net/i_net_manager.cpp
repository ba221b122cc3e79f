#include "net/i_net_manager.h"

#include "net/messages/shared_records.h"

namespace game {

void INetManager::Send(Request<C2S_EmptyVO> request) {
    SendById(request, C2S_EmptyVO());
}

void INetManager::Send(Request<> request) {
    SendById(request, C2S_EmptyVO());
}

}  // namespace game
