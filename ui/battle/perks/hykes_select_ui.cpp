#include "ui/battle/perks/hykes_select_ui.h"

#include "app/services/sound_play_manager.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/perks/perk_icon.h"

namespace game {

FIELDS(HykesSelectItem, selectUI, choose_button, icon, name_text, desc_text);
FIELDS(HykesSelectUI, In(bg_gob, time_text, close_button, hykes_items, choose_button));
FIELDS(HykesSelectButton, open_button, time_text);

namespace {

constexpr int32_t offered_sound = 313, chosen_sound = 314;

tolvi::FixedArray<int32_t> CurrentOffer() {
    return HykesInGameManager::Instance().GetCurrentSelectingHykes(
        BattleUserDBManager::Instance().current_session_id);
}

}  // namespace

// ---- a perk

void HykesSelectItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&HykesSelectItem::Choose>(this));
}

void HykesSelectItem::SetData(int32_t hykes_id) {
    hykes_id_ = hykes_id;
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    Object().SetActive(perk != nullptr);
    if (!perk) return;
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    ShowPerkIcon(icon, hykes_id);
    name_text->SetValue(texts.GetString(perk->name));
    desc_text->SetValue(texts.GetString(perk->desc));
}

void HykesSelectItem::Choose() {
    selectUI->OnSelectHykes(hykes_id_);
}

// ---- all of them

void HykesSelectUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HykesSelectUI::Close>(this));
    Listen(choose_button, Bind<&HykesSelectUI::Choose>(this));
    FrameCountdown::On(time_text)->Until(HykesInGameManager::Instance().ChooseUntil());
}

void HykesSelectUI::Open(const tolvi::FixedArray<int32_t>& hykes_list) {
    Object().SetActive(true);
    offer_ = hykes_list;
    chosen_ = -1;
    Draw();
    SoundPlayManager::Instance().PlayFunctionSound(offered_sound);
}

void HykesSelectUI::OnSelectHykes(int32_t hykes_id) {
    chosen_ = hykes_id;
    Draw();
}

void HykesSelectUI::Draw() {
    for (size_t i = 0; i < hykes_items.size(); ++i) {
        const bool is_there = i < offer_.size();
        const int32_t perk = is_there ? offer_.begin()[i] : -1;
        hykes_items[i]->SetData(perk);
        hykes_items[i]->choose_button->SetStyle(is_there && perk == chosen_ ? Button::Style::Chosen
                                                                            : Button::Style::Plain);
    }
    choose_button->SetInteractable(offer_.Contains(chosen_));
}

void HykesSelectUI::Choose() {
    if (!offer_.Contains(chosen_)) return;
    if (!SendCommand({static_cast<int32_t>(FrameSyncActionType::hykes_select), chosen_})) return;
    SoundPlayManager::Instance().PlayFunctionSound(chosen_sound);
    Close();
}

// ---- the button

void HykesSelectButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(open_button, Bind<&HykesSelectButton::OpenOffer>(this));
}

void HykesSelectButton::OnStep() {
    const tolvi::FixedArray<int32_t> offer = CurrentOffer();
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    const bool is_open = offer.Count() > 0;
    if (!offer.IsSame(offer_)) {
        offer_ = offer;
        if (is_open) {
            FrameCountdown::On(time_text)->Until(HykesInGameManager::Instance().ChooseUntil());
            OpenOffer();
        } else {
            hud->select_hykes_ui->Close();
        }
    }
    open_button.SetActive(is_open && !hud->select_hykes_ui.Active());
}

void HykesSelectButton::OpenOffer() {
    if (BattleHud* hud = BattleHud::Current()) hud->select_hykes_ui->Open(offer_);
}

}  // namespace game
