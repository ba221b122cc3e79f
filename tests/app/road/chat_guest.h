#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "app/chat/chat_channels.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "net/chat_socket_manager.h"
#include "net/messages/chat.h"
#include "tests/support/guest.h"
#include "tools/local_server/chat/small_talk.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

// Another client's connection to the chat.
class ChatGuest {
  public:
    ChatGuest(LocalServer& server, const Guest& guest)
        : world(engine::Concat(DEFINE::CHAT_LOBBY_HORN_CHANNLE_ID(), SmallTalk::world,
                               ChatService::TicketFor(server.GetPlayers(), guest.id))),
          id_(guest.id) {
        chat_.NETWORK_TYPE = tolvi::NetWorkType::Tcp;
        chat_.JoinChannel({{.channel_id = ChatChannels::GetOtherChannelId(id_), .is_auto_release = 1},
                           {.channel_id = world}});
        chat_.DoConnect("127.0.0.1", server.Chat().Wire().Port(), DEFINE::CHAT_PROJECT_ID);
    }
    bool IsThere() {
        Listen();
        return chat_.IsConnected();
    }
    void Say(const std::string& channel, const std::string& text) {
        const ChatVO sender{
            .name = "ben", .session_id = id_, .channel_id = ChatChannels::GetOtherChannelId(id_)};
        chat_.SendMessage({.channel_id = channel,
                           .message = text,
                           .parameter = tolvi::JsonManager::JsonVoToString(sender),
                           .session_id = id_});
    }
    const std::vector<std::string>& Listen() {
        chat_.MainThreadUpdate([this](const S2C_MessageChatVO& message) {
            if (message.type != S2C_ChatMessageType::send_message) return;
            latest = message.GetData<S2C_SendMessageVO>();
            heard_.push_back(latest.message);
        });
        return heard_;
    }

    const std::string world;  // as he calls it
    S2C_SendMessageVO latest;

  private:
    const int32_t id_;
    ChatSocketManager chat_;
    std::vector<std::string> heard_;
};

// Whether the player sees such a line in the bar.
inline bool IsInChatBar(std::string_view text) {
    std::vector<std::string> lines;
    const auto add = [&](const auto& self, const engine::SceneObject& object) -> void {
        if (const auto* line = object.Get<ChatMainUIItem>(); line && line->Visible())
            lines.push_back(line->player_message->Value());
        for (int i = 0; i < object.ChildCount(); ++i) self(self, object.Child(i));
    };
    add(add, MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->Object());
    return std::ranges::any_of(lines, [&](const std::string& line) { return line.ends_with(text); });
}

}  // namespace game
