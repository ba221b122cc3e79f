// Answers and events of red packets that count for the whole game.
#include <string>
#include <utility>

#include "app/chat/chat_events.h"
#include "app/chat/chat_states.h"
#include "app/feature.h"
#include "app/services/notice_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/notice_events.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "net/messages/guild.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/red_packets/red_packet_events.h"
#include "ui/guild/red_packets/red_packet_popup.h"

namespace game {

namespace {

void Keep(const S2C_RedPacketInfo& packet) {
    Store<Guild>().RefreshRadPackInfo(packet);
    EVENT_DEFINE::GUILD_REFRESH_REDPACK_CHANGE.Raise();
}
// The chat hears when others have emptied one.
void CloseEmptyOnes() {
    bool is_news = false;
    for (S2C_RedPacketSimpleInfo& packet : Store<Guild>().guild_RedPackList) {
        const S2C_RedPacketStateInfo* heard = RedpackStates::Instance().Find(packet.id);
        if (heard && !RedpackStates::IsOpen(*heard))
            is_news |= std::exchange(packet.state, heard->state) != heard->state;
    }
    if (is_news) EVENT_DEFINE::GUILD_REFRESH_REDPACK_CHANGE.Raise();
}

// The player has touched a red packet in the chat: he gets his share, or sees who was faster.
void RespGetRedPacketData(const S2C_RedPacketSimpleInfo& packet) {
    if (packet.state != static_cast<int32_t>(REDPACK_STATE::CANGET))
        return Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_RECEIVE_LIST, {.str_value = packet.id});
    if (packet.exclusive && !packet.is_exclusive_target_player) return UIUtils::ShowTip("SYSTEM_TIPS_747");
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_RECEIVE, {.str_value = packet.id});
}

// If the player has opened it in the pop-up's list, that shows the result by itself.
void RespGetRedPacketOpen(const S2C_RedPacketInfo& packet) {
    Keep(packet);
    const Widget<GuildRedPackPopUI> popup = HallScreens::Held<GuildRedPackPopUI>();
    if (popup.Active() && popup->IsPage(REDPACKPOP_PAGE::LIST)) return;
    GuildRedPackPopUI::GuildRedPackPopShowOpen(packet);
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_LIST);
}
void RespGetRedPacketLook(const S2C_RedPacketInfo& packet) {
    Keep(packet);
    GuildRedPackPopUI::GuildRedPackPopShowLook(packet);
}

// Tells all players of the server when a guild gives something away.
void SendRedPacketSystemNote(const S2C_RedPacketSystemNote& note) {
    const std::string jade = RedPacketTexts::Jade(note.red_packet_config_id);
    EVENT_DEFINE::SEND_NOTE_MESSAGE_ANY.Raise(
        TextOf("SYSTEM_TIPS_750",
               {PlayerNameText(note.guild_name, 0), PlayerNameText(note.player_name, 0), jade}),
        NoteType::RED_PACKET);
}

// Buttons that wait for an answer unlock by themselves.
void OpenRedPacketErrorUI(const S2C_Lobby_Error& error) {
    UIUtils::ShowRefusal(error);
}

// ---- they come by themselves

// Asks for red packets that have come while the player was away, and for those that the chat has announced.
// That may happen before he is in the hall and his guild is known.
void AskForNewOnes() {
    const Guild& guild = Store<Guild>();
    const bool has_all = guild.are_red_packets_known && guild.newredpacklist.empty();
    if (!has_all && guild.HasGuild() && MainSceneCanvasUI::Instance())
        Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_LIST);
}
void AskAnew() {
    Store<Guild>().are_red_packets_known = false;
    AskForNewOnes();
}
void HasNewRedPack(const std::string& packet) {
    Store<Guild>().newredpacklist.push_back(packet);
    AskForNewOnes();
}
void UpdateRedPacketList(const S2C_RedPacketSimpleInfos& packets) {
    Guild& guild = Store<Guild>();
    guild.SetRedPackList(packets);
    const bool has_new = !std::exchange(guild.newredpacklist, {}).empty();
    (has_new ? EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW : EVENT_DEFINE::GUILD_REDPACK_REFRESH).Raise();
}

void OnCloseGuildRedPackPop() {
    GuildRedPackPopUI::CloseGuildRedPackPopUI();
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::RED_PACKET_LIST, UpdateRedPacketList>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE, RespGetRedPacketOpen>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE_LIST, RespGetRedPacketLook>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_TOCAO, Keep>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_SINGLE_INFO, RespGetRedPacketData>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_SYSTEM_NOTE, SendRedPacketSystemNote>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_PREORDER_ERROR, OpenRedPacketErrorUI>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_LIST_ERROR, OpenRedPacketErrorUI>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE_ERROR, OpenRedPacketErrorUI>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE_LIST_ERROR, OpenRedPacketErrorUI>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_TOCAO_ERROR, OpenRedPacketErrorUI>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_SINGLE_INFO_ERROR, OpenRedPacketErrorUI>(),
};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::REFRESH_REDPACK_STATE, CloseEmptyOnes>(),
    When<EVENT_DEFINE::GUILD_NEW_REDPACK, HasNewRedPack>(),
    When<EVENT_DEFINE::RECONNECT_SUCCESS, AskAnew>(),
    When<EVENT_DEFINE::UPDATE_GUILD_INFO, AskForNewOnes>(),
    // The button to the guild is marked while one waits.
    When<EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW, RedDotManager::LookAgain>(),
    When<EVENT_DEFINE::GUILD_REDPACK_REFRESH, RedDotManager::LookAgain>(),
    When<EVENT_DEFINE::GUILD_REFRESH_REDPACK_CHANGE, RedDotManager::LookAgain>(),
    When<EVENT_DEFINE::GUILD_REDPACK_POPUI_MAINCLOSE, OnCloseGuildRedPackPop>(),
};
constexpr HallScreenRow screens[] = {
    HallScreen<GuildRedPackPopUI>("mainui/gong_hui_hong_bao_quanping", "guildRedPackPopUIRoot"),
};

}  // namespace

namespace features {
extern const Feature red_packets{.screens = screens, .handlers = handlers, .events = events};
}

}  // namespace game
