#include "app/handlers/message_handler.h"

#include "base/game_event_manager.h"
#include "net/i_net_manager.h"

namespace game {

namespace {

class Registered {
  public:
    explicit Registered(const MessageHandler& row) : row_(&row) {}

    void operator()(const S2C_MessageVO& message) const {
        row_->handle(message);
        if (!row_->event.empty()) tolvi::GameEventManager::Instance().DispatchEvent(row_->event);
    }

  private:
    const MessageHandler* row_;
};

}  // namespace

void RegisterHandlers(INetManager& connection, std::span<const MessageHandler> handlers,
                      const engine::Referable& owner) {
    for (const MessageHandler& row : handlers) {
        MessageCallback::ForWhole handler = Registered(row);
        handler.Track(owner.Life());
        connection.RegCallBack(row.type, handler);
    }
}

}  // namespace game
