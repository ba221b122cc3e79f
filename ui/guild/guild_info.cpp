#include "ui/guild/guild_info.h"

#include "app/services/red_dot_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/account_records.h"
#include "net/messages/guild.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/guild_news.h"

namespace game {

void GuildInfo_V3::ListFields(engine::FieldList& list) {
    GuildFacts::ListFields(list);
    list.Add(
        NAMED_FIELDS(close_button, level_button, currentRes_guild, modify_guild_name_button,
                     change_icon_button, modify_guild_declare_button, modify_guild_proclamation_button,
                     memberexpand_button, btn_join_condition,
                     In(member_btton_root, member_signin_button, member_signin_redpoint, btn_manager_quit),
                     In(manager_btton_root, manager_signin_button, manager_signin_redpoint, btn_guildManager,
                        img_manager_has_join_apply),
                     In(Hidden(guildManagerMenuObj), btn_close_managerMenu, btn_manager_apply,
                        img_has_join_apply, btn_manager_quit_elder, btn_manager_dissolve),
                     guild_modify_icon_ui, guild_join_conditionUI, guild_member_expandUI, guild_level_tip_ui,
                     guild_membership_application_UI));
}

namespace {

void AskForGuild() {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION);
}

}  // namespace

void GuildInfo_V3::OnShow() {
    GuildFacts::OnShow();
    guild_modify_icon_ui.SetActive(false);
    guild_join_conditionUI.SetActive(false);
    guild_member_expandUI->Close();
    guild_level_tip_ui->Close();
    guild_membership_application_UI->Close();

    Listen(close_button, [] { EVENT_DEFINE::GUILD_TOGUILDMAIN.Raise(); });
    Listen(level_button, [this] { guild_level_tip_ui->Open(); });
    Listen(modify_guild_name_button, &GuildModifyNameUI::Open);
    Listen(modify_guild_declare_button, &GuildModifyDeclareUI::Open);
    Listen(modify_guild_proclamation_button, &GuildUpdateProclamationUI::Open);
    Listen(change_icon_button, [this] { guild_modify_icon_ui->Open(); });
    Listen(btn_join_condition, [this] { guild_join_conditionUI->Open(); });
    Listen(memberexpand_button, [this] { guild_member_expandUI->Open(); });
    Listen(member_signin_button, Bind<&GuildInfo_V3::SendSignin>(this));
    Listen(manager_signin_button, Bind<&GuildInfo_V3::SendSignin>(this));
    Listen(btn_guildManager, [this] {
        guildManagerMenuObj.Active() ? guildManagerMenuObj.SetActive(false) : OpenManagerMenu();
    });
    Listen(btn_close_managerMenu, [this] { guildManagerMenuObj.SetActive(false); });
    Listen(btn_manager_apply, [this] {
        guildManagerMenuObj.SetActive(false);
        if (GuildNews::MayManage()) guild_membership_application_UI->Open();
    });
    Listen(btn_manager_quit, Bind<&GuildInfo_V3::OnQuitGuild>(this));
    Listen(btn_manager_quit_elder, Bind<&GuildInfo_V3::OnQuitGuild>(this));
    Listen(btn_manager_dissolve, Bind<&GuildInfo_V3::OnDissolveGuild>(this));

    Listen(S2C_MESSAGE_TYPE::GUILD_GET_GUILD_APPLY_LIST,
           Bind<&GuildInfo_V3::UpdateManageGuildJoinApply>(this));
    Listen(S2C_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY,
           Bind<&GuildInfo_V3::UpdateManageGuildJoinApply>(this));
    // The player's title comes with the list of members.
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Bind<&GuildInfo_V3::SetData>(this));
    Listen(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER, Bind<&GuildInfo_V3::SetData>(this));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&GuildInfo_V3::UpdateImgHotTip>(this));
    for (const auto& kept :
         {S2C_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME, S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE,
          S2C_MESSAGE_TYPE::GUILD_UPDATE_PROCLAMATION})
        Listen(kept, [] { UIUtils::ShowTip("SYSTEM_TIPS_236"); });
}

void GuildInfo_V3::Open() {
    Object().SetActive(true);
    SetData();
    guildManagerMenuObj.SetActive(false);
}

void GuildInfo_V3::SetData() {
    const Guild& store = Store<Guild>();
    if (!store.HasGuild()) return;
    ShowFacts();
    currentRes_guild->SetHasItemData(guild_coin);
    ShowSignin();

    const bool may_manage = GuildNews::MayManage();
    if (!may_manage) {
        guild_membership_application_UI->Close();
        guildManagerMenuObj.SetActive(false);
    }
    manager_btton_root.SetActive(may_manage);
    member_btton_root.SetActive(!may_manage);
    for (const Widget<Button>& button : {modify_guild_name_button, change_icon_button, btn_join_condition,
                                         modify_guild_declare_button, modify_guild_proclamation_button})
        button.SetActive(may_manage);
    memberexpand_button.SetActive(may_manage && store.guild_info.expanded_times <
                                                    GuildConfigManager::Instance().GetGuildAddMaxTime());
    btn_manager_quit_elder.SetActive(store.IsElder());
    btn_manager_dissolve.SetActive(store.IsLeader());
    is_out_guild_ = false;
    UpdateImgHotTip();
}

void GuildInfo_V3::UpdateImgHotTip() {
    img_manager_has_join_apply.SetActive(GuildNews::HasApplicants() ||
                                         (GuildNews::MayManage() && GuildNews::IsNewLeader()));
    img_has_join_apply.SetActive(GuildNews::HasApplicants());
    manager_signin_redpoint.SetActive(GuildNews::MaySign());
    member_signin_redpoint.SetActive(GuildNews::MaySign());
}

void GuildInfo_V3::UpdateManageGuildJoinApply() {
    UpdateImgHotTip();
    AskForGuild();
}

// ---- once a day

void GuildInfo_V3::SendSignin() {
    for (const Widget<Button>& button : {member_signin_button, manager_signin_button})
        button->SetInteractable(false);
    Server::Send(C2S_MESSAGE_TYPE::GUILD_SIGNIN);
}

void GuildInfo_V3::ShowSignin() {
    for (const Widget<Button>& button : {member_signin_button, manager_signin_button}) {
        button->SetInteractable(!Store<Guild>().guild_info.signed_);
        button->SetLabel(GuildNews::SignLabel());
    }
}

void GuildInfo_V3::RefreshSignin() {
    ShowSignin();
    CallLater(1, Bind<&AskForGuild>());
}

// ---- the leaders' menu, and the way out

void GuildInfo_V3::OpenManagerMenu() {
    constexpr auto leader = static_cast<int32_t>(RedDotType::GUILD_LEADER);
    if (GuildNews::IsNewLeader())
        Server::Send(C2S_MESSAGE_TYPE::REM_ITEM_RED_DOT, {.red_dot_id = leader, .rem_item_id = {-1}});
    guildManagerMenuObj.SetActive(true);
}

void GuildInfo_V3::OnQuitGuild() {
    if (!is_out_guild_) GuildQuit();
}

void GuildInfo_V3::OnDissolveGuild() {
    const Guild& store = Store<Guild>();
    const bool can_dissolve_guild = store.IsLeader() && store.guild_info.members.size() == 1;
    can_dissolve_guild ? GuildQuit() : UIUtils::ShowTip("SYSTEM_TIPS_420");
}

void GuildInfo_V3::GuildQuit() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall) return;
    const auto leave = [this] {
        constexpr float patience = 4;
        is_out_guild_ = true;
        CallLater(patience, Bind<&GuildInfo_V3::UnLockQuitClick>(this));
        Server::Send(C2S_MESSAGE_TYPE::GUILD_QUIT_GUILD);
        guildManagerMenuObj.SetActive(false);
    };
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_230"), leave, TextOf("SYSTEM_TIPS_1"));
}

}  // namespace game
