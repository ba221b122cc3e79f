#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

#include "ui/heroes/bond_row.h"
#include "ui/heroes/skill_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The skills of a hero, followed by his bonds.
struct HeroTraitsAdapter : MixedListOf<Kind<ShownSkill, SkillRow>, Kind<Bond, FetterItem>> {
    // For a hero of another player: the cards in his bonds are taken to be as good as he is.
    bool is_others = false;

    // Shows a hero. `is_there` tells which heroes of his bonds are present. A touch on a row opens its
    // description, or calls `tell`.
    void SetHero(int32_t skin, int32_t quality, const std::function<bool(int32_t hero)>& is_there,
                 const std::function<void(bool is_skill, const std::string& id)>& tell = {});

  private:
    int32_t skin_ = 0;
};
using HeroInfoSkill = HeroTraitsAdapter;
using HeroInfoFetter = HeroTraitsAdapter;
using HeroFetterInfoUI = HeroTraitsAdapter;
using HeroInfoSkill_V2 = HeroTraitsAdapter;
using HeroInfoFetter_V2 = HeroTraitsAdapter;

// Shows a label for each of the hero's styles, as long as there are labels.
void ShowHeroStyles(std::span<const Widget<Picture>> labels, int32_t skin);

}  // namespace game
