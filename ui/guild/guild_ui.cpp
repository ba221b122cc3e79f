#include "ui/guild/guild_ui.h"

#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"
#include "ui/rewards/reward_events.h"

namespace game {

FIELDS(GuildUI_V3, guild_main_UI3, chatMainSmallUI,
       In(not_have_joined_UI, btn_no_guild_close, btn_join_guild, btn_create_guild), join_guild_UI3,
       create_guild_UI3);

void GuildUI_V3::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_no_guild_close, [] { EVENT_DEFINE::GUILD_CLOSE.Raise(); });
    Listen(btn_join_guild, [this] { ChangeJoinGuildUIAndCreatGuildUI(true); });
    Listen(btn_create_guild, [this] { ChangeJoinGuildUIAndCreatGuildUI(false); });
    Listen(S2C_MESSAGE_TYPE::GUILD_MEMBER_EXPAND, [] { UIUtils::ShowTip("SYSTEM_TIPS_786"); });
    // An answer may have been lost with the connection.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
           Callback<void()>([] { Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION); }));
    // By then the store knows whether the player has a guild.
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Bind<&GuildUI_V3::SycnJoinGuildInfo>(this));
    Listen(EVENT_DEFINE::GUILD_NONE, Bind<&GuildUI_V3::SycnJoinGuildInfo>(this));
    Listen(EVENT_DEFINE::RESOURCES_TIPUI_CLOSE, Bind<&GuildUI_V3::GetRedPackList>(this));
    chatMainSmallUI->Object().GetOrAdd<engine::StaysInFront>();  // of the pages, and of their dialogs
    join_guild_UI3->Close();
    create_guild_UI3->Close();
}

void GuildUI_V3::Open(bool has_guild, GUILD_PAGE page) {
    Object().SetActive(true);
    const bool is_changed = std::exchange(is_joined_, has_guild) != has_guild;
    if (page == GUILD_PAGE::NONE && has_guild) Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION);
    if (is_init || is_changed || !has_guild) {
        ChatDataManager::Instance().JoinGuildChannel();
        not_have_joined_UI.SetActive(!has_guild);
        if (!has_guild) return ChangeJoinGuildUIAndCreatGuildUI(true);
    }
    OpenGuildMainUI(page);
}

void GuildUI_V3::OpenGuildMainUI(GUILD_PAGE page) {
    join_guild_UI3->Close();
    create_guild_UI3->Close();
    chatMainSmallUI.SetActive(true);
    chatMainSmallUI->chatFromUI = ChatFromUI::GUILD;
    chatMainSmallUI->SetChatPage(ChatChannelType::Chat_Channel_Guild);
    guild_main_UI3->Open(page);
    Store<Guild>().newredpacklist.clear();
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_LIST);
}

void GuildUI_V3::ChangeJoinGuildUIAndCreatGuildUI(bool open_join_guild) {
    guild_main_UI3->CloseAll();
    guild_main_UI3.SetActive(false);
    chatMainSmallUI.SetActive(false);
    btn_join_guild->SetStyle(open_join_guild ? Button::Style::Chosen : Button::Style::Quiet);
    btn_create_guild->SetStyle(open_join_guild ? Button::Style::Quiet : Button::Style::Chosen);
    if (open_join_guild) {
        join_guild_UI3->Open();
        create_guild_UI3->Close();
    } else {
        join_guild_UI3->findResultUI->Close();
        join_guild_UI3->Close();
        create_guild_UI3->Open();
    }
}

// ---- joining and leaving

void GuildUI_V3::SycnJoinGuildInfo() {
    const bool has_guild = Store<Guild>().HasGuild();
    if (has_guild != is_joined_) {
        is_init = true;
        Open(has_guild, GUILD_PAGE::NONE);
    }
}

void GuildUI_V3::GetRedPackList() {
    if (Store<Guild>().HasGuild()) Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_LIST);
}

}  // namespace game
