#include "ui/battle/heroes/hero_replacement_ui.h"

#include "app/text/text_of.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/battle_all_tips_ui.h"

namespace game {

FIELDS(HeroReplacementItem, replacementUI, face, equipment, btn_desc);
FIELDS(HeroReplacementUI, title_text, items, btn_ok);

// ---- a card

void HeroReplacementItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&HeroReplacementItem::Choose>(this);
    face->held = Bind<&HeroReplacementItem::OnOpenDesc>(this);
    equipment->tapped = Bind<&HeroReplacementItem::Choose>(this);
    Listen(btn_desc, Bind<&HeroReplacementItem::OnOpenDesc>(this));
}

void HeroReplacementItem::ShowHero(int32_t skin_id) {
    id_ = skin_id;
    item_ = nullptr;
    Object().SetActive(skin_id != -1);
    face.SetActive(true);
    equipment.SetActive(false);
    face->ShowCard(skin_id);
}

void HeroReplacementItem::ShowItem(const Equipment& item) {
    id_ = item ? item->smid : -1;
    item_ = item;
    Object().SetActive(item != nullptr);
    face.SetActive(false);
    equipment.SetActive(true);
    if (item) equipment->Show(EquipmentLook::Of(*item));
}

void HeroReplacementItem::Mark(bool is_chosen) const {
    face->Mark({.chosen = is_chosen});
    equipment->Mark({.chosen = is_chosen});
}

void HeroReplacementItem::Choose() {
    replacementUI->Choose(id_);
}

void HeroReplacementItem::OnOpenDesc() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    if (item_) return hud->battleAllTipsUI->ShowEquipTips(item_, -1, equipment);
    hud->ShowHeroDetail(id_, ShopOperationOpenType::none);
}

// ---- both

void HeroReplacementUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_ok, Bind<&HeroReplacementUI::OkBtnClick>(this));
}

// Forgets the last offer, which may never have been answered.
void HeroReplacementUI::Open(CommandCode<void(int32_t, int32_t)> command, int32_t replaced, int32_t card) {
    command_ = command;
    replaced_ = replaced;
    card_ = card;
    Object().SetActive(true);
    Choose(-1);
}

void HeroReplacementUI::Refresh(const PlayerInGameVO& me) {
    const bool is_there = card_ != -1 ? me.hero_backpack[replaced_] == card_
                                      : static_cast<bool>(Wardrobe::Find(me.equipment_backpack, replaced_));
    if (!is_there) Close();
}

void HeroReplacementUI::SetHeroData(int32_t bench_slot, const std::vector<int32_t>& skins) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    Open(command::hero_replace_select, bench_slot, me->hero_backpack[bench_slot]);
    title_text->SetValue(TextOf("CHOOSE_HERO"));
    for (size_t i = 0; i < items.size(); ++i) items[i]->ShowHero(i < skins.size() ? skins[i] : -1);
}

void HeroReplacementUI::SetEquipData(int32_t equipment_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const auto offers = me ? me->equipment_recast_list.GetReadOnlyArray() : tolvi::FixedArray<Equipment>();
    if (offers.Count() == 0) return;  // it has been answered meanwhile
    Open(command::equip_recast_select, equipment_smid);
    title_text->SetValue(TextOf("CHOOSE_EQUIPMENT"));
    for (int32_t i = 0; i < static_cast<int32_t>(items.size()); ++i)
        items[static_cast<size_t>(i)]->ShowItem(i < offers.Count() ? offers[i] : nullptr);
}

void HeroReplacementUI::Choose(int32_t id) {
    chosen_ = id;
    btn_ok->SetInteractable(id != -1);
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(id != -1 && items[i]->Id() == id);
}

void HeroReplacementUI::OkBtnClick() {
    if (chosen_ != -1 && SendCommand(command_, replaced_, chosen_)) Close();
}

}  // namespace game
