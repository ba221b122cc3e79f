#include "app/handlers/listener.h"

#include "net/udp_net_manager.h"

namespace game {

void Listener::EndListening() {
    // What ends may listen anew.
    std::vector<std::function<void()>> ends;
    ends.swap(ends_);
    for (const std::function<void()>& end : ends) end();
}

void Listener::ListenTo(int32_t reply, const INetManager::Handler& handler) {
    UDPNetManager::Instance().RegCallBack(reply, handler);
    WhenItEnds([reply, handler] { UDPNetManager::Instance().UnRegCallBack(reply, handler); });
}

}  // namespace game
