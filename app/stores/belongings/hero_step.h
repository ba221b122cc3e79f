#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "app/stores/belongings/item_any_info.h"

namespace game {

// The next step up of a hero whom the player has, what it costs him, and what is still in its way.
//
//     const HeroStep step = HeroStep::ToLevel(skin);
//     button->SetInteractable(step.IsOpen() && !step.Missing());
struct HeroStep {
    enum class To { Nothing, Level, Break, Quality };

    static constexpr int32_t experience_item = 100133;  // stands for the pool of all heroes

    // Nothing at the highest one, and for a hero who isn't his.
    static HeroStep ToLevel(int32_t skin);  // or through the break that leads to it
    static HeroStep ToQuality(int32_t skin);
    // The next break on his way, even if it's some levels ahead.
    static HeroStep ToBreak(int32_t skin);
    // What the player would take now: a quality or a break that he can pay, else the next level.
    static HeroStep Best(int32_t skin);

    bool IsOpen() const { return to != To::Nothing && needed_quality == 0 && !needed_others; }
    // Which of its items he has enough of; the first one if he has of several, or of none.
    size_t OwnedItem() const;
    // The first thing that he has too little of, paid with this one of the items, and how much he lacks.
    std::optional<ItemAnyInfo> Missing(size_t choice) const;
    std::optional<ItemAnyInfo> Missing() const { return Missing(OwnedItem()); }
    std::optional<ItemAnyInfo> MissingResource() const;
    int32_t MissingCards() const;

    To to = To::Nothing;
    int32_t skin = 0;
    int32_t level = 0;  // that it leads to, from 0; or the quality

    int64_t experience = 0;
    int32_t cards = 0;               // of this hero
    std::vector<ItemAnyInfo> items;  // he pays one of them
    std::optional<ItemAnyInfo> resource;

    bool is_lent = false;        // others have lifted him to his level: it isn't his to raise
    int32_t needed_quality = 0;  // first; 0: none
    // So many heroes of the same colour must have come so far.
    struct Others {
        int32_t count = 0;
        int32_t level = 0;  // from 0
    };
    std::optional<Others> needed_others;
};

}  // namespace game
