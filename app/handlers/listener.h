#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/core/ref.h"
#include "net/i_net_manager.h"

namespace engine {
class Button;
}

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
    template <class Name, class... Parameters>
    void Listen(const tolvi::NamedEvent<Name, Parameters...>& event,
                const typename tolvi::NamedEvent<Name, Parameters...>::Handler& handler) {
        ListenTo(event.name, handler);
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

    // A click. Tutorials hear of it, too: BasicUIScreen::ButtonOnClickAddListener.
    void Listen(const engine::Ref<engine::Button>& button, const engine::Callback<void()>& handler);

    void WhenItEnds(std::function<void()> end) { ends_.push_back(std::move(end)); }
    void EndListening();

  private:
    void ListenTo(std::string_view event, const tolvi::detail::EventHandler& handler);
    void ListenTo(int32_t reply, const INetManager::Handler& handler);

    std::vector<std::function<void()>> ends_;
};

}  // namespace game
