#pragma once

#include <string>

#include "app/chat/chat_states.h"
#include "ui/downloads/download_center_ui.h"
#include "ui/guild/guild_info.h"
#include "ui/guild/guild_members.h"
#include "ui/guild/guild_rank.h"
#include "ui/guild/guild_rewards.h"
#include "ui/guild/guild_shop.h"
#include "ui/guild/red_packets/red_packet_tab.h"
#include "ui/rewards/currency_item.h"

namespace game {

enum class GUILD_PAGE : int32_t { NONE = -1, MAIN, INFO, MEMBER, REDPACK, RANK, FIGHT, SHOP };

// The window of the player's guild. Its first page has the banner, the members who are online, and what he
// can do today; the other pages are opened from there.
class GuildMainUI_V3 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(GUILD_PAGE page);
    void SetPage(GUILD_PAGE page);
    void CloseAll();
    void UpdateImgHotTip();
    static bool Is_cangetRedPack();
    void RefreshGuildWarState(bool is_close_guild_war);
    // The server has taken today's signature.
    void RefreshSignin();

    GUILD_PAGE current_page = GUILD_PAGE::NONE;   // while it's shown
    GUILD_PAGE previous_page = GUILD_PAGE::NONE;  // also after it was hidden

    Widget<SceneObject> main_gob;
    Widget<GuildFacts> guild_facts;
    Widget<Button> btn_guildinfo, btn_guildrank;
    Widget<SceneObject> apply_point;
    Widget<Text> online_text;
    Widget<Button> btn_guildmember;
    Widget<GuildMemberListAdapter_V2> member_list;
    Widget<CurrencyItem> currentRes_guild;

    // What members can do today.
    Widget<Text> text_guildwar_desc;
    Widget<DownloadButton> war_download_button;
    Widget<Button> btn_guildfight;
    Widget<SceneObject> redpack_gob, apply_gob, dispatch_gob, reward_gob, shop_gob;
    Widget<Text> redpack_note, dispatch_note, reward_note, shop_note;
    Widget<Button> btn_guildredpack, btn_apply, btn_dispatch, btn_reward, btn_guildshop;
    Widget<SceneObject> red_point;
    Widget<Button> btn_signin;

    Widget<GuildInfo_V3> guild_info_UI;
    Widget<GuildMember_V2> guild_member_UI;
    Widget<GuildRedPackUI> guild_redpackUI;
    Widget<GuildRank_V4> guild_rank_UI;
    Widget<GuildShop_V3> guild_shop_UI;
    Widget<GuildRewardUI> guild_reward_ui;
    Widget<SceneObject> have_guild_root;  // leads from the guild's page to that of its members, and back
    Widget<Button> btn_page_info, btn_page_member;
    Widget<Button> close_button;

  private:
    void ShowToday();
    void ShowHelp();
    void ShowMembers();
    void OnToMain();
    void OnOpenGuildInfo();
    void OnOpenGuildFight();
    void CheckRedPack();
    // Unless another one is still open.
    static void OpenNextRedPacket();
    void CheckWarDownload();

    bool is_download_war_ = false;  // the art of the war is downloaded
    StateWatch<DispatchStates, std::string> help_;
};

}  // namespace game
