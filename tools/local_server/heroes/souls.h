#pragma once

#include <cstdint>
#include <vector>

#include "config/records/cards.h"
#include "net/messages/battle.h"
#include "net/messages/heroes.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

class ServerTables;
struct SystemVO;

// What a player has made of the souls of his heroes.
inline constexpr Kept<S2C_HeroSoul> souls_of_heroes{"souls"};

// The soul in a slot of one of his heroes.
class OwnSoul {
  public:
    // Null, so that nothing can be done: he hasn't got the hero, or nobody has such a soul.
    OwnSoul(const ServerTables& tables, const Player& player, S2C_HeroSoul& all, int32_t hero, int32_t slot);

    bool IsThere() const { return soul_ != nullptr; }
    // By the level of the hero, or because it was paid for.
    bool IsOpen() const;
    // The one in the slot before.
    OwnSoul Before() const;
    const HeroSoulVO& Row() const { return *soul_; }
    S2C_HeroSoulInfo& OfHero() const { return all_.soul_map[hero_]; }
    // What he has made of it; places that need no score are open from the beginning.
    S2C_HeroSoulInfoItem& State() const;

    // The kept places as bits: only those that have a buff can be.
    int32_t KeptOf(const std::vector<int32_t>& places) const;
    // Draws for all open places but these. Answers the best one.
    int32_t Refine(int32_t kept, const std::vector<int32_t>& odds, int32_t seed) const;
    void OpenPlace(int32_t place) const;
    // Towards the best value of its kind.
    void Purify(int32_t place, int32_t seed) const;

  private:
    void OpenByScore(S2C_HeroSoulInfoItem& state) const;

    const ServerTables& tables_;
    S2C_HeroSoul& all_;
    int32_t hero_;
    int32_t slot_;
    int32_t level_ = 0;
    const HeroSoulVO* soul_ = nullptr;
};

struct Souls {
    static int32_t ScoreOf(const S2C_HeroSoulInfo& hero);
    // Of any player. Those of the sample players are made up, the same each time.
    static S2C_HeroSoulInfo Of(const Asked& asked, int32_t player, int32_t hero);
    // What they add to heroes in battles.
    static tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> InBattle(const Asked& asked);
    // What another open place adds to what the soul gives by itself.
    static int32_t ExtraOf(const ServerTables& tables, int32_t place, int32_t base_buff);
    // The setting of the second to fourth place; null for others.
    static const SystemVO* SettingOf(const ServerTables& tables, int32_t place);
};

}  // namespace game
