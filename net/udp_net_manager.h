#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "base/singleton.h"
#include "net/i_net_manager.h"
#include "net/net_work_instance.h"

namespace tolvi {
class ThreadWorker;
}

namespace game {

// The connection to the game server, over whichever transport the server configuration names. While it's
// open, it asks every 1.5 s whether the server is there, and connects again when no answer comes. It tells by
// events:
//
//     "SOCKET_EVENT_NET_WORK_RECONNECT" (attempt, most attempts)   on its own thread
//     "SOCKET_EVENT_NET_WORK_ERROR" (text)                         the same, once it has given up
//     "SOCKET_SATBLE_CONNNETED" (host, port)                       on the network's thread: the server
//     answers
//
// Messages are decoded on the network's thread and reach their handlers on the main thread, in their order.
class UDPNetManager : public tolvi::Singleton<UDPNetManager>, public INetManager {
  public:
    enum class NET_CHECK_STEP : int32_t { NONE = 0, CHECK_PING = 1, CHECK_PONG = 2, RETRY = 3, FAILD = 4 };
    enum class Checks { OnItsThread, ByHand };  // by calls of NetWorkCheck
    using Connected = engine::Callback<void(bool connected)>;
    using Clock = int64_t (*)();  // ms of a clock that never goes back

    explicit UDPNetManager(Checks checks = Checks::OnItsThread, Clock now = SteadyMilliseconds);
    ~UDPNetManager() override;

    // How the server wants to be talked to, from its configuration.
    std::atomic<tolvi::NetWorkType> NETWORK_TYPE{tolvi::NetWorkType::Kcp};
    std::atomic<int64_t> PING_TIMEOUT_TIME{2000};  // ms

    // Closes what is open and connects to this server. The result comes once, on the main thread; after a
    // failure it goes on trying. When this server is connected already, nothing changes and the answer is
    // true.
    void DoConnect(const std::string& ip, int32_t port, Connected connected = {});
    // The same for who only cares for success, however many attempts it takes. Another call, or another
    // server, takes its place.
    void MustBeConnet(const std::string& ip, int32_t port, Connected connected);
    void CloseConnect();
    // The server has answered since the connection was made.
    bool IsConnected() const;

    // From any thread. Without a connection the request is dropped.
    void Send(int32_t type, Payload data) override;
    void Send(const C2S_Message_VO& message);

    // From any thread; handlers run on the main thread, in the order of registration. One that was registered
    // twice is called twice, and has to be removed twice.
    void RegCallBack(int32_t type, const Handler& handler) override;
    void UnRegCallBack(int32_t type, const Handler& handler) override;
    // Calls the handlers of a message that comes from this machine.
    void LocalServerMessageInvoke(const S2C_MessageVO& message);

    // Messages that belong to scripts are handed on as they came, behind their header.
    using ScriptMessage = std::function<void(tolvi::ByteBuf message, int32_t type, int64_t server_time)>;
    void SetScriptHandler(ScriptMessage handler) { script_handler_ = std::move(handler); }
    static bool IsForScripts(int32_t type) { return type > 39999 && type / 10000 % 10 == 4; }

    // Once in each fixed step, of so many seconds.
    void MainThreadUpdate(double step);

    // The server's clock in ms since 1970; 0 before its first word.
    int64_t server_time() const { return server_time_; }
    // Of that clock, when the player's client last asked for something. Idle limits set it back.
    int64_t LastSendMessageTime() const { return last_send_message_time_; }
    void SetLastSendMessageTime(int64_t time) { last_send_message_time_ = time; }
    // Of the latest answer, in ms.
    int32_t net_lag_time() const { return net_lag_time_; }
    NET_CHECK_STEP network_check_state() const;

    // One look at the connection.
    void NetWorkCheck();

    static int64_t SteadyMilliseconds();

  private:
    static constexpr int64_t PING_INTERVAL_TIME = 1500;   // ms after the last answer
    static constexpr int64_t RETRY_INTERVAL_TIME = 2000;  // ms between attempts
    static constexpr int32_t RETRY_LIMIT = 100;

    using Network = std::shared_ptr<tolvi::NetWorkInstance>;
    using Handlers = std::vector<Handler>;
    struct Endpoint {
        std::string ip;
        int32_t port = 0;
        bool operator==(const Endpoint&) const = default;
    };
    struct Waiting {
        Endpoint endpoint;
        Connected connected;
    };
    struct ScriptEntry {
        int32_t type;
        int64_t server_time;
        tolvi::ByteBuf message;
    };

    void ConnectNetwork(Connected connected);
    void TellWaiting();
    void OnConnectEnd(const Network& network, const Endpoint& endpoint, bool success,
                      const Connected& connected);
    void ReConnect();
    void SendPing();
    void GiveUp();
    Network Current() const;

    // On the network's thread. Each connection has a number, so that none speaks for the next.
    void DoPressMessage(int64_t number, tolvi::ByteBuf message);
    void OnPong(int64_t number);
    void Queue(int32_t type, int64_t server_time, tolvi::ByteBuf& message);

    void Call(const S2C_MessageVO& message);

    const Clock now_;
    std::shared_ptr<tolvi::ThreadWorker> worker_;

    mutable std::mutex mutex_;  // never held during a call of others
    Network network_;
    int64_t network_number_ = 0;
    Endpoint endpoint_;
    NET_CHECK_STEP step_ = NET_CHECK_STEP::NONE;
    bool armed_ = false;     // somebody wants this connection, and no attempt is going on
    bool answered_ = false;  // the server, since the connection was made
    bool need_load_cache_ = false;
    int32_t retry_time_ = RETRY_LIMIT;  // attempts left
    int64_t last_network_check_time_ = 0;
    int64_t last_send_ping_time_ = 0;
    int64_t last_retry_time_ = -RETRY_INTERVAL_TIME;
    Waiting must_be_connected_;

    std::mutex messages_mutex_;
    std::deque<S2C_MessageVO> messages_;
    std::deque<ScriptEntry> script_messages_;

    mutable std::mutex handlers_mutex_;
    std::unordered_map<int32_t, std::shared_ptr<const Handlers>> handlers_;
    ScriptMessage script_handler_;

    std::atomic<int64_t> server_time_{0};
    std::atomic<int64_t> last_send_message_time_{0};
    std::atomic<int32_t> net_lag_time_{0};
};

}  // namespace game
