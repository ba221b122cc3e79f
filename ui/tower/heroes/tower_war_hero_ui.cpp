#include "ui/tower/heroes/tower_war_hero_ui.h"

#include <algorithm>

#include "app/services/sound_play_manager.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerWarHeroUI, portrait, heroGridAdapter, no_gob, heroBackPackUI, name_text, facts_text, desc_text,
       Hidden(edit_button), start_button, close_button, heroTeamUI);

void TowerWarHeroUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerWarHeroUI::Close>(this));
    Listen(start_button, Bind<&TowerWarHeroUI::StartClick>(this));
    Listen(edit_button, engine::Callback<void()>([this] { heroTeamUI->Open(); }));
    const engine::Callback<void()> show_facts(
        [this] { facts_text->SetValue(TowerHeroFacts(choose_hero_id_)); });
    Listen(tower::wear, show_facts);
    Listen(tower::take_off, show_facts);
    Listen(tower::move_piece, show_facts);
    Listen(tower::set_line_up, Bind<&TowerWarHeroUI::TakeLineUp>(this));
    Listen(EVENT_DEFINE::TOWER_REFRESH_RESOURCE, Bind<&TowerWarHeroUI::Refresh>(this));  // a late reward
    heroBackPackUI->shows_hero = Bind<&TowerWarHeroUI::ShowsHero>(this);
}

// His picture and his card take equipment for him.
bool TowerWarHeroUI::ShowsHero(engine::Vec2 point) {
    const auto is_his_card = [this](const SceneObject* hit) {
        const auto* card = hit->GetAbove<TowerHeroItem>();
        return card && card->HeroId() == choose_hero_id_;
    };
    return engine::Area::Of(portrait->Object())->ContainsScreenPoint(point) ||
           std::ranges::any_of(engine::Pointer::HitsAt(point), is_his_card);
}

void TowerWarHeroUI::Open(bool is_battle) {
    Object().SetActive(true);
    start_button.SetActive(is_battle);
    choose_hero_id_ = -1;
    UpdateHeroList();
}

void TowerWarHeroUI::UpdateHeroList() {
    const std::vector<int32_t> heroes = TowerFighters();
    const bool is_there = std::find(heroes.begin(), heroes.end(), choose_hero_id_) != heroes.end();
    no_gob.SetActive(heroes.empty());
    start_button->SetInteractable(!heroes.empty());
    if (!is_there) ChooseHero(heroes.empty() ? -1 : heroes.front());
    FillLater(heroGridAdapter, Bind<&TowerWarHeroUI::Fill>(this), Then::ToStart);
}

void TowerWarHeroUI::Refresh() {
    UpdateHeroList();
    ChooseHero(choose_hero_id_);
}

void TowerWarHeroUI::TakeLineUp() {
    UpdateHeroList();
    heroTeamUI->Close();
}

void TowerWarHeroUI::Fill() {
    std::vector<TowerHeroItem::Hero> rows;
    for (const int32_t id : TowerFighters()) rows.push_back({.id = id, .is_chosen = id == choose_hero_id_});
    heroGridAdapter->SetData(rows, Bind<&TowerWarHeroUI::ChooseHero>(this));
}

void TowerWarHeroUI::ChooseHero(int32_t hero) {
    choose_hero_id_ = hero;
    const SkinDataVO* skin = hero != -1 ? HeroConfigManager::Instance().GetSkinData(hero) : nullptr;
    portrait.SetActive(skin != nullptr);
    if (skin) SetAddressableRawImage(portrait, engine::Concat("hero/", TowerSkinOf(hero), "/portrait"));
    name_text->SetValue(skin ? TextOf(skin->name) : "");
    name_text->SetColor(QualityColors::GetHeroColorByIndex(
        FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::colour)));
    facts_text->SetValue(skin ? TowerHeroFacts(hero) : "");
    desc_text->SetValue(skin ? TextOf(skin->desc) : "");
    if (skin) {
        heroBackPackUI->Open(hero);
    } else {
        heroBackPackUI->Close();
    }
    if (heroGridAdapter->IsInitialized()) Fill();
    EVENT_DEFINE::TOWER_WAR_CHOOSE_HERO.Raise();
}

// The tower's state listens to the answer and begins the battle.
void TowerWarHeroUI::StartClick() {
    constexpr int32_t to_battle = 354;
    Ask(start_button, tower::enter_battle);
    Lock(close_button, tower::enter_battle);  // or the battle would begin when he has turned to another climb
    SoundPlayManager::Instance().PlayFunctionSound(to_battle);
}

}  // namespace game
