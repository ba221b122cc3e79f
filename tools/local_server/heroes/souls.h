#pragma once

#include <cstdint>
#include <vector>

#include "config/records/cards.h"
#include "net/messages/battle_records.h"
#include "net/messages/heroes_records.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

class ServerTables;
struct SystemVO;

// The souls of a player's heroes, as he has refined them.
inline constexpr Kept<S2C_HeroSoul> souls_of_heroes{"souls"};

// The soul in a slot of one of the player's heroes.
class OwnSoul {
  public:
    // IsThere() is false if the player doesn't have the hero, or the hero has no soul in this slot.
    OwnSoul(const ServerTables& tables, const Player& player, S2C_HeroSoul& all, int32_t hero, int32_t slot);

    bool IsThere() const { return soul_ != nullptr; }
    // Whether the hero has the level for it, or the player has paid to open it.
    bool IsOpen() const;
    // The soul in the slot before this one.
    OwnSoul Before() const;
    const HeroSoulVO& Row() const { return *soul_; }
    S2C_HeroSoulInfo& OfHero() const { return all_.soul_map[hero_]; }
    // The buffs of the soul, and which places are open. Places that need no score are open from the start.
    S2C_HeroSoulInfoItem& State() const;

    // The places to keep, as bits. Places without a buff are left out.
    int32_t KeptOf(const std::vector<int32_t>& places) const;
    // Draws new buffs for all open places except the kept ones. Returns the place of the best one.
    int32_t Refine(int32_t kept, const std::vector<int32_t>& odds, int32_t seed) const;
    void OpenPlace(int32_t place) const;
    // Raises the value of a buff towards the highest one of its kind.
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
    // The souls of any player's hero. For sample players they are made up, the same at each call.
    static S2C_HeroSoulInfo Of(const Asked& asked, int32_t player, int32_t hero);
    // The bonuses of a hero's souls in battles: none if the player doesn't have him.
    static S2C_HeroSoulBattleItem BuffsOf(const ServerTables& tables, const Player& player, int32_t hero,
                                          const S2C_HeroSoulInfo& souls);
    // Those of all heroes.
    static tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> InBattle(const Asked& asked);
    // What an open place adds to the buff that the soul gives by itself.
    static int32_t ExtraOf(const ServerTables& tables, int32_t place, int32_t base_buff);
    // The setting for opening a place, from the second to the fourth; null for others.
    static const SystemVO* SettingOf(const ServerTables& tables, int32_t place);
};

// Red dots on souls that are open and haven't been refined yet.
Messages TellSoulMarks(const Asked& asked);

}  // namespace game
