#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace tolvi {

class ByteBuf;

// What a connection tells its owner, and what it has to know.
struct NetWorkHooks {
    // Every whole message, in order, on the network thread. If this throws, only that message is lost.
    std::function<void(ByteBuf message)> received;
    // Why there is no connection, or no longer one: at most once, on the network thread.
    std::function<void(const std::string& problem)> failed;
    // The server's clock in milliseconds, read by every Send.
    std::function<int64_t()> now;

    std::string name;                                               // in the log
    std::chrono::milliseconds patience = std::chrono::seconds(15);  // with everything that connecting takes
};

// One attempt to connect, and the connection that comes of it; the next attempt takes a new object. May be
// used from any thread, and never waits for the network. Ends at the latest when nobody holds it any more.
class NetWorkInstance {
  public:
    virtual ~NetWorkInstance() = default;

    // Call it once, with a name or an address. `done` runs once, on the main thread: with false also when it
    // was stopped meanwhile.
    virtual void Connect(const std::string& host, int32_t port, std::function<void(bool connected)> done) = 0;

    virtual bool IsRunning() const = 0;

    // A whole message, with room for its trailer. It is dropped while the connection isn't running.
    virtual void Send(ByteBuf content) = 0;

    // Once this has returned, the owner hears nothing more but the result of Connect. It waits while the
    // owner is being told something, so hold no lock that this takes. What was sent before still goes out.
    virtual void Stop() = 0;
};

// As server settings number them.
enum class NetWorkType : int32_t { Kcp = 0, WebSocket = 1, Tcp = 2 };

// None for any other number.
std::shared_ptr<NetWorkInstance> MakeNetWork(NetWorkType type, NetWorkHooks hooks);

}  // namespace tolvi
