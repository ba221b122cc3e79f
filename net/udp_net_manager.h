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

#include "base/singleton.h"
#include "net/i_net_manager.h"
#include "net/server_connection.h"

namespace game {

// The connection to the game server. Messages are decoded on the network's thread and reach their handlers on
// the main thread, in their order:
//
//     UDPNetManager& net = UDPNetManager::Instance();
//     net.RegCallBack(S2C_MESSAGE_TYPE::GET_SERVER_LIST, Bind<&ServerList::Show>(this));
//     net.MustBeConnet(ip, port, [&](bool) { net.Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST); });
//
// How it is, it tells by the events of net/connection_events.h.
class UDPNetManager : public tolvi::Singleton<UDPNetManager>, public INetManager, public ServerConnection {
  public:
    explicit UDPNetManager(Checks checks = Checks::OnItsThread, Clock now = SteadyMilliseconds);
    ~UDPNetManager() override;

    // Closes what is open and connects to this server. The result comes once, on the main thread; after a
    // failure it goes on trying. When this server is connected already, nothing changes and the answer is
    // true.
    void DoConnect(const std::string& ip, int32_t port, Connected connected = {});
    // The same for who only cares for success, however many attempts it takes. The next call takes its place.
    void MustBeConnet(const std::string& ip, int32_t port, Connected connected);

    using INetManager::Send;
    // From any thread. Without a connection the request is dropped, and so is one that the server would not
    // understand.
    void SendById(int32_t type, Payload data) override;

    using INetManager::RegCallBack;
    using INetManager::UnRegCallBack;
    // From any thread; handlers run on the main thread, in the order of registration. One that was registered
    // twice is called twice, and has to be removed twice.
    void RegCallBack(int32_t type, const Handler& handler) override;
    void UnRegCallBack(int32_t type, const Handler& handler) override;
    // Called with each message before its handlers. What it answers lives until the last one has heard it.
    using Witness = std::function<std::shared_ptr<void>(const S2C_MessageVO& message)>;
    void SetWitness(Witness witness) { witness_ = std::move(witness); }
    // How many types of messages have handlers.
    size_t HandledTypes() const;
    // Calls the handlers of a message that comes from this machine.
    void LocalServerMessageInvoke(const S2C_MessageVO& message);

    // Messages that belong to scripts are handed on as they came, behind their header.
    using ScriptMessage = std::function<void(tolvi::ByteBuf message, int32_t type, int64_t server_time)>;
    void SetScriptHandler(ScriptMessage handler) { script_handler_ = std::move(handler); }

    // For whoever waits for an answer that may never come: note Moment() with the request, and ask with it
    // whether the server has had the time to answer. What was sent has to be there before a ping that the
    // server has answered, however busy the line is. Main thread only.
    int64_t Moment() const { return answered_pings_; }
    // The first one may have been on its way before the request.
    bool HasHadTime(int64_t since) const { return answered_pings_ >= since + 2; }

    // Once in each fixed step, of so many seconds.
    void MainThreadUpdate(double step);

    // The server's clock in ms since 1970; 0 before its first word.
    int64_t server_time() const { return server_time_; }
    // Of that clock, when the player's client last asked for something. Idle limits set it back.
    int64_t LastSendMessageTime() const { return last_send_message_time_; }
    void SetLastSendMessageTime(int64_t time) { last_send_message_time_ = time; }

  private:
    using Handlers = std::vector<Handler>;
    struct Waiting {
        Endpoint server;
        Connected connected;
    };
    struct ScriptEntry {
        int32_t type;
        int64_t server_time;
        tolvi::ByteBuf message;
    };

    tolvi::ByteBuf Ping() const override;
    bool DoPressMessage(tolvi::ByteBuf message) override;
    int64_t StampTime() const override { return server_time_; }
    void OnStable(const Endpoint& server) override;
    void OnRetry(int32_t attempt, int32_t most) override;
    void OnNetworkTimeout() override;
    void OnReconnected() override { mustbelocal(); }

    void mustbelocal();
    void Queue(int32_t type, int64_t server_time, tolvi::ByteBuf& message);
    void Call(const S2C_MessageVO& message);

    std::mutex waiting_mutex_;
    Waiting must_be_connected_;

    std::mutex messages_mutex_;
    std::deque<S2C_MessageVO> messages_;
    std::deque<ScriptEntry> script_messages_;

    mutable std::mutex handlers_mutex_;
    std::unordered_map<int32_t, std::shared_ptr<const Handlers>> handlers_;
    ScriptMessage script_handler_;
    Witness witness_;
    int64_t answered_pings_ = 0;

    std::atomic<int64_t> server_time_{0};
    std::atomic<int64_t> last_send_message_time_{0};
};

}  // namespace game
