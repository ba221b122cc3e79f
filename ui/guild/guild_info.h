#pragma once

#include "ui/guild/guild_applications.h"
#include "ui/guild/guild_dialogs.h"
#include "ui/guild/guild_facts.h"
#include "ui/guild/member_tools.h"
#include "ui/rewards/currency_item.h"

namespace game {

// The page about the player's guild. Each member signs in here once a day, and can leave; the leader and the
// elders change what the guild shows of itself.
class GuildInfo_V3 : public GuildFacts {
  public:
    static constexpr int32_t guild_coin = 100467;  // what members get for their contributions

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetData();
    void SendSignin();
    void RefreshSignin();

    Widget<Button> close_button;
    Widget<CurrencyItem> currentRes_guild;
    Widget<Button> modify_guild_name_button, change_icon_button, modify_guild_declare_button,
        modify_guild_proclamation_button, memberexpand_button, btn_join_condition;
    Widget<SceneObject> member_btton_root;
    Widget<Button> member_signin_button, btn_manager_quit;
    Widget<SceneObject> member_signin_redpoint;
    Widget<SceneObject> manager_btton_root;
    Widget<Button> manager_signin_button, btn_guildManager;
    Widget<SceneObject> manager_signin_redpoint, img_manager_has_join_apply;
    Widget<SceneObject> guildManagerMenuObj;
    Widget<Button> btn_close_managerMenu, btn_manager_apply, btn_manager_quit_elder, btn_manager_dissolve;
    Widget<SceneObject> img_has_join_apply;

    Widget<GuildModifyIconUI> guild_modify_icon_ui;
    Widget<GuildJoinConditionUI> guild_join_conditionUI;
    Widget<GuildMemberExpandUI> guild_member_expandUI;
    Widget<GuildLevelTipUI> guild_level_tip_ui;
    Widget<GuildMembershipApplicationUI> guild_membership_application_UI;
    Widget<Button> level_button;  // on the banner: what the next level brings

  private:
    void ShowSignin();
    void UpdateImgHotTip();
    void OpenManagerMenu();
    void OnQuitGuild();
    void OnDissolveGuild();
    void GuildQuit();
    void UpdateManageGuildJoinApply();
    void UnLockQuitClick() { is_out_guild_ = false; }

    bool is_out_guild_ = false;  // the player has just asked to leave
};

}  // namespace game
