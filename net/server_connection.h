#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "base/serialization/byte_buf.h"
#include "engine/core/callback.h"
#include "net/net_work_instance.h"

namespace tolvi {
class ThreadWorker;
}

namespace game {

// Keeps up the connection to one server, over whichever transport. It asks every 1.5 s whether the server is
// there, and connects again when no answer comes. What is said through it is up to the class that derives
// from it: the game server and the chat server have one each. From any thread.
class ServerConnection : public engine::Referable {
  public:
    enum class NET_CHECK_STEP : int32_t { NONE = 0, CHECK_PING = 1, CHECK_PONG = 2, RETRY = 3, FAILD = 4 };
    enum class Checks { OnItsThread, ByHand };  // by calls of NetWorkCheck
    using Connected = engine::Callback<void(bool connected)>;
    using Clock = int64_t (*)();  // ms of a clock that never goes back

    // How the server wants to be talked to, from its configuration.
    std::atomic<tolvi::NetWorkType> NETWORK_TYPE{tolvi::NetWorkType::Kcp};
    std::atomic<int64_t> PING_TIMEOUT_TIME{2000};  // ms

    void CloseConnect();
    // The server has answered since the connection was made.
    bool IsConnected() const;
    // Each connection has a number of its own, also one that is still being made.
    int64_t ConnectionNumber() const;
    // Nothing has ended or replaced this one, as far as is known here.
    bool IsOpen(int64_t connection_number) const;
    // Somebody has asked for a connection and not closed it since, so it's there or being made.
    bool IsWanted() const;

    NET_CHECK_STEP network_check_state() const;
    // Of the latest answer, in ms.
    int32_t net_lag_time() const { return net_lag_time_; }

    // One look at the connection.
    void NetWorkCheck();

    static int64_t SteadyMilliseconds();

  protected:
    struct Endpoint {
        std::string ip;
        int32_t port = 0;
        bool operator==(const Endpoint&) const = default;
    };

    // The name is for the log: "GAME SERVER".
    ServerConnection(std::string_view name, Clock now) : name_(name), now_(now) {}
    ~ServerConnection() = default;
    // Whoever derives calls one when it is whole, and the other before it is no longer.
    void StartChecks(std::string_view thread_name);
    void End();

    // Closes what is open and connects to this server. The result comes once, on the main thread. After a
    // failure it goes on trying.
    void Connect(const Endpoint& server, Connected connected);
    // Without a connection it is dropped. Answers whether there is one.
    bool Send(tolvi::ByteBuf message);
    // The one asked for last.
    Endpoint Server() const;

    // What to ask the server, and whether a message is its answer. Messages come in order, on the network's
    // thread. One that throws is lost, and nothing else.
    virtual tolvi::ByteBuf Ping() const = 0;
    virtual bool DoPressMessage(tolvi::ByteBuf message) = 0;
    // What the game server's clock says, in ms: it stamps all that is sent.
    virtual int64_t StampTime() const = 0;

    // The first answer of each connection, on the network's thread.
    virtual void OnStable(const Endpoint&) {}
    // Before each new attempt, and after the last one, on the thread of the checks.
    virtual void OnRetry(int32_t /*attempt*/, int32_t /*most*/) {}
    virtual void OnNetworkTimeout() {}
    // On the main thread.
    virtual void OnReconnected() {}

  private:
    static constexpr int64_t PING_INTERVAL_TIME = 1500;   // ms after the last answer
    static constexpr int64_t RETRY_INTERVAL_TIME = 2000;  // ms between attempts
    static constexpr int32_t RETRY_LIMIT = 100;

    using Network = std::shared_ptr<tolvi::NetWorkInstance>;
    using Lock = std::unique_lock<std::mutex>;

    // ConnectNetwork, Replace and ReConnect let go of the lock: it is never held during a call of others.
    void ConnectNetwork(Lock lock, Connected connected);
    void Replace(Lock lock, Network network);
    void ReConnect(Lock lock);

    Network MakeNetwork(int64_t number);
    bool TakeResult(int64_t number, bool success);
    void OnPong(int64_t number);

    const std::string name_;
    const Clock now_;
    std::shared_ptr<tolvi::ThreadWorker> worker_;

    mutable std::mutex mutex_;
    Network network_;
    // Rises with every attempt and every close, so that no connection speaks for another.
    int64_t number_ = 0;
    Endpoint server_;
    NET_CHECK_STEP step_ = NET_CHECK_STEP::NONE;
    bool wanted_ = false;
    bool armed_ = false;      // somebody wants this connection, and no attempt is going on
    bool answered_ = false;   // the server, since the connection was made
    int32_t retry_time_ = 0;  // attempts left
    int64_t last_network_check_time_ = 0;
    int64_t last_send_ping_time_ = 0;
    int64_t last_moved_time_ = 0;  // since then
    int64_t last_retry_time_ = -RETRY_INTERVAL_TIME;

    std::atomic<int32_t> net_lag_time_{0};
};

}  // namespace game
