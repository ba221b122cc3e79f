#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "base/published.h"
#include "base/singleton.h"
#include "engine/core/callback.h"
#include "net/messages/chat_envelopes.h"
#include "net/messages/chat_records.h"
#include "net/server_connection.h"

namespace game {

// The connection to the chat server, and the channels that the player wants to hear. Whenever the server has
// answered on a new connection it is asked for all of them at once: who joins too early, or loses his
// connection for however long, needs to do nothing. Main thread only, unless it says otherwise.
class ChatSocketManager final : public tolvi::Singleton<ChatSocketManager>, public ServerConnection {
  public:
    explicit ChatSocketManager(Checks checks = Checks::OnItsThread, Clock now = SteadyMilliseconds);
    ~ChatSocketManager();

    // The project tells the server which game this is.
    void DoConnect(const std::string& host, int32_t port, std::string_view project_id);
    // Ends the connection, and forgets all channels and whatever has come from them.
    void QuitClear();
    // The server has answered, and knows of the channels. It drops what anybody says before that.
    bool IsConnected() const;

    // Once for each channel, until it is left.
    void JoinChannel(const std::vector<C2S_JoinChannelVO>& channels);
    void QuitChannel(const std::vector<std::string>& channel_ids);
    std::vector<std::string> Channels() const;

    // Answers whether there is a connection. The server tells everybody on the channel, the sender too.
    bool SendMessage(const C2S_SendMessageVO& message);

    // Hands over what has come since the last time, in its order: once in each fixed step.
    using Take = engine::Callback<void(const S2C_MessageChatVO&)>;
    void MainThreadUpdate(const Take& take);

  private:
    tolvi::ByteBuf Ping() const override;
    bool DoPressMessage(tolvi::ByteBuf message) override;
    int64_t StampTime() const override;
    void OnStable(const Endpoint&) override { DoConnectAllChannel(); }
    void OnReconnected() override;
    void OnNetworkTimeout() override;

    void DoConnectAllChannel();
    // If the server knows the others already. With the mutex held.
    void TellJoined(const std::vector<C2S_JoinChannelVO>& channels);
    void Tell(int32_t type, Payload change);
    tolvi::ByteBuf MessageToBytes(int32_t type, Payload data) const;

    tolvi::Published<std::string> project_id_{""};

    mutable std::mutex channels_mutex_;
    tolvi::OrderedMap<std::string, C2S_JoinChannelVO> channel_map_;
    int64_t told_connection_ = -1;

    std::mutex messages_mutex_;
    std::deque<S2C_MessageChatVO> message_queue_;
};

}  // namespace game
