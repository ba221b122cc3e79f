#pragma once

#include "engine/core/callback.h"
#include "ui/heroes/hero_face.h"
#include "ui/tower/tower_screen.h"

namespace game {

// A hero in the lists of a climb, with his level there and his price.
class TowerHeroItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnClickAction() override;

    struct Hero {
        int32_t id = 0;
        bool is_chosen = false;
        int32_t price = -1;  // in gold; -1: none
        bool can_pay = true;
    };
    void SetData(const Hero& hero, const engine::Callback<void(int32_t)>& chosen);
    int32_t HeroId() const { return hero_id_; }

    Widget<SceneObject> price_gob;
    Widget<Text> price_text, star_text;

  private:
    int32_t hero_id_ = 0;
    engine::Callback<void(int32_t)> chosen_;
};

// The item's names in the lists of heroes who begin, join, replace another and fight.
using TowerInitHeroItem = TowerHeroItem;
using TowerRecruitHeroItem = TowerHeroItem;
using TowerReplaceHeroItem = TowerHeroItem;
using TowerWarHeroItem = TowerHeroItem;

// Sorts heroes for the lists of a climb: rare and strong ones first.
std::vector<int32_t> SortTowerHeroes(std::vector<int32_t> heroes);
// The heroes who fight in the climb: rare ones first, and then the newest.
std::vector<int32_t> TowerFighters();

// How a hero looks in a climb: with the skin that he wears, or as what he fights.
int32_t TowerSkinOf(int32_t hero);
// The main facts about a hero and his equipment in a line: "力量英雄，攻击 220，射程 5".
std::string TowerHeroFacts(int32_t hero);
// The attack that the hero has with this equipment.
int64_t TowerHeroAttack(int32_t hero, std::span<const int32_t> equipment);
// Ids of the equipment that the hero wears.
std::vector<int32_t> TowerEquipmentOf(int32_t hero);

}  // namespace game
