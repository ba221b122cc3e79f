#include "ui/settlement/settlement_pop_ups.h"

#include <utility>

#include "engine/templates/fields.h"
#include "ui/main/level_up_tips.h"

namespace game {

FIELDS(BattleAdvertisePopUI, btn_close, btn_ad, btn_cancel);
FIELDS(SettlementRewardUI, bg_animation, resource_rewardIcons, items_rewardIcons, close_button);
FIELDS(SettlementEquipmentDescUI, outside_button, equipmentDescUI, close_button);

void BattleAdvertisePopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_ad, Bind<&BattleAdvertisePopUI::ShowAdvertise>(this));
    Listen(btn_close, Bind<&BattleAdvertisePopUI::Close>(this));
    Listen(btn_cancel, Bind<&BattleAdvertisePopUI::Close>(this));
}

void BattleAdvertisePopUI::Open(std::function<void()> cb) {
    show_cb_ = std::move(cb);
    Object().SetActive(true);
}

void BattleAdvertisePopUI::ShowAdvertise() {
    if (const std::function<void()> shown = std::exchange(show_cb_, nullptr)) shown();
    Close();
}

void SettlementRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&SettlementRewardUI::OnClose>(this));
    bg_animation->ClearTracks();
    bg_animation->Play("animation");
}

void SettlementRewardUI::Open(const S2C_UserReward& data, const S2C_UserReward& given_data) {
    Object().SetActive(true);
    for (const auto& [icons, reward] :
         {std::pair(resource_rewardIcons, &data), std::pair(items_rewardIcons, &given_data)}) {
        icons->SetRewardAnimatin(false);
        icons->SetShowName(true, false);
        icons->SetData(*reward);
    }
}

void SettlementRewardUI::OnClose() {
    Object().SetActive(false);
    ShowPopTips();
}

void SettlementEquipmentDescUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(outside_button, Bind<&SettlementEquipmentDescUI::Close>(this));
    Listen(close_button, Bind<&SettlementEquipmentDescUI::Close>(this));
}

void SettlementEquipmentDescUI::SetData(const EquipmentLook& look) {
    Object().SetActive(look.IsKnown());
    equipmentDescUI->Show(look);
}

}  // namespace game
