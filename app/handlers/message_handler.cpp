#include "app/handlers/message_handler.h"

#include "net/i_net_manager.h"

namespace game {

namespace {

class Registered {
  public:
    explicit Registered(const MessageHandler& row) : row_(&row) {}

    void operator()(const S2C_MessageVO& message) const { Handle(*row_, message); }

  private:
    const MessageHandler* row_;
};

}  // namespace

void Handle(const MessageHandler& row, const S2C_MessageVO& message) {
    row.handle(message);
    if (!row.event.name.empty()) row.event.Raise();
}

void RegisterHandlers(INetManager& connection, std::span<const MessageHandler> handlers,
                      const engine::Referable& owner) {
    for (const MessageHandler& row : handlers) {
        MessageCallback::ForWhole handler = Registered(row);
        handler.Track(owner.Life());
        connection.RegCallBack(row.type, handler);
    }
}

}  // namespace game
