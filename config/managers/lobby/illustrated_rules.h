#pragma once

#include <cstdint>

#include "config/records/player.h"

// What can be entered into the illustrated book, and what it brings. "drawn" is how often that has been done
// for the hero or the accessory.
namespace game {

enum class IllustratedType : int32_t { Hero = 1, PetAccessory = 2, Fetters = 3 };

struct IllustratedRules {
    // Once as he comes, and again with each better quality.
    static bool CanDrawHero(int32_t quality, int32_t drawn) { return quality >= drawn; }
    // Once for each star.
    static bool CanDrawAccessory(int32_t star, int32_t drawn) { return star > drawn; }

    // The next reward, if there is enough experience for it; null otherwise.
    static const IllustratedConfigVO* NextReward(const tolvi::Rows<IllustratedConfigVO>& rewards,
                                                 int32_t experience, int32_t claimed) {
        const bool is_there = claimed >= 0 && claimed < static_cast<int32_t>(rewards.Count());
        const IllustratedConfigVO* next = is_there ? &rewards[static_cast<size_t>(claimed)] : nullptr;
        return next && experience >= next->exp ? next : nullptr;
    }
};

}  // namespace game
