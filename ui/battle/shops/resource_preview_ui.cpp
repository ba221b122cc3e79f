#include "ui/battle/shops/resource_preview_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/gve_players.h"
#include "battle/players/player_events.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/canvases/hall_screens.h"

namespace game {

using Privilege = VIP_PRIVILEGE_TYPE;

FIELDS(VipResourcePreviewUI, btn_close, txt_title, In(gold_gob, txt_gold_preview),
       In(soul_gob, txt_soul_preview), equipment, nothing_text, forever, temporary);
FIELDS(NewbieResourcePreviewUI, btn_close, card);
FIELDS(ResourcePreviewButton, Hidden(get_resource_success), Hidden(btn_open_vip_resource_preview));

namespace {

const GvePlayerInGameVO* Me() {
    return dynamic_cast<const GvePlayerInGameVO*>(OwnPlayer::Vo());
}
bool HasPrivilege(const PlayerInGameVO& player, Privilege privilege) {
    return player.GetVipPrivilegeValue(privilege).has_value();
}

}  // namespace

// ---- gold and souls all the time

void VipResourcePreviewUI::OnShow() {
    CardShopUI::OnShow();
    Listen(EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(BattleUserDBManager::Instance().current_session_id),
           Bind<&VipResourcePreviewUI::Refresh>(this));
}

void VipResourcePreviewUI::Open() {
    const GvePlayerInGameVO* me = Me();
    if (!me) return;
    Object().SetActive(true);
    forever->SetData(1, *me);
    temporary->SetData(5, *me);
    Refresh();
}

void VipResourcePreviewUI::Refresh() {
    const GvePlayerInGameVO* me = Me();
    if (!me) return Close();
    const engine::Fixed gold = me->vip_preview_gold, soul = me->vip_preview_soul;
    const Equipment item = *me->vip_preview_equipment.Get();
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(me->game_mode);
    std::string title = TextOf("SYSTEM_TIPS_1097");
    if (battle && (gold > 0 || soul > 0))
        title = TextOf("SYSTEM_TIPS_1096", {std::to_string(battle->current_wave())}) + title;
    txt_title->SetValue(title);
    gold_gob.SetActive(gold > 0);
    txt_gold_preview->SetValue(TextOf("SYSTEM_TIPS_1100", {std::to_string(gold.ToInt())}));
    soul_gob.SetActive(soul > 0);
    txt_soul_preview->SetValue(TextOf("SYSTEM_TIPS_1099", {soul.ToText()}));
    equipment.SetActive(item != nullptr);
    if (item) equipment->Show(EquipmentLook::Of(*item));
    nothing_text.SetActive(gold <= 0 && soul <= 0 && !item);
}

// ---- gold at once

void NewbieResourcePreviewUI::Open() {
    const GvePlayerInGameVO* me = Me();
    if (!me) return;
    Object().SetActive(true);
    card->SetData(3, *me);
}

// ---- the button

void ResourcePreviewButton::OnShow() {
    OwnPlayerView::OnShow();
    // The button joins the row of other offers, wherever that lies.
    const BattleHud* hud = BattleHud::Current();
    if (SceneObject* offers = hud ? hud->BattleSceneFind("offers") : nullptr) {
        btn_open_vip_resource_preview->Object().SetParent(offers);
        btn_open_vip_resource_preview->Object().MoveToBack();
    }
    Listen(btn_open_vip_resource_preview, Bind<&ResourcePreviewButton::OpenVipResourcePreview>());
    Listen(EVENT_DEFINE::BUY_VIP_SUCCESS(BattleUserDBManager::Instance().current_session_id),
           Bind<&ResourcePreviewButton::BuyResourceSuccess>(this));
}

void ResourcePreviewButton::Refresh(const PlayerInGameVO& me) {
    btn_open_vip_resource_preview.SetActive(
        BattleUserDBManager::Instance().userDB.current_game_mode == GameMode::gve &&
        Store<FunctionOpening>().IsOpenVipResoureBattle() &&
        (!HasPrivilege(me, Privilege::SOUL_UP) || !HasPrivilege(me, Privilege::GOLD_ADD)));
}

void ResourcePreviewButton::OpenVipResourcePreview() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    if (!HasPrivilege(*me, Privilege::SOUL_UP)) {
        HallScreens::OpenAnywhere<VipResourcePreviewUI>([](VipResourcePreviewUI& screen) { screen.Open(); });
    } else if (!HasPrivilege(*me, Privilege::GOLD_ADD)) {
        HallScreens::OpenAnywhere<NewbieResourcePreviewUI>(
            [](NewbieResourcePreviewUI& screen) { screen.Open(); });
    }
}

void ResourcePreviewButton::BuyResourceSuccess(const std::vector<int32_t>& cards) {
    constexpr Privilege money[] = {Privilege::GOLD_ADD, Privilege::SOUL_ADD, Privilege::SOUL_UP,
                                   Privilege::KILL_ENEMY_ADD_GOLD};
    const auto brings_money = [&](int32_t card) {
        return std::ranges::any_of(
            ShopConfigManager::Instance().GetVipPrivileges(card), [&](const VipPrivilegeVO* privilege) {
                return std::ranges::count(money, static_cast<Privilege>(privilege->vip_type)) > 0;
            });
    };
    if (std::ranges::none_of(cards, brings_money)) return;
    get_resource_success.SetActive(true);
    CallLater(2, [this] { get_resource_success.SetActive(false); });
}

}  // namespace game
