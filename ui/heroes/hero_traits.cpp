#include "ui/heroes/hero_traits.h"

#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "app/services/sprite_manager.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

void HeroTraitsAdapter::SetHero(int32_t skin, int32_t quality,
                                const std::function<bool(int32_t hero)>& is_there,
                                const std::function<void(bool is_skill, const std::string& id)>& tell) {
    const auto told = [&](bool is_skill, const std::string& id) {
        return tell ? Callback<void()>([tell, is_skill, id] { tell(is_skill, id); }) : Callback<void()>();
    };
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    const SkinDataVO* look = heroes.GetSkinData(skin);
    std::vector<std::variant<ShownSkill, Bond>> items;
    for (const std::string& id :
         {FieldOf(look, &SkinDataVO::skill_id), FieldOf(look, &SkinDataVO::passive_skill_id)}) {
        if (!id.empty() && id != "empty") items.emplace_back(ShownSkill{id, skin, quality, told(true, id)});
    }
    for (const std::string& id : FieldOf(heroes.GetHeroData(skin), &HeroDataVO::fetters_id)) {
        Bond bond = Bond::Of(id, is_there);
        bond.tell = told(false, id);
        if (is_others) bond.quality = quality;
        if (bond.IsOfSeason()) items.emplace_back(std::move(bond));
    }
    SetItems(items);
    if (std::exchange(skin_, skin) != skin) SetNormalizedPosition(1);
}

void ShowHeroStyles(std::span<const Widget<Picture>> labels, int32_t skin) {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    size_t shown = 0;
    for (int32_t style = 0; style < 16 && shown < labels.size(); ++style) {
        if ((FieldOf(hero, &HeroDataVO::hero_style) >> style & 1) == 0) continue;
        // The picture of the label is also its text, so a style without one isn't shown.
        if (!SpriteManager::HasHeroStyleSprite(style)) continue;
        labels[shown].SetActive(true);
        SpriteManager::SetHeroStyleSprite(labels[shown++], style);
    }
    for (; shown < labels.size(); ++shown) labels[shown].SetActive(false);
}

}  // namespace game
