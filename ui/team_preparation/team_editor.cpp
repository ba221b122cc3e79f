#include "ui/team_preparation/team_editor.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/long_press.h"
#include "ui/heroes/team_fetters.h"

namespace game {

bool TeamEditor::IsBanCard(int32_t hero) const {
    return Has(ItemAt(ban_pools_.pool_info, ban_card_index_).ban_card_config_ids, hero);
}

void TeamEditor::Toggle(int32_t hero) {
    if (IsInBanPool(hero)) {
        CancelBanPool(hero);
    } else if (!IsBanCard(hero)) {
        GoToCardPool(hero);
    }
}

int32_t TeamEditor::GetAllPopulation() const {
    int32_t population = 0;
    for (const int32_t hero : ban_card_pool_map)
        population += FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::population);
    return population;
}

void TeamHeroCard::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(Hidden(in_pool_gob), editor));
}

void TeamHeroCard::OnShow() {
    HeroFace::OnShow();
    LongPress::On(hero_item_button)->held = [this] { BanPoolHeroInfoUI::Tell(Skin()); };
}

void TeamHeroCard::SetData(int32_t hero) {
    hero_id_ = hero;
    const bool is_owned = Store<HeroCollection>().HasGveHero(hero), is_banned = editor->IsBanCard(hero);
    const bool is_in_team = editor->IsInBanPool(hero);
    Show(hero);
    Mark({.owned = is_owned, .banned = is_banned, .chosen = is_in_team});
    in_pool_gob.SetActive(is_in_team);
    hero_item_button->SetInteractable(is_owned && !is_banned);
}

void TeamHeroCard::OnClickAction() {
    editor->Toggle(hero_id_);
}

}  // namespace game
