// For --screen: the chat, in the hall and in a battle.
#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/rooms/room_states.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "config/constants/define.h"
#include "ui/chat/chat_battle_bg_ui.h"
#include "ui/chat/chat_calls_ui.h"
#include "ui/chat/chat_ui.h"

namespace game {

namespace {

ChatVO Sender(int32_t id, const char* name, const char* face, CHAT_MESSAGE_TYPE kind) {
    return {.name = name,
            .session_id = id,
            .chat_message_type = static_cast<int32_t>(kind),
            .parameter = "empty",
            .image = {.image_type = 1, .imageurl = face}};
}
ChatLine Line(const ChatVO& sender, const char* text, int32_t seconds_ago) {
    ChatLine line;
    ChatMessageVO& said = line.Create();
    said.message = text;
    said.server_time = static_cast<int32_t>(Server::Now() / 1000) - seconds_ago;
    said.session_id = sender.session_id;
    said.chat_vo.Create() = sender;
    return line;
}

// A line of each kind.
void ShowLines(ChatUI& window) {
    using enum CHAT_MESSAGE_TYPE;
    constexpr int32_t fairy = 90001, barbarian = 90002, deer = 90003, archer = 90005;
    constexpr int32_t room = 7;
    const UserCurrentDBVO& self = Store<UserCurrentDBVO>();
    ChatDataManager& chats = ChatDataManager::Instance();

    ChatVO horn = Sender(fairy, "青衫客", "avatar/centaur", NORMAL);
    horn.is_trumpet = true;
    ChatVO titled = Sender(deer, "小满", "avatar/deer", NORMAL);
    titled.ornament_map.Add(OrnamentKind::title, 401101);
    ChatVO system;
    system.parameter = DEFINE::SYSTEM;
    ChatVO caller = Sender(barbarian, "陆沉舟", "avatar/barbarian", GAME_INVATE);
    caller.room_info.Create() = {
        .room_id = room, .level = 4, .game_mode = static_cast<int32_t>(RecordChatGameMode::gve)};
    ChatVO packet = Sender(fairy, "晚舟", "avatar/fairy", REDPACK);
    packet.redpack_info.Create().redpack_id = "1";
    ChatVO emoji = Sender(archer, "绯儿", "avatar/archer", EMOJI);
    emoji.parameter = "putong_thumb-up";
    const ChatVO own = Sender(self.session_id, self.name.c_str(), "avatar/fairy", NORMAL);
    const ChatLine lines[] = {
        Line(system, "服务器将在今晚更新，记得先把体力用完。", 900),
        Line(packet, "大家辛苦了", 800),
        Line(emoji, "EMOJI_1400002_NAME", 700),
        Line(horn, "长夜灯公会招人，每晚八点一起远征，新人有人带", 600),
        Line(titled, "雾岭关最后一波总漏怪，谁有办法？", 500),
        Line(own, "弯道放冰瞳减速，出口站赤翎，稳过", 400),
        Line(caller, "还差一位，快来。", 300),
        Line(Sender(archer, "绯儿", "avatar/archer", RECORD_CHAT), "6", 200),
    };
    for (const ChatLine& line : lines) chats.AddCommonMessageData(ChatList::World, line);
    chats.AddCommonMessageData(ChatList::CallUp, lines[6]);
    RoomStates::Instance().OnGetRoomState({.infos = {{.room_id = room,
                                                      .current_player_count = 3,
                                                      .max_player_count = 4,
                                                      .rank_level_lower_limit = -1}}});
    RedpackStates::Instance().OnGetRedPackState({.infos = {{.id = "1", .state = 1}}});

    const auto make_friend = [](int32_t id, const char* name, const char* face, int32_t state) {
        return S2C_FriendVO{
            .pannel = {.session_id = id, .name = name, .image = {.image_type = 1, .imageurl = face}},
            .state = state};
    };
    Store<Friends>().SetFriends({.friend_list = {make_friend(fairy, "晚舟", "avatar/fairy", 1),
                                                 make_friend(barbarian, "陆沉舟", "avatar/barbarian", 2),
                                                 make_friend(90006, "石头记", "avatar/goblin", 0)}});
    const ChatLine alone = Line(Sender(fairy, "晚舟", "avatar/fairy", NORMAL), "今晚打塔吗", 100);
    chats.AddFriendMessageData(ChatChannels::GetOtherChannelId(fairy), alone);
    chats.AddCommonMessageData(ChatList::AllFriends, alone);
    chats.AddUnreadNum(fairy, alone->server_time, false);
    window.Open(ChatFromUI::MAIN, ChatChannelType::Chat_Channel_World, -1);
}
void ShowFriend(ChatUI& window) {
    ShowLines(window);
    window.SetChatPage(ChatChannelType::Chat_Channel_Friend, false);
}
void ShowGuild(ChatUI& window) {
    ShowLines(window);
    UserGuildVO& guild = Store<Guild>().guild_info;
    guild.guild_id = 1;
    for (const S2C_FriendVO& player : Store<Friends>().GetFriends()) {
        UserGuildMemberVO& member = guild.members.emplace_back();
        member.session_id = player.pannel.session_id;
        member.name = player.pannel.name;
        member.image = player.pannel.image;
        member.online = player.state;
    }
    ChatDataManager& chats = ChatDataManager::Instance();
    const ChatLines& world = chats.GetChatListOfType(ChatChannelType::Chat_Channel_World);
    for (size_t kind = 0; kind < 5; ++kind) chats.AddCommonMessageData(ChatList::Guild, world[kind]);
    window.SetChatPage(ChatChannelType::Chat_Channel_Guild, false);
}
void ShowEmojis(ChatUI& window) {
    ShowLines(window);
    window.chat_send_group_obj->emojiUI->Open();
}
void ShowTalk(ChatUI& window) {
    ShowLines(window);
    const Widget<ChatTalkUI>& talk = window.chat_send_group_obj->talk_obj;
    talk.SetActive(true);
    talk->talk_up.SetActive(false);
    talk->leftTime_Text->SetValue("7");
}
void ShowTalkToText(ChatUI& window) {
    ShowTalk(window);
    window.chat_send_group_obj->talk_to_text_button.SetActive(true);
    const Widget<ChatTalkUI>& talk = window.chat_send_group_obj->talk_obj;
    talk->talk_down.SetActive(false);
    talk->talk_down_animation_ui.SetActive(false);
    talk->talk_to_text_go_animation_ui.SetActive(true);
    talk->text_talk_to.SetActive(true);
    talk->text_talk_to->SetValue(
        "左边的塔快守不住了，谁有空过来帮一下，我这边还有两波就结束了，等一下把金币都给你们");
}
void ShowTrumpet(ChatUI& window) {
    ShowLines(window);
    window.chatLabaPopUI->Open();
}
void ShowPassing(ChatBattleBGUI& passing) {
    ChatVO own = Sender(90002, "陆沉舟", "avatar/barbarian", CHAT_MESSAGE_TYPE::NORMAL);
    own.chat_channel_type = static_cast<int32_t>(ChatChannelType::Chat_Channel_Team);
    ChatVO away = Sender(90001, "晚舟", "avatar/fairy", CHAT_MESSAGE_TYPE::NORMAL);
    away.chat_channel_type = static_cast<int32_t>(ChatChannelType::Chat_Channel_Friend);
    passing.AddMessage(Line(own, "左边交给我", 2));
    passing.AddMessage(Line(away, "打完一起登塔吗", 1));
}

void ShowCalls(ChatCallsUI& calls) {
    ChatDataManager& chats = ChatDataManager::Instance();
    ChatVO caller = Sender(90002, "陆沉舟", "avatar/barbarian", CHAT_MESSAGE_TYPE::GAME_INVATE);
    for (int32_t room = 1; room <= 2; ++room) {
        caller.room_info.Create() = {
            .room_id = room, .level = 2, .game_mode = static_cast<int32_t>(RecordChatGameMode::mgve)};
        chats.AddCommonMessageData(ChatList::MgveCall, Line(caller, "", 10 - room));
    }
    RoomStates::Instance().OnGetRoomState(
        {.infos = {{.room_id = 1, .current_player_count = 1, .max_player_count = 4, .is_new_room = true},
                   {.room_id = 2, .state = 1}}});
    engine::Area::Of(calls.Object())
        ->SetLayout(engine::AreaLayout::At(792, 308, 448, 284));  // as in the lobby
    calls.Open(ChatChannelType::Chat_Channel_Mgve_Call);
}

constexpr TrialRow trials[] = {
    Trial<ChatUI, ShowLines>("test/chat"),
    Trial<ChatUI, ShowFriend>("test/chat_friend"),
    Trial<ChatUI, ShowGuild>("test/chat_guild"),
    Trial<ChatUI, ShowEmojis>("test/chat_emojis"),
    Trial<ChatUI, ShowTalk>("test/chat_talk"),
    Trial<ChatUI, ShowTalkToText>("test/chat_talk_to_text"),
    Trial<ChatUI, ShowTrumpet>("test/chat_trumpet"),
    Trial<ChatBattleBGUI, ShowPassing>("test/chat_battle", "gve_robots"),
    Trial<ChatCallsUI, ShowCalls>("test/chat_calls"),
};

}  // namespace

namespace features {
extern const Feature chat_window_trials{.trials = trials};
}

}  // namespace game
