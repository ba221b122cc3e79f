#pragma once

#include "engine/core/callback.h"
#include "ui/heroes/hero_face.h"
#include "ui/tower/tower_screen.h"

namespace game {

// A hero of a climb, in all of its lists: with the growth that the climb knows, and what he costs.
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

    Widget<SceneObject> price_gob;
    Widget<Text> price_text, star_text;

  private:
    int32_t hero_id_ = 0;
    engine::Callback<void(int32_t)> chosen_;
};

// Who begins, joins, comes for somebody else, and fights.
using TowerInitHeroItem = TowerHeroItem;
using TowerRecruitHeroItem = TowerHeroItem;
using TowerReplaceHeroItem = TowerHeroItem;
using TowerWarHeroItem = TowerHeroItem;

// The order of heroes in the lists of a climb: rare and strong ones first.
std::vector<int32_t> SortTowerHeroes(std::vector<int32_t> heroes);

// What kind of fighter somebody is with what he wears, in a line: "力量英雄，攻击 220，射程 5".
std::string TowerHeroFacts(int32_t hero);
// How hard he hits, wearing these items.
int64_t TowerHeroAttack(int32_t hero, std::span<const int32_t> equipment);
// Those that he wears.
std::vector<int32_t> TowerEquipmentOf(int32_t hero);

}  // namespace game
