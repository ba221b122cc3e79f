#include "ui/battle/heroes/battle_hero_face.h"

#include <string>

#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

void BattleHeroFace::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(population_text));
}

void BattleHeroFace::ShowCard(int32_t skin) {
    ShowSkin(skin);
    SetGrowth({});
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    population_text->SetValue(std::to_string(FieldOf(hero, &HeroDataVO::population)));
}

}  // namespace game
