#include "ui/team_preparation/arrays/battle_array_hero_operation_ui.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

FIELDS(BattleArrayOperationEquipItem, face, unload_button, operationUI);
FIELDS(BattleArrayHeroOperationUI, face, hero_styles, attributes, traits, equip_button, alchemy_button,
       operationEquipItems, array_clear_button, close_button, equipmentDesc);

using Sort = BattleArrayOperationEquipItem::Sort;

// ---- a place for an item

void BattleArrayOperationEquipItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = [this] {
        if (equipment_id_ != -1) operationUI->Explain(equipment_id_, sort_);
    };
    Listen(unload_button, [this] { EVENT_DEFINE::BATTLE_ARRAY_UNLOAD_EQUIP.Raise(hero_id_, equipment_id_); });
}

void BattleArrayOperationEquipItem::SetData(int32_t hero, int32_t equip, Sort sort, bool is_edit) {
    hero_id_ = hero;
    equipment_id_ = equip;
    sort_ = sort;
    face->Show(equip == -1             ? EquipmentLook()
               : sort == Sort::Alchemy ? EquipmentLook::OfAlchemy(equip)
                                       : EquipmentLook::OfConfig(equip));
    unload_button.SetActive(equip != -1 && is_edit && sort == Sort::Usual);
}

// ---- the hero

void BattleArrayHeroOperationUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BattleArrayHeroOperationUI::Close>(this));
    Listen(equip_button, [this] { SetPage(Sort::Usual); });
    Listen(alchemy_button, [this] { SetPage(Sort::Alchemy); });
    Listen(array_clear_button, [this] {
        EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO.Raise(info_.hero_id);
        Close();
    });
}

void BattleArrayHeroOperationUI::Open(const BattleArrayHeroInfo& info, const std::vector<int32_t>& heroes,
                                      bool use_skin) {
    info_ = info;
    Object().SetActive(true);
    const HeroCollection& own = Store<HeroCollection>();
    const int32_t shown = use_skin ? own.WornSkin(info.hero_id) : info.hero_id;
    const int32_t quality = own.GetHeroCardQuality(shown);
    face->ShowSkin(shown);
    ShowHeroStyles(hero_styles, shown);
    attributes->Show({.skin = shown, .quality = quality, .level = own.GetGveHeroCardLevel(shown)});
    FillLater(
        traits,
        [this, shown, quality, heroes] {
            traits->SetHero(shown, quality, [&](int32_t member) { return Has(heroes, member); });
        },
        Then::ToStart);
    array_clear_button.SetActive(is_edit);
    equipmentDesc->Close();
    SetPage(Sort::Usual);
}

void BattleArrayHeroOperationUI::SetPage(Sort page) {
    page_ = page;
    equip_button->SetStyle(page == Sort::Usual ? Button::Style::Chosen : Button::Style::Row);
    alchemy_button->SetStyle(page == Sort::Alchemy ? Button::Style::Chosen : Button::Style::Row);
    ShowEquips(info_);
}

void BattleArrayHeroOperationUI::ShowEquips(const BattleArrayHeroInfo& info) {
    info_ = info;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(info.hero_id);
    const bool is_usual = page_ == Sort::Usual;
    const auto places = static_cast<size_t>(
        std::max(FieldOf(hero, is_usual ? &HeroDataVO::equip_max : &HeroDataVO::alchemy_equip_default), 0));
    const std::vector<int32_t>& equips = is_usual ? info.equip_list : info.equip_alchemy_list;
    for (const Widget<Button>& page : {equip_button, alchemy_button}) page.SetActive(has_alchemy);
    for (size_t place = 0; place < operationEquipItems.size(); ++place) {
        operationEquipItems[place].SetActive(place < places);
        if (place < places)
            operationEquipItems[place]->SetData(info.hero_id, place < equips.size() ? equips[place] : -1,
                                                page_, is_edit);
    }
}

void BattleArrayHeroOperationUI::Explain(int32_t equip, Sort sort) {
    if (sort == Sort::Usual) {
        equipmentDesc->SetData(equip);
    } else {
        equipmentDesc->SetAlchemyData(equip);
    }
}

}  // namespace game
