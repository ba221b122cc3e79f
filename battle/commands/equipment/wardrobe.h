#pragma once

#include <cstdint>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/commands/actor.h"
#include "battle/players/player_items.h"

namespace game {

// A kind of items that players own and their heroes wear.
struct Wardrobe {
    using Items = tolvi::ConcurrentList<Equipment>;

    Items* (*owned)(PlayerInGameVO& player);  // null for a player without such items
    Items BasicHero::*worn;
    int32_t (*slots)(const BasicHero& hero);
    const int32_t* (*trigger)(int32_t config_id);  // what an item starts on its hero; null: an unknown item
    const tolvi::EventFamily<engine::Ref<BasicHero>>& changed;

    // The replaced item, unless it is -1, stays with the player even when the new one is refused.
    Refusal Load(const Actor& actor, int32_t hero_smid, int32_t smid, int32_t replace_smid) const;
    Refusal UnLoad(const Actor& actor, int32_t hero_smid, int32_t smid) const;

    // The same without asking, and without a word to triggers and screens.
    void PutOn(const Actor& actor, BasicHero& hero, const Equipment& item, int32_t trigger_id) const;
    // The item belongs to nobody then.
    void TakeOff(BasicHero& hero, const Equipment& item) const;

    void ShowChanged(const Actor& actor, BasicHero& hero) const;

    static int32_t PlaceOf(const Items& items, int32_t smid);  // -1 when it isn't there
    static Equipment Find(const Items& items, int32_t smid);
};

extern const Wardrobe usual_wardrobe, alchemy_wardrobe;
inline constexpr const Wardrobe* wardrobes[] = {&usual_wardrobe, &alchemy_wardrobe};

// All that a hero wears, to be put on again by the one who takes its place.
class Outfit {
  public:
    explicit Outfit(const BasicHero& hero);
    void PutOn(int32_t session_id, int32_t hero_smid) const;

  private:
    tolvi::FixedArray<Equipment> items_, alchemy_;
    int32_t formation_ = -1;
};

}  // namespace game
