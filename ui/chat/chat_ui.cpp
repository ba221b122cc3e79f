#include "ui/chat/chat_ui.h"

#include <algorithm>
#include <iterator>
#include <string_view>
#include <utility>
#include <vector>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/rooms/room_events.h"
#include "app/scripts/script_call.h"
#include "app/services/setting_manager.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/line_texts.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(ChatTab, tab_button, icon, name_text, last_text, In(red_dot, unread_text));
FIELDS(ChatUI, current_name, close_button, tab_template, pageUI, friendUI, chat_send_group_obj,
       chatLabaPopUI);

using enum ChatChannelType;

struct ChatUI::Page {
    ChatChannelType type;
    std::string_view button;  // by which tutorials know its tab
    std::string_view icon;
    bool is_read_only = false;
};
// In the order of the tabs.
const ChatUI::Page ChatUI::pages[] = {
    {Chat_Channel_Team, "room_button", "door"},
    {Chat_Channel_ALL_Call_UP, "all_callup_button", "three-friends", true},
    {Chat_Channel_World, "world_button", "world"},
    {Chat_Channel_Guild, "guild_button", "flying-flag"},
    {Chat_Channel_GuildWar, "guild_war_button", "crossed-swords"},
    {Chat_Channel_Friend, "friend_button", "person"},
    {Chat_Channel_Temp, "temp_button", "conversation"},
    {Chat_Channel_Mgve_Common, "mgve_common_button", "dragon-head"},
    {Chat_Channel_Raid_Common, "raid_common_button", "dragon-head"},
    {Chat_Channel_Raid_Call, "raid_callup_button", "megaphone", true},
    {Chat_Channel_Raid_Big_Team, "raid_big_team_button", "three-friends"},
    {Chat_Channel_TOWER_COMMON, "tower_button", "white-tower"},
    {Chat_Channel_Bsyz_Common, "bsyz_common_button", "shield"},
    {Chat_Channel_Ylqy_Common, "ylqy_common_button", "campfire"},
    {Chat_Channel_Dispatch, "dispatch_button", "scroll-unfurled", true},
    {Chat_Channel_System, "system_button", "info", true},
    {Chat_Channel_Pvp_Common_Room, "pvp_common_button", "crossed-swords"},
};

void ChatTab::OnShow() {
    BasicUIScreen::OnShow();
    Listen(tab_button, [this] {
        if (auto* window = Object().GetAbove<ChatUI>()) window->SetChatPage(page, true);
    });
}

namespace {

// In a battle the team's page has the lines of the battle; those of the room from which it began are kept
// apart.
const ChatLines& LinesThere(ChatFromUI from, ChatChannelType page) {
    const ChatDataManager& chats = ChatDataManager::Instance();
    const bool is_of_battle = from == ChatFromUI::BATTLE || from == ChatFromUI::SETTLEMENT ||
                              from == ChatFromUI::RAID_BATTLE || from == ChatFromUI::RAID_SETTLEMENT;
    return is_of_battle && page == Chat_Channel_Team ? chats.GetCommonMessageData(ChatList::BattleRoom)
                                                     : chats.GetChatListOfType(page);
}

}  // namespace

// ---- which tabs there are

bool ChatUI::HasTab(ChatFromUI from, ChatChannelType page) {
    const auto tabs = [](auto... types) { return ((1u << static_cast<uint32_t>(types)) | ...); };
    const uint32_t people = tabs(Chat_Channel_World, Chat_Channel_Friend, Chat_Channel_Guild);
    const uint32_t hall = people | tabs(Chat_Channel_ALL_Call_UP);
    const uint32_t strangers = tabs(Chat_Channel_Temp), room = tabs(Chat_Channel_Team);
    const uint32_t raid =
        tabs(Chat_Channel_Friend, Chat_Channel_Guild, Chat_Channel_Raid_Common, Chat_Channel_Raid_Call);
    // A battle on this machine has no other players to talk to.
    const bool is_alone = BattleReadyManager::Instance().room_id < 0;
    const auto shown = [&]() -> uint32_t {
        switch (from) {
            case ChatFromUI::MAIN:
                return hall | strangers | tabs(Chat_Channel_Raid_Common);
            case ChatFromUI::ROOM:
            case ChatFromUI::PVP_ROOM:
            case ChatFromUI::PVP_FRIEND_ROOM:
            case ChatFromUI::PVP_2V2_ROOM:
            case ChatFromUI::ENDLESS_ROOM:
                return hall | strangers | room;
            case ChatFromUI::BATTLE:
                return (is_alone ? 0 : room) | tabs(Chat_Channel_Friend, Chat_Channel_System);
            case ChatFromUI::SETTLEMENT:
                // After a duel both sides share a page.
                return ChatDataManager::Instance().Hears(ChatChannel::PvpCommonRoom)
                           ? tabs(Chat_Channel_Pvp_Common_Room)
                           : room;
            case ChatFromUI::RAID_ROOM_READY:
                return room;
            case ChatFromUI::MGVE_COMMON:
                return hall | tabs(Chat_Channel_Mgve_Common);
            case ChatFromUI::MGVE_ROOM:
                return hall | room | tabs(Chat_Channel_Mgve_Common);
            case ChatFromUI::GUILD:
            case ChatFromUI::DISPATCH:
                return hall | strangers | tabs(Chat_Channel_Dispatch);
            case ChatFromUI::TOWER_TEAM_ROOM:
                return hall | room;
            case ChatFromUI::BSYZ_ROOM:
                return hall | room | tabs(Chat_Channel_Bsyz_Common);
            case ChatFromUI::YLQY_ROOM:
                return hall | room | tabs(Chat_Channel_Ylqy_Common);
            case ChatFromUI::TOWER_COMMON:
                return tabs(Chat_Channel_World, Chat_Channel_Guild, Chat_Channel_TOWER_COMMON);
            case ChatFromUI::TOWER_SINGLE:
            case ChatFromUI::STORY:
                return tabs(Chat_Channel_World, Chat_Channel_Guild);
            case ChatFromUI::GUILD_WAR:
                return tabs(Chat_Channel_Friend, Chat_Channel_Guild, Chat_Channel_GuildWar);
            case ChatFromUI::BSYZ_COMMON:
                return hall | tabs(Chat_Channel_Bsyz_Common);
            case ChatFromUI::RAID_COMMON:
                return raid | strangers;
            case ChatFromUI::RAID_ROOM:
                return raid | strangers | room;
            case ChatFromUI::RAID_BATTLE:
                return (is_alone ? 0 : room | tabs(Chat_Channel_Raid_Big_Team)) | tabs(Chat_Channel_System);
            case ChatFromUI::RAID_SETTLEMENT:
                return room | tabs(Chat_Channel_Raid_Big_Team);
            default:
                return hall | strangers;
        }
    };
    if (page == Chat_Channel_Temp && SettingManager::Instance().Is(Option::is_hide_chat_temp)) return false;
    // Who asks for help there does so on a screen of scripts.
    if (page == Chat_Channel_Dispatch && !Serves("OpenDispatchUI")) return false;
    return (shown() & tabs(page)) != 0;
}

// ---- open and closed

void ChatUI::OpenChatUIToPage(ChatFromUI from, ChatChannelType page, int32_t session_id) {
    HallScreens::OpenAnywhere<ChatUI>([=](ChatUI& window) { window.Open(from, page, session_id); });
}
bool ChatUI::IsOpen() {
    return HallScreens::Held<ChatUI>().Active();
}

void ChatUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&ChatUI::Close>(this));
    Listen(chat_send_group_obj->world_laba_button, [this] { chatLabaPopUI->Open(); });
    Listen(EVENT_DEFINE::CHAT_UI_CLOSE, Bind<&ChatUI::Close>(this));
    for (const auto& chat : {EVENT_DEFINE::SHOW_FRIEND_CHAT, EVENT_DEFINE::SHOW_TEMP_CHAT})
        Listen(chat, Bind<&ChatUI::OpenChat>(this));
    Listen(EVENT_DEFINE::CHOOSE_FRIEND,
           Callback<void(int32_t, bool)>([this](int32_t session_id, bool) { ShowChat(session_id); }));
    Listen(EVENT_DEFINE::CHOOSE_TEMP, Bind<&ChatUI::ShowChat>(this));
    Listen(EVENT_DEFINE::REFRESH_ALL_CHAT,
           Callback<void(bool, ChatChannelType)>([this](bool, ChatChannelType) { NoteNews(); }));
    for (const auto& changed : {EVENT_DEFINE::REFRESH_BATTLE_CHAT, EVENT_DEFINE::REFRESH_BATTLE_NOSYSTEM_CHAT,
                                EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD,
                                EVENT_DEFINE::REFRESH_TEMP_USER_LIST, EVENT_DEFINE::UPDATE_RRIEND})
        Listen(changed, Bind<&ChatUI::NoteNews>(this));
    // Also while he looks at a page without the box.
    auto& recognised = GameVoiceManager::Instance().Engine().OnStreamingRecognitionComplete;
    const auto take = Bind<&ChatSendGroup::TakeText>(&*chat_send_group_obj);
    recognised.Add(take);
    WhenItEnds([&recognised, take] { recognised.Remove(take); });
    ChatDataManager::Instance().RefreshTempChatData();
    ChatDataManager::Instance().RefreshFriendMessageData();
    EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN.Raise(false);
}

void ChatUI::OnHide() {
    GameVoiceManager::Instance().StopVoice();
    chat_send_group_obj->SetAddress({});
    chat_send_group_obj->talk_obj->awaited_text.clear();
    chat_send_group_obj->inputField->SetValueSilently("");
    ChatDataManager::Instance().SetCurrentChannelType(Chat_Channel_Null);
    curChatType = Chat_Channel_Null;
    EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN.Raise(true);
    BasicUIScreen::OnHide();
}

void ChatUI::Open(ChatFromUI from, ChatChannelType page, int32_t session_id) {
    curChatFromUI = from;
    Object().SetActive(true);
    if (session_id > 0) return OpenChat(session_id);
    // Without a page, the first one opens that this place has.
    if (page == Chat_Channel_Null) {
        page = std::ranges::find_if(pages, [&](const Page& one) { return HasTab(from, one.type); })->type;
    }
    SetChatPage(page, false);
    NoteNews();  // other places have other tabs
}

// ---- pages

void ChatUI::OpenChat(int32_t session_id) {
    partner_ = session_id;
    const bool is_friend = Store<Friends>().IsHasFriend(session_id);
    curChatType = Chat_Channel_Null;
    SetChatPage(is_friend ? Chat_Channel_Friend : Chat_Channel_Temp, false);
}

void ChatUI::SetChatPage(ChatChannelType page, bool is_check_banned) {
    constexpr float beside_people = 180;  // points
    if (page == curChatType) return;
    curChatType = page;
    const int32_t partner = std::exchange(partner_, PlayerCard::nobody);
    is_new_ = true;
    ChatDataManager& chats = ChatDataManager::Instance();
    chats.SetCurrentChannelType(page);
    if (page == Chat_Channel_Guild) chats.RemoveUnreadNum(ChatDataManager::guild_unread);

    const bool has_people =
        page == Chat_Channel_Friend || page == Chat_Channel_Temp || page == Chat_Channel_Guild;
    engine::Area::Of(pageUI->Object())->SetLayout(engine::AreaLayout::Fill(has_people ? beside_people : 0));
    const auto about = std::ranges::find(pages, page, &Page::type);
    chat_send_group_obj.SetActive(about != std::end(pages) && !about->is_read_only);
    ShowChat(PlayerCard::nobody);
    if (page == Chat_Channel_Friend) {
        friendUI->OpenFriend(partner);
    } else if (page == Chat_Channel_Temp) {
        friendUI->OpenTemp(partner, is_check_banned);
    } else if (page == Chat_Channel_Guild) {
        friendUI->OpenGuild();
    } else {
        friendUI->Close();
    }
}

// Shows the lines of the page; `session_id` is the partner on pages that have one.
void ChatUI::ShowChat(int32_t session_id) {
    is_new_ |= std::exchange(partner_, session_id) != session_id;
    NoteNews();
    const std::string name = session_id > 0 ? ChatDataManager::Instance().GetUserName(
                                                  ChatChannels::GetOtherChannelId(session_id), curChatType)
                                            : "";
    current_name->SetValue(name.empty() ? NameOf(curChatFromUI, curChatType) : PlayerNameText(name, 0));
    chat_send_group_obj->SetAddress({curChatType, session_id});
}

ChatLines ChatUI::Lines() const {
    const ChatDataManager& chats = ChatDataManager::Instance();
    const std::string chat = ChatChannels::GetOtherChannelId(partner_);
    if (curChatType == Chat_Channel_Friend) return chats.GetFriendMessageData(chat);
    if (curChatType == Chat_Channel_Temp) return chats.GetTempMessageData(chat);
    ChatLines lines = LinesThere(curChatFromUI, curChatType);
    if (curChatFromUI == ChatFromUI::GUILD_WAR)
        std::erase_if(lines, [](const ChatLine& line) { return Is(line, CHAT_MESSAGE_TYPE::GAME_INVATE); });
    return lines;
}

// Draws once a frame, however many lines have come.
void ChatUI::OnStep() {
    BasicUIScreen::OnStep();
    if (!has_news_ || !pageUI->IsReady()) return;
    has_news_ = false;
    const bool lacks_guild = curChatType == Chat_Channel_Guild && !Store<Guild>().HasGuild();
    pageUI->SetEmptyText(lacks_guild ? "ROOM_INVITE_GUILDLESS" : LineTexts::Nothing(curChatType));
    std::exchange(is_new_, false) ? pageUI->Show(Lines()) : pageUI->Follow(Lines());
    ShowTabs();
}

// ---- tabs

std::string ChatUI::NameOf(ChatFromUI from, ChatChannelType page) {
    if (page != Chat_Channel_Team) return TextOf(engine::Concat("CHAT_PAGE_", static_cast<int>(page)));
    switch (from) {
        case ChatFromUI::RAID_BATTLE:
        case ChatFromUI::RAID_SETTLEMENT:
            return TextOf("SYSTEM_TIPS_1122");
        case ChatFromUI::RAID_ROOM:
        case ChatFromUI::RAID_ROOM_READY:
            return TextOf("SYSTEM_TIPS_1121");
        default:
            return TextOf("SYSTEM_TIPS_1120");
    }
}

// Small teams see no tab but that of their mode: the bar in their room leads to the other pages.
void ChatUI::ShowTabs() {
    const bool is_ylqy = curChatFromUI == ChatFromUI::YLQY_COMMON || curChatFromUI == ChatFromUI::YLQY_ROOM;
    std::vector<Page> shown;
    std::ranges::copy_if(pages, std::back_inserter(shown), [=, this](const Page& page) {
        return HasTab(curChatFromUI, page.type) && (!is_ylqy || page.type == Chat_Channel_Ylqy_Common);
    });
    tabs_.Show(tab_template, shown, [this](ChatTab& tab, const Page& page) { DrawTab(tab, page); });
}

void ChatUI::DrawTab(ChatTab& tab, const Page& page) {
    ChatDataManager& chats = ChatDataManager::Instance();
    int32_t unread = page.type == Chat_Channel_Guild ? chats.UnreadOf(ChatDataManager::guild_unread) : 0;
    ChatLine last;
    // Their own chats tell it, as the lines of all together have those of players who are gone.
    const auto take = [&](const auto& players, const auto& lines_with) {
        for (const auto& player : players) {
            const int32_t session_id = player.pannel.session_id;
            unread += chats.UnreadOf(session_id);
            const ChatLines& lines = lines_with(ChatChannels::GetOtherChannelId(session_id));
            if (!lines.empty() && (!last || last->server_time < lines.back()->server_time))
                last = lines.back();
        }
    };
    if (page.type == Chat_Channel_Friend) {
        take(Store<Friends>().GetFriends(),
             [&](const std::string& chat) -> const ChatLines& { return chats.GetFriendMessageData(chat); });
    } else if (page.type == Chat_Channel_Temp) {
        take(chats.GetTempChatList(),
             [&](const std::string& chat) -> const ChatLines& { return chats.GetTempMessageData(chat); });
    } else {
        const ChatLines& lines = LinesThere(curChatFromUI, page.type);
        if (!lines.empty()) last = lines.back();
    }
    tab.page = page.type;
    tab.Object().SetName(std::string(page.button));
    tab.tab_button->SetStyle(page.type == curChatType ? Button::Style::Chosen : Button::Style::Row);
    tab.icon->SetSprite({.name = std::string(page.icon)});
    tab.name_text->SetValue(NameOf(curChatFromUI, page.type));
    tab.last_text.SetActive(static_cast<bool>(last));  // without one, the name stands in the middle
    tab.last_text->SetValue(last ? LineTexts::Whole(*last, Chat_Channel_World) : "");
    tab.red_dot.SetActive(unread > 0);
    tab.unread_text->SetValue(unread > 99 ? "99+" : std::to_string(unread));
}

}  // namespace game
