#include "ui/guild/guild_main_ui.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"
#include "ui/chat/line_texts.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/guild_news.h"
#include "ui/guild/red_packets/red_packet_popup.h"

namespace game {

FIELDS(GuildMainUI_V3,
       In(main_gob, guild_facts, btn_guildinfo, apply_point, btn_guildrank, online_text, btn_guildmember,
          member_list, currentRes_guild, text_guildwar_desc, btn_guildfight, war_download_button,
          In(redpack_gob, redpack_note, btn_guildredpack, red_point), In(apply_gob, btn_apply),
          In(dispatch_gob, dispatch_note, btn_dispatch), In(reward_gob, reward_note, btn_reward),
          In(shop_gob, shop_note, btn_guildshop), btn_signin),
       guild_info_UI, guild_member_UI, guild_redpackUI, guild_rank_UI, guild_shop_UI,
       In(have_guild_root, btn_page_info, btn_page_member), guild_reward_ui, close_button);

namespace {

constexpr char war_content[] = "guild_war";

// The latest request for help with a task, but for those that are known to be over; null without one.
const ChatMessageVO* WhoNeedsHelp() {
    const ChatLines& lines =
        ChatDataManager::Instance().GetChatListOfType(ChatChannelType::Chat_Channel_Dispatch);
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        const auto& task = (*line)->chat_vo->dispatch_info;
        if (!task || (*line)->session_id == self) continue;
        const S2C_PlayerDispatchTaskStateInfo* state = DispatchStates::Instance().Find(task->uid);
        if (!state || DispatchStates::IsOpen(*state)) return line->Get();
    }
    return nullptr;
}

}  // namespace

void GuildMainUI_V3::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_CLOSE.Raise(); });
    Listen(btn_guildinfo, Bind<&GuildMainUI_V3::OnOpenGuildInfo>(this));
    for (const auto& [button, page] : {std::pair(btn_page_info, GUILD_PAGE::INFO),
                                       {btn_page_member, GUILD_PAGE::MEMBER},
                                       {btn_guildmember, GUILD_PAGE::MEMBER},
                                       {btn_guildredpack, GUILD_PAGE::REDPACK},
                                       {btn_guildrank, GUILD_PAGE::RANK},
                                       {btn_guildshop, GUILD_PAGE::SHOP}})
        Listen(button, [this, page = page] { SetPage(page); });
    Listen(btn_guildfight, Bind<&GuildMainUI_V3::OnOpenGuildFight>(this));
    Listen(btn_reward, [this] { guild_reward_ui->Open(); });
    Listen(btn_apply, [this] {
        SetPage(GUILD_PAGE::INFO);
        guild_info_UI->guild_membership_application_UI->Open();
    });
    Listen(btn_dispatch,
           [] { ChatUI::OpenChatUIToPage(ChatFromUI::GUILD, ChatChannelType::Chat_Channel_Dispatch, -1); });
    for (const auto& changed :
         {EVENT_DEFINE::REFRESH_DISPATCH_ONE_CHAT, EVENT_DEFINE::REFRESH_DISPATCH_STATE})
        Listen(changed, Bind<&GuildMainUI_V3::ShowHelp>(this));
    help_.SetSeen(true);
    Listen(btn_signin, [this] {
        LockUntilAnswer(btn_signin, {S2C_MESSAGE_TYPE::GUILD_SIGNIN});
        guild_info_UI->SendSignin();
    });
    Listen(EVENT_DEFINE::GUILD_TOGUILDMAIN, Bind<&GuildMainUI_V3::OnToMain>(this));
    for (const auto& changed : {EVENT_DEFINE::GUILD_REDPACK_REFRESH, EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW,
                                EVENT_DEFINE::GUILD_REDPACK_POPUI_CLOSE})
        Listen(changed, Bind<&GuildMainUI_V3::CheckRedPack>(this));
    Listen(EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW, Bind<&GuildMainUI_V3::OpenNextRedPacket>());
    Listen(EVENT_DEFINE::GUILD_REDPACK_POPUI_CLOSE, Callback<void()>([this] {
               if (current_page != GUILD_PAGE::REDPACK) OpenNextRedPacket();  // which shows all of them
           }));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&GuildMainUI_V3::UpdateImgHotTip>(this));
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Bind<&GuildMainUI_V3::ShowToday>(this));
    Listen(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER, Bind<&GuildMainUI_V3::ShowMembers>(this));
    guild_reward_ui->Close();
    CheckWarDownload();
    EVENT_DEFINE::GUILD_WAR_OPEN_TIPS_SHOW.Raise();
}

void GuildMainUI_V3::OnHide() {
    BasicUIScreen::OnHide();
    help_.SetSeen(false);
    if (current_page != GUILD_PAGE::NONE) previous_page = current_page;
    current_page = GUILD_PAGE::NONE;
}

// ---- pages

void GuildMainUI_V3::Open(GUILD_PAGE page) {
    Object().SetActive(true);
    SetPage(page == GUILD_PAGE::NONE ? GUILD_PAGE::MAIN : page);
    UpdateImgHotTip();
    if (std::exchange(Store<Guild>().hasGuildRankPopUp, false)) {
        HallScreens::Open<GuildNewSeasonRankingUI>(
            [](GuildNewSeasonRankingUI& ranking) { ranking.Open(Store<Guild>().guildRankPopUp); });
    }
}

void GuildMainUI_V3::SetPage(GUILD_PAGE page) {
    if (page == current_page) return;
    if (current_page != GUILD_PAGE::NONE) previous_page = current_page;
    // A player who comes back from somebody's page or from the ranks finds the page as he has left it.
    const bool is_back = current_page == GUILD_PAGE::NONE && previous_page == page;
    current_page = page;
    CloseAll();
    main_gob.SetActive(page == GUILD_PAGE::MAIN || page == GUILD_PAGE::FIGHT);
    btn_page_info.SetActive(page == GUILD_PAGE::MEMBER);
    btn_page_member.SetActive(page == GUILD_PAGE::INFO);
    have_guild_root.SetActive(page == GUILD_PAGE::INFO || page == GUILD_PAGE::MEMBER);
    if (page == GUILD_PAGE::INFO) guild_info_UI->Open();
    if (page == GUILD_PAGE::MEMBER) guild_member_UI->Open(is_back);
    if (page == GUILD_PAGE::REDPACK) guild_redpackUI->Open();
    if (page == GUILD_PAGE::RANK) guild_rank_UI->Open(is_back);
    if (page == GUILD_PAGE::SHOP)
        Serves("OpenGuildShop") ? YVKBridgeManager::Instance().OpenGuildShop() : guild_shop_UI->Open();
    if (main_gob.Active()) {
        ShowToday();
        ShowMembers();
    }
}

void GuildMainUI_V3::CloseAll() {
    guild_info_UI->Close();
    guild_member_UI->Close();
    guild_redpackUI->Close();
    guild_rank_UI->Close();
    guild_shop_UI->Close();
    guild_reward_ui->Close();
    YVKBridgeManager::Instance().CloseGuildShop();
}

void GuildMainUI_V3::OnToMain() {
    SetPage(GUILD_PAGE::MAIN);
    UpdateImgHotTip();
}

void GuildMainUI_V3::OnOpenGuildInfo() {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION);
    SetPage(GUILD_PAGE::INFO);
}

// ---- the first page

void GuildMainUI_V3::ShowToday() {
    const Guild& guild = Store<Guild>();
    guild_facts->ShowFacts();
    currentRes_guild->SetHasItemData(GuildInfo_V3::guild_coin);
    btn_signin->SetInteractable(!guild.guild_info.signed_);
    btn_signin->SetLabel(GuildNews::SignLabel());
    reward_note->SetValue(TextOf("GUILD_TODAY_REWARD", {std::to_string(guild.guild_info.level)}));
    shop_note->SetValue(TextOf("GUILD_TODAY_SHOP"));
    RefreshGuildWarState(Store<FunctionOpening>().IsFunctionOff(GameFunction::guild_war));
    UpdateImgHotTip();
    CheckRedPack();
    ShowHelp();
}

void GuildMainUI_V3::ShowHelp() {
    const ChatMessageVO* line = WhoNeedsHelp();
    help_.SetThing(line ? line->chat_vo->dispatch_info->uid : "");
    // Hidden until the server has told that the task still waits, and without the page that it leads to.
    const bool is_open =
        help_.State() && ChatUI::HasTab(ChatFromUI::GUILD, ChatChannelType::Chat_Channel_Dispatch);
    dispatch_gob.SetActive(is_open);
    if (is_open)
        dispatch_note->SetValue(
            TextOf("GUILD_TODAY_HELP", {LineTexts::Sender(*line, ChatChannelType::Chat_Channel_Dispatch)}));
}

void GuildMainUI_V3::ShowMembers() {
    online_text->SetValue(TextOf("FRIENDS_ONLINE", {std::to_string(Store<Guild>().GetOnlineNum())}));
    const auto fill = [this] {
        std::vector<UserGuildMemberVO> members = Store<Guild>().guild_info.members;
        std::ranges::stable_sort(members, ListOrders::SortContribute_Down);
        member_list->SetData(members);
    };
    FillLater(member_list, fill);
}

void GuildMainUI_V3::RefreshSignin() {
    guild_info_UI->RefreshSignin();
    ShowToday();
}

void GuildMainUI_V3::UpdateImgHotTip() {
    apply_point.SetActive(GuildNews::IsOfPage());
    apply_gob.SetActive(GuildNews::HasApplicants());
    red_point.SetActive(Is_cangetRedPack());
}

// ---- red packets

bool GuildMainUI_V3::Is_cangetRedPack() {
    return GuildNews::HasRedPacket();
}

void GuildMainUI_V3::CheckRedPack() {
    const std::vector<S2C_RedPacketSimpleInfo>& packets = Store<Guild>().guild_RedPackList;
    const auto first = std::ranges::find_if(packets, Guild::CanTake);
    red_point.SetActive(first != packets.end());
    btn_guildredpack->SetLabel(TextOf(first == packets.end() ? "GUILD_TODAY_SEND" : "GUILD_TODAY_TAKE"));
    redpack_note->SetValue(first == packets.end()
                               ? TextOf("GUILD_TODAY_NO_PACKET")
                               : TextOf("GUILD_TODAY_PACKET", {PlayerNameText(first->name, 0)}));
}

void GuildMainUI_V3::OpenNextRedPacket() {
    const bool is_busy =
        UserDBManager::Instance().IsRunMainTutorial() || HallScreens::Held<GuildRedPackPopUI>().Active();
    if (!is_busy && Is_cangetRedPack()) GuildRedPackPopUI::GuildRedPackPopOpen0();
}

// ---- the war

void GuildMainUI_V3::OnOpenGuildFight() {
    if (Store<FunctionOpening>().IsFunctionOff(GameFunction::guild_war))
        return UIUtils::ShowTip("SYSTEM_TIPS_761");
    if (is_download_war_) EVENT_DEFINE::GUILD_TO_GUILDWAR.Raise();
}

void GuildMainUI_V3::RefreshGuildWarState(bool is_close_guild_war) {
    // Texts are numbered by phase; each of the first four phases has three parts.
    constexpr int32_t first_text = 947, last_phase = 5, parts = 3;
    const UserGuildVO& guild = Store<Guild>().guild_info;
    const int32_t phase = guild.phase, part = guild.guild_warfare_status;
    std::string key;
    if (is_close_guild_war) {
        key = "SYSTEM_TIPS_962";
    } else if (phase == last_phase) {
        key = "SYSTEM_TIPS_946";
    } else if (phase >= 1 && phase < last_phase && part >= 1 && part <= parts) {
        key = "SYSTEM_TIPS_" + std::to_string(first_text + (phase - 1) * parts + part - 1);
    }
    text_guildwar_desc->SetValue(key.empty() ? key : TextOf(key));
    const bool is_on = !is_close_guild_war && phase >= 1 && phase < last_phase;
    btn_guildfight->SetLabel(TextOf(is_on && part == 3   ? "GUILD_WAR_GO_FIGHT"
                                    : is_on && part == 2 ? "GUILD_WAR_GO_PREPARE"
                                                         : "GUILD_WAR_GO_LOOK"));
}

void GuildMainUI_V3::CheckWarDownload() {
    const bool is_closed = Store<FunctionOpening>().IsFunctionOff(GameFunction::guild_war);
    RefreshGuildWarState(is_closed);
    const auto& downloads = AssetBundleDownloadDataManager::Instance();
    int64_t size = 0;
    is_download_war_ =
        !downloads.TryGetDownloadVO(war_content) || downloads.IsDownloadFile(war_content, size);
    war_download_button.SetActive(!is_download_war_ && !is_closed);
    if (is_download_war_) return;
    const auto finished = [this](const std::string&) {
        is_download_war_ = true;
        war_download_button.SetActive(false);
    };
    war_download_button->SetData(war_content, war_content, size, DownloadButton::Finished(finished));
}

}  // namespace game
