#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

#include "ui/heroes/bond_row.h"
#include "ui/heroes/skill_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A hero's skills, then whom he fights better with.
struct HeroTraitsAdapter : MixedListOf<Kind<ShownSkill, SkillRow>, Kind<Bond, FetterItem>> {
    // Of another player's hero: the cards in his bonds count as good as his own one.
    bool is_others = false;

    // `is_there` says it of the heroes in his bonds.
    // Touched, each tells of itself, or `tell` does.
    void SetHero(int32_t skin, int32_t quality, const std::function<bool(int32_t hero)>& is_there,
                 const std::function<void(bool is_skill, const std::string& id)>& tell = {});
};
using HeroInfoSkill = HeroTraitsAdapter;
using HeroInfoFetter = HeroTraitsAdapter;
using HeroFetterInfoUI = HeroTraitsAdapter;
using HeroInfoSkill_V2 = HeroTraitsAdapter;
using HeroInfoFetter_V2 = HeroTraitsAdapter;

// What he's good for: a painted label for each, as far as there are some.
void ShowHeroStyles(std::span<const Widget<Picture>> labels, int32_t skin);

}  // namespace game
