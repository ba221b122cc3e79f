#include "app/handlers/listener.h"

#include <string>

#include "net/udp_net_manager.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

void Listener::EndListening() {
    // What ends may listen anew.
    std::vector<std::function<void()>> ends;
    ends.swap(ends_);
    for (const std::function<void()>& end : ends) end();
}

void Listener::Listen(const engine::Ref<engine::Button>& button, const engine::Callback<void()>& handler) {
    BasicUIScreen::ButtonOnClickAddListener(button, handler);
    WhenItEnds([button, handler] { BasicUIScreen::ButtonOnClickRemoveListener(button, handler); });
}

void Listener::ListenTo(std::string_view event, const tolvi::detail::EventHandler& handler) {
    using tolvi::detail::EventBus;
    EventBus::Listen(event, handler);
    WhenItEnds([event = std::string(event), handler] { EventBus::Ignore(event, handler); });
}

void Listener::ListenTo(int32_t reply, const INetManager::Handler& handler) {
    UDPNetManager::Instance().RegCallBack(reply, handler);
    WhenItEnds([reply, handler] { UDPNetManager::Instance().UnRegCallBack(reply, handler); });
}

}  // namespace game
