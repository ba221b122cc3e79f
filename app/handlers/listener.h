#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/game_event_manager.h"
#include "net/i_net_manager.h"

namespace game {

// Base of what listens for a while, as a screen does while it's shown and a state while it lasts: all that it
// has begun to hear ends with EndListening. Main thread only.
class Listener {
  public:
    // A copy listens to nothing.
    Listener(const Listener&) {}
    Listener& operator=(const Listener&) = delete;

  protected:
    Listener() = default;
    ~Listener() { EndListening(); }

    // An event of the bus.
    template <class... Args>
    void Listen(std::string_view event, const engine::Callback<void(Args...)>& handler) {
        tolvi::GameEventManager::Instance().RegisterEvent(event, handler);
        WhenItEnds([event = std::string(event), handler] {
            tolvi::GameEventManager::Instance().UnRegisterEvent(event, handler);
        });
    }
    // A message of the game server, of which most need only the record, or to know that it has come:
    //     Listen(S2C_MESSAGE_TYPE::MAIL_GET_ALL, Bind<&MailUI::Fill>(this));
    //     void Fill(const S2C_MailList& mails);
    template <class... Records, Hears<Records...> Handle>
    void Listen(Reply<Records...> reply, const Handle& handler) {
        ListenTo(reply, {reply, handler});
    }
    // Its whole, for whoever wants to know when it was sent.
    void Listen(int32_t reply, const INetManager::Handler& handler) { ListenTo(reply, handler); }

    void WhenItEnds(std::function<void()> end) { ends_.push_back(std::move(end)); }
    void EndListening();

  private:
    void ListenTo(int32_t reply, const INetManager::Handler& handler);

    std::vector<std::function<void()>> ends_;
};

}  // namespace game
