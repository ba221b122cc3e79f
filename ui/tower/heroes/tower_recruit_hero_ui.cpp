#include "ui/tower/heroes/tower_recruit_hero_ui.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/system_config_id.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerRecruitHeroUI, title_text, gold_text, heroGridAdapter, empty_gob,
       In(detail_gob, portrait, name_text, desc_text, heroInfoUI), buff_button, give_up_button,
       recruit_button, close_button);

void TowerRecruitHeroUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerRecruitHeroUI::Close>(this));
    Listen(recruit_button, Bind<&TowerRecruitHeroUI::RecruitClick>(this));
    Listen(give_up_button, Bind<&TowerRecruitHeroUI::GiveUpClick>(this));
    Listen(buff_button, engine::Callback<void()>([] { EVENT_DEFINE::TOWER_SHOW_HYKES_TIPS.Raise(); }));
}

int32_t TowerRecruitHeroUI::PriceOf(int32_t hero) {
    const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(hero);
    const auto* row = TowerConfigManager::Instance().GetRecruitCostVO(FieldOf(data, &HeroDataVO::colour));
    return row && row->cost.size() > 1 ? row->cost[1] : 0;
}

int32_t TowerRecruitHeroUI::GetCostGold() {
    int32_t cost = 0;
    for (const int32_t hero : Store().recruit_heros.Keys()) cost += PriceOf(hero);
    return cost;
}

bool TowerRecruitHeroUI::MayJoin(int32_t hero) {
    const SystemVO* excluded =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::TOWER_EXCLUDE_HEROES);
    return !Climb().choosed_heroes.Has(hero) && !Has(FieldOf(excluded, &SystemVO::param), hero);
}

std::vector<int32_t> TowerRecruitHeroUI::GetHeroList(int32_t hero_type, bool is_init_recruit) {
    std::vector<int32_t> heroes;
    for (const int32_t id : is_init_recruit ? game::Store<HeroCollection>().gve_card_package.Keys()
                                            : Climb().owned_heroes.Keys()) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id);
        const bool has_style = hero && (hero->hero_style >> (hero_type & 31) & 1) != 0;
        const bool is_picked = is_init_recruit && Store().recruit_heros.Has(id);
        if (has_style && !is_picked && MayJoin(id)) heroes.push_back(id);
    }
    return heroes;
}

void TowerRecruitHeroUI::Open(int32_t hero_type, bool is_init_recruit) {
    hero_type_ = hero_type;
    Object().SetActive(true);
    close_button.SetActive(is_init_recruit);
    give_up_button.SetActive(!is_init_recruit);
    const auto* kind = TowerConfigManager::Instance().GetDescriptionsVO(3, hero_type);
    title_text->SetValue(kind ? TextOf(kind->name) : "");
    gold_text->SetValue(engine::Concat(HasGold()));
    heroes_ = SortTowerHeroes(GetHeroList(hero_type, is_init_recruit));
    std::stable_partition(heroes_.begin(), heroes_.end(), IsEnough);
    ChooseHero(heroes_.empty() ? -1 : heroes_.front());
    FillLater(heroGridAdapter, Bind<&TowerRecruitHeroUI::Fill>(this), Then::ToStart);
}

void TowerRecruitHeroUI::Fill() {
    std::vector<TowerHeroItem::Hero> rows;
    for (const int32_t id : heroes_)
        rows.push_back(
            {.id = id, .is_chosen = id == choose_hero_id_, .price = PriceOf(id), .can_pay = IsEnough(id)});
    heroGridAdapter->SetData(rows, Bind<&TowerRecruitHeroUI::ChooseHero>(this));
}

void TowerRecruitHeroUI::ChooseHero(int32_t hero) {
    choose_hero_id_ = hero;
    empty_gob.SetActive(hero == -1);
    detail_gob.SetActive(hero != -1);
    if (hero != -1) {
        const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero);
        SetAddressableRawImage(portrait, engine::Concat("hero/", TowerSkinOf(hero), "/portrait"));
        name_text->SetValue(TextOf(FieldOf(skin, &SkinDataVO::name)));
        desc_text->SetValue(TextOf(FieldOf(skin, &SkinDataVO::desc)));
        heroInfoUI->Open(hero, false);
    }
    recruit_button->SetInteractable(hero != -1);
    if (heroGridAdapter->IsInitialized()) Fill();
    EVENT_DEFINE::TOWER_RECRUIT_CHOOSE_HERO_ITEM.Raise();
}

void TowerRecruitHeroUI::RecruitClick() {
    if (!IsEnough(choose_hero_id_)) return UIUtils::ShowTip("WARNING_01");
    Close();
    EVENT_DEFINE::TOWER_RECRUIT_HERO.Raise(hero_type_, choose_hero_id_);
}

void TowerRecruitHeroUI::GiveUpClick() {
    Close();
    EVENT_DEFINE::TOWER_RECRUIT_GIVE_UP.Raise();
}

}  // namespace game
