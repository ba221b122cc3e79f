#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "base/singleton.h"
#include "engine/core/bytes.h"
#include "engine/core/callback.h"

namespace tolvi {

class SocketInstance;

// Plain TCP connections, one for each server and port, that carry messages in both directions. Main thread
// only.
class SocketConnection : public Singleton<SocketConnection> {
  public:
    using ReceiveAction = engine::Callback<void(const engine::Bytes& message)>;
    enum class SocketDataType : uint8_t { NORMAL = 0, GZIP = 1 };

    // Answers the connection's id, at once: IsSocketConnect tells when it is there. Each message comes in a
    // frame of its own. When there already is such a connection, it stays as it is.
    std::string StartConnect(const std::string& server_ip, int32_t server_port, ReceiveAction receive_action);
    bool IsSocketConnect(const std::string& id) const;
    // Dropped while there is no connection.
    void Send(const std::string& id, engine::ByteView data, SocketDataType packing);
    // What has arrived by then is still delivered.
    void CloseConnect(const std::string& id);
    void CloseAll();

  private:
    std::map<std::string, std::shared_ptr<SocketInstance>> sockets_;
};

}  // namespace tolvi
