#include "ui/battle/bonds/gve_fetter_ui.h"

#include <algorithm>
#include <utility>
#include <variant>

#include "app/services/red_dot_manager.h"
#include "base/string_data.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/perks/perk_icon.h"
#include "ui/battle/perks/perk_progress.h"

namespace game {

FIELDS(HykesItem, icon, name_text, level_text, desc_text);
FIELDS(HykesEquipItem, face, name_text, desc_text, receive_button);
FIELDS(GveFetterUI, In(window_gob, close_button, gveFetterBasicListAdapter));
FIELDS(HykesUI, bg_gob, fetter_button, hykes_icons);

void HykesItem::SetData(int32_t hykes_id) {
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    ShowPerkIcon(icon, hykes_id);
    name_text->SetValue(perk ? texts.GetString(perk->name) : "");
    desc_text->SetValue(perk ? texts.GetString(perk->desc) : "");
    const PlayerInGameVO* me = OwnPlayer::Vo();
    level_text->SetValue(me && perk ? PerkProgress::Of(*me, *perk) : "");
}

void HykesEquipItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(receive_button, Bind<&HykesEquipItem::Receive>(this));
}

void HykesEquipItem::SetData(const Equipment& item) {
    smid_ = item->smid;
    const EquipmentLook look = EquipmentLook::Of(*item);
    face->Show(look);
    name_text->SetValue(look.name);
    name_text->SetColor(look.Color());
    desc_text->SetValue(look.Effect());
}

void HykesEquipItem::Receive() const {
    SendCommand({static_cast<int32_t>(FrameSyncActionType::receive_hykes_equip), smid_});
}

// ---- perks and bonds

void GveFetterUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&GveFetterUI::CloseFetterUI>(this));
}

void GveFetterUI::Refresh(const PlayerInGameVO& me) {
    std::vector<std::variant<Equipment, int32_t, Bond>> items;
    for (const Equipment& item : me.hykes_equip.GetReadOnlyArray()) items.emplace_back(item);
    for (const int32_t perk : HykesInGameManager::Instance().GetHykesIdList(me.session_id)) {
        items.emplace_back(perk);
    }
    std::vector<Bond> bonds;
    const auto possible = me.has_compose_fetter_list.Get();
    for (const std::string& id : *possible) {
        bonds.push_back(Bond::Of(id, [&](int32_t hero) { return me.HasHeroInBattleFiled(hero); }));
    }
    std::stable_sort(bonds.begin(), bonds.end(), Bond::IsBefore);
    for (Bond& bond : bonds) items.emplace_back(std::move(bond));
    FillLater(gveFetterBasicListAdapter, [this, items] { gveFetterBasicListAdapter->SetItems(items); });
}

// ---- the way there

void HykesUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(fetter_button, Bind<&HykesUI::OpenFetter>());
}

void HykesUI::Refresh(const PlayerInGameVO& me) {
    const auto perks = HykesInGameManager::Instance().GetHykesIdList(me.session_id);
    const bool has_items = me.hykes_equip.Count() > 0;
    bg_gob.SetActive(perks.Count() > 0 || has_items || !me.has_compose_fetter_list.Get()->empty());
    if (bg_gob) RedDotManager::ShowRedDot(*bg_gob, has_items);
    if (bg_gob) {
        constexpr float icon = 40, edges = 16, height = 44;
        const auto icons = static_cast<float>(1 + std::min(perks.size(), hykes_icons.size()));
        engine::Area::Of(*bg_gob)->SetLayout(engine::AreaLayout::At(0, 0, edges + icon * icons, height));
    }
    for (size_t i = 0; i < hykes_icons.size(); ++i) {
        const bool is_there = i < perks.size();
        hykes_icons[i].SetActive(is_there);
        if (is_there) ShowPerkIcon(hykes_icons[i], perks.begin()[i]);
    }
}

void HykesUI::OpenFetter() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*hud->fetter_ui);
}

}  // namespace game
