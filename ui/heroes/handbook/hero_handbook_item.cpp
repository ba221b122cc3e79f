#include "ui/heroes/handbook/hero_handbook_item.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/skins/skin_buy_ui.h"

namespace game {

void HeroHandbookItem::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(lvup_bar, lvup_pro, Hidden(lvup_gob), Hidden(break_gob), Hidden(star_gob),
                          experice_text, open_get_text, Hidden(skin_icon), Hidden(activity_get_gob),
                          Hidden(battle_array_gob), Hidden(resonance_gob), handbookUI));
}

namespace {

// How long it is until the player can get this hero; empty when that isn't known.
std::string ComesIn(int32_t hero) {
    constexpr int64_t day = 86'400;
    const int32_t* const time = Store<HeroCollection>().heroStateInfo.next_hero_dict.Find(hero);
    if (!time) return {};
    const int64_t days = (*time - Server::Now() / 1000) / day;
    return TextOf("SYSTEM_TIPS_1069", {engine::Concat(days, TextOf("SYSTEM_TIPS_50"))});
}

// Also of a hero whom the player hasn't got; 0 at the highest one.
int32_t CardsForNextQuality(int32_t hero) {
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(hero);
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(hero);
    return quality < config.GetHeroQualityLimit(colour)
               ? FieldOf(config.GetHeroQualityUpVO(colour, quality), &HeroQualityUpVO::cost_card_num)
               : 0;
}

bool HasSkinOnSale(int32_t hero) {
    return std::ranges::any_of(SkinBuyUI::OnSale(),
                               [&](int32_t skin) { return HeroUtils::GetHeroConfigId(skin) == hero; });
}

}  // namespace

void HeroHandbookItem::SetData(const Shown& shown) {
    const HeroCollection& heroes = Store<HeroCollection>();
    hero_id_ = shown.hero;
    const bool is_owned = heroes.HasGveHero(hero_id_), is_on_trial = heroes.IsUseExpericeHeroCard(hero_id_);
    shows_skin_name = true;
    Show(hero_id_);
    Mark({.owned = is_owned || is_on_trial, .chosen = shown.is_chosen});
    const int32_t state = heroes.GetState(hero_id_);
    lvup_gob.SetActive(state == 1);
    break_gob.SetActive(state == 2);
    star_gob.SetActive(state == 3);
    const int32_t cards = heroes.GetGveHeroCardNum(hero_id_), needed = CardsForNextQuality(hero_id_);
    lvup_pro->SetValue(needed > 0 ? engine::Concat(cards, '/', needed) : TextOf("SYSTEM_TIPS_596"));
    lvup_bar->SetValue(needed > 0 ? static_cast<float>(cards) / static_cast<float>(needed) : 1);
    experice_text->SetValue(is_on_trial ? TextOf("HERO_ON_TRIAL") : "");
    open_get_text->SetValue(ComesIn(hero_id_));
    skin_icon.SetActive(HasSkinOnSale(hero_id_));
    activity_get_gob.SetActive(HandbookFilter::IsOfActivity(hero_id_));
    battle_array_gob.SetActive(handbookUI && handbookUI->IsInBattleArray(hero_id_));
    const bool is_lifted = heroes.HeroResonance(hero_id_);
    resonance_gob.SetActive(is_lifted);
    if (is_lifted) resonance_gob->SetResonanceLevel(heroes.GetGveHeroCardLevel(hero_id_));
    if (TutorialMainManager::Instance().IsRuning())
        EVENT_DEFINE::ON_MAINTUTORIAL_LISTREFRESH_EVENT.Raise(Object().Path());
}

void HeroHandbookItem::OnClickAction() {
    handbookUI->Choose(hero_id_);
}

}  // namespace game
