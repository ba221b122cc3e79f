#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle_records.h"
#include "net/messages/items_records.h"
#include "net/messages/profile_records.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

class ServerTables;

// The skin that a player's hero wears: his first one, if he has never changed it.
inline int32_t SkinOn(int32_t id, const S2C_GveHeroInfo& hero) {
    return hero.wear_skin_id > 0 ? hero.wear_skin_id : id;
}

// The accessories that a player's heroes wear besides their equipment. Each piece has one wearer: giving it
// to another hero takes it from the first.
struct WornAccessories {
    S2C_HeroAccessoryPackage& package;

    // Whether the player has reached the level at which heroes can wear accessories.
    static bool AreOpen(const Asked& owner);
    void Add(int32_t config_id, int32_t count);
    Refused Wear(int32_t hero, int32_t site, int32_t uid);  // 0: nothing
    // Raises a piece by using up copies that nobody wears.
    Refused Raise(const ServerTables& tables, int32_t uid);

    using Pieces = std::vector<S2C_HeroAccessoryCommonInfo>;
    static Pieces Of(const S2C_HeroAccessoryPackage& package, int32_t hero);
    // The bonuses of these pieces in battles.
    static std::vector<S2C_GveEquipBattle> BuffsOf(const ServerTables& tables, const Pieces& pieces);
};

struct WornRunes {
    S2C_RunePackage& package;

    static bool AreOpen(const Asked& owner);
    Refused Wear(int32_t hero, int32_t site, int32_t rune);

    // Runes grow with their owner: the level that a rune has at this level of his, and all of his with those
    // that have come by then.
    static int32_t LevelAt(int32_t player_level, int32_t rune);
    static S2C_RunePackage Grown(S2C_RunePackage package, int32_t player_level);

    static std::vector<S2C_GveEquipBattle> BuffsOf(const ServerTables& tables, const S2C_RunePackage& package,
                                                   int32_t hero);
};

struct WornWings {
    S2C_WingPackage& package;

    // All wings that a player has.
    static S2C_WingPackage Of(const Asked& asked);
    Refused Wear(int32_t hero, int32_t wing);

    static S2C_WingShowInfo ShownOn(const S2C_WingPackage& package, int32_t hero);
};
inline constexpr Kept<S2C_WingPackage> kept_wings{"wings"};

// The accessories of a player's pets: those that everybody has, and those that he was given. A second piece
// adds a star.
S2C_PetAccessory PetAccessoriesOf(const Asked& asked, const Player& player);
// What a set of the pet's accessories adds to all heroes of its owner. Sets count from 1.
std::vector<S2C_GveEquipBattle> PetAccessoryBuffs(const ServerTables& tables, const S2C_PetAccessory& owned,
                                                  int32_t suit);

}  // namespace game
