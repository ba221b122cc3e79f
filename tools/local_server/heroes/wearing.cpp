/*
 * Keeps track of what heroes and pets wear, and works out the buffs that it gives in battle. The
 * Wear methods first take a piece away from its earlier wearer and clear the chosen place, so a
 * piece is never in two places; an id of 0 just takes off. They change the package in place and
 * return a reason if they refuse. For battles, worn pieces are looked up in the config tables by
 * level or star, and BuffOf turns a base value and a ratio into the final number. Pieces without a
 * matching row give nothing.
 */
#include "tools/local_server/heroes/wearing.h"

#include <algorithm>

#include "config/managers/lookup.h"
#include "config/records/cards.h"
#include "config/records/pets.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/refusals.h"
#include "tools/local_server/server_tables.h"

namespace game {

namespace {

// Works for const and changeable packages, and the pointer is const accordingly. It points into
// the vector, so it mustn't be used after pieces have been added or erased.
template <class Package>
auto* FindPiece(Package& package, int32_t uid) {
    const auto found = std::ranges::find(package.accessorys, uid, &S2C_HeroAccessoryInfo::uid);
    return found == package.accessorys.end() ? nullptr : &*found;
}

// Looks through the sites of all heroes, as a piece may be worn by any of them.
bool IsWorn(const S2C_HeroAccessoryPackage& package, int32_t uid) {
    return std::ranges::any_of(package.wear_infos, [&](const S2C_HeroAccessoryWearInfo& hero) {
        return std::ranges::find(hero.site_wear_infos, uid, &S2C_HeroAccessoryWearSiteInfo::accessory_uid) !=
               hero.site_wear_infos.end();
    });
}

// A template because both owned pieces and the shorter form in Pieces have a config_id and a star.
// Null if the table has no row for that pair.
template <class Piece>
const HeroAccessoriesLevelVO* LevelOf(const ServerTables& tables, const Piece& accessory) {
    return FirstWhere(tables.Get<CardConfigVO>().hero_accessories_level, &HeroAccessoriesLevelVO::id,
                      accessory.config_id, &HeroAccessoriesLevelVO::star, accessory.star);
}

// The value of a buff: the table has a base value, and the piece a ratio in ten-thousandths.
template <class Pool>
S2C_GveEquipBuff BuffOf(const tolvi::Rows<Pool>& pools, int32_t id, int32_t ratio) {
    // Wide enough for the product: 300,000 * 15,000 is 4.5 billion, too much for 32 bits, while
    // the result of 450,000 fits again. The division drops the fraction.
    constexpr int64_t whole = 10'000;
    const int64_t start = FieldOf(FirstWhere(pools, &Pool::id, id), &Pool::start_val);
    return {.buf = id, .val = static_cast<int32_t>(start * ratio / whole)};
}

}  // namespace

void WornAccessories::Add(int32_t config_id, int32_t count) {
    // New pieces are numbered after the highest uid there is: with 3 and 7 present, two more get 8
    // and 9. An empty package starts at 1, which leaves 0 free to mean "nothing" in Wear.
    int32_t last = 0;
    for (const S2C_HeroAccessoryInfo& known : package.accessorys) last = std::max(last, known.uid);
    for (int32_t i = 0; i < count; ++i)
        package.accessorys.push_back({.uid = ++last, .config_id = config_id, .star = 1, .cur_num = 1});
}

Refused WornAccessories::Wear(int32_t hero, int32_t site, int32_t uid) {
    if (uid != 0 && !FindPiece(package, uid)) return refused::NoSuchItem;
    for (S2C_HeroAccessoryWearInfo& other : package.wear_infos) {
        // Removes the piece from whoever wears it and also whatever this hero has on the site. If
        // hero 5 wears piece 9 and hero 6 asks for it on site 2, both hero 5's entry and the old
        // one on hero 6's site 2 go.
        std::erase_if(other.site_wear_infos, [&](const S2C_HeroAccessoryWearSiteInfo& worn) {
            return worn.accessory_uid == uid || (other.hero_id == hero && worn.site == site);
        });
    }
    auto wearer = std::ranges::find(package.wear_infos, hero, &S2C_HeroAccessoryWearInfo::hero_id);
    // insert returns the new entry's position, so wearer is valid either way. The entry is made
    // even if the hero only takes something off.
    if (wearer == package.wear_infos.end()) wearer = package.wear_infos.insert(wearer, {.hero_id = hero});
    if (uid != 0) wearer->site_wear_infos.push_back({.site = site, .accessory_uid = uid});
    return Refused::No;
}

Refused WornAccessories::Raise(const ServerTables& tables, int32_t uid) {
    S2C_HeroAccessoryInfo* const raised = FindPiece(package, uid);
    if (!raised) return refused::NoSuchItem;
    // The row of the present star says how many copies the next star costs. A cost below 1 means
    // that it can't be raised further.
    const int32_t needed = FieldOf(LevelOf(tables, *raised), &HeroAccessoriesLevelVO::cost_num);
    if (needed < 1) return refused::NotBetterYet;
    std::vector<int32_t> copies;
    for (const S2C_HeroAccessoryInfo& other : package.accessorys) {
        // Only untouched copies are used up: the same kind, still at one star, and not the piece
        // itself.
        const bool is_copy = other.config_id == raised->config_id && other.star == 1 && other.uid != uid;
        // Worn copies are spared, so no hero is left with an entry for a piece that no longer
        // exists.
        if (is_copy && !IsWorn(package, other.uid)) copies.push_back(other.uid);
    }
    if (std::ssize(copies) < needed) return refused::TooDear;
    // Must happen before the erasing below, which moves pieces within the vector and could leave
    // this pointer on another one.
    ++raised->star;
    // Takes the first ones found: of 5 copies with 3 needed, the last 2 stay.
    copies.resize(static_cast<size_t>(needed));
    std::erase_if(package.accessorys,
                  [&](const S2C_HeroAccessoryInfo& other) { return Has(copies, other.uid); });
    return Refused::No;
}

// Replaces uids by config_id and star, which is what BuffsOf needs. An entry whose piece isn't in
// the package is skipped.
WornAccessories::Pieces WornAccessories::Of(const S2C_HeroAccessoryPackage& package, int32_t hero) {
    Pieces pieces;
    for (const S2C_HeroAccessoryWearInfo& wearer : package.wear_infos) {
        if (wearer.hero_id != hero) continue;
        for (const S2C_HeroAccessoryWearSiteInfo& worn : wearer.site_wear_infos) {
            if (const S2C_HeroAccessoryInfo* piece = FindPiece(package, worn.accessory_uid))
                pieces.push_back({.site = worn.site, .config_id = piece->config_id, .star = piece->star});
        }
    }
    return pieces;
}

std::vector<S2C_GveEquipBattle> WornAccessories::BuffsOf(const ServerTables& tables, const Pieces& pieces) {
    std::vector<S2C_GveEquipBattle> told;
    for (const S2C_HeroAccessoryCommonInfo& piece : pieces) {
        const HeroAccessoriesLevelVO* level = LevelOf(tables, piece);
        if (!level) continue;
        S2C_GveEquipBattle& one = told.emplace_back(S2C_GveEquipBattle{.id = piece.config_id});
        // The buffs of a piece differ in their base values but share the ratio of its level row.
        for (const int32_t pool : level->trigger_id)
            one.buffs.push_back(BuffOf(tables.Get<CardConfigVO>().buff_pool, pool, level->trigger_ratio));
    }
    return told;
}

Refused WornRunes::Wear(int32_t hero, int32_t site, int32_t rune) {
    if (rune != 0 && !package.rune_map.Has(rune)) return refused::NoSuchItem;
    for (const int32_t other : package.hero_rune_map.Keys()) {
        auto& sites = package.hero_rune_map[other].site_map;
        // Goes through a copy of the keys, as Remove changes the map during the loop.
        for (const int32_t place : std::vector(sites.Keys())) {
            if (sites.At(place) == rune || (other == hero && place == site)) sites.Remove(place);
        }
    }
    // The hero's entry stays even if it's empty, as clients ignore a package without heroes.
    auto& sites = package.hero_rune_map[hero].site_map;
    // The old places were cleared above, so for rune 0 there is nothing more to do.
    if (rune != 0) sites[site] = rune;
    return Refused::No;
}

int32_t WornRunes::LevelAt(int32_t player_level, int32_t rune) {
    // Which one rises with each tenth level: always one of the lowest. That with attack is the last, as for a
    // weak hero it's as much as his own. What the player is told stands in player_config.json.
    constexpr int32_t rising[] = {3, 2, 4, 1, 3, 2};
    // One step for each full ten levels, from 0 up to the length of the list; negative levels
    // count as 0. Level 35 gives three steps, so runes 3, 2 and 4 are at level 2 and rune 1 is
    // still at 1. From level 60 on, runes 2 and 3 are at 3, the other two at 2.
    const size_t times = std::min(static_cast<size_t>(std::max(player_level, 0) / 10), std::size(rising));
    return 1 + static_cast<int32_t>(std::count(rising, rising + times, rune));
}

// Changes its own copy and returns it, so the caller's package stays as it was.
S2C_RunePackage WornRunes::Grown(S2C_RunePackage package, int32_t player_level) {
    constexpr int32_t fourth = 4, comes_at = 20, more_damage = 2102;
    if (player_level >= comes_at) package.rune_map.Add(fourth, {.buffs = {more_damage}});
    for (const int32_t id : package.rune_map.Keys()) {
        int32_t& level = package.rune_map[id].level;
        // A higher level that the rune already has is kept, so growing a package twice gives the
        // same result as once. The fourth rune comes at player level 20 with level 1 and rises at
        // 30.
        level = std::max(level, LevelAt(player_level, id));
    }
    return package;
}

std::vector<S2C_GveEquipBattle> WornRunes::BuffsOf(const ServerTables& tables, const S2C_RunePackage& package,
                                                   int32_t hero) {
    std::vector<S2C_GveEquipBattle> pieces;
    const S2C_HeroRuneWearSiteInfo* wearer = package.hero_rune_map.Find(hero);
    if (!wearer) return pieces;
    const GvePetConfigVO& table = tables.Get<GvePetConfigVO>();
    for (const int32_t id : wearer->site_map.Values()) {
        const S2C_RuneInfo* rune = package.rune_map.Find(id);
        // The table row is chosen by the rune's level, not by its id. It gives the ratio, while
        // the rune itself says which buffs it has.
        const PetRuneVO* level = rune ? table.pet_rune.Find(rune->level) : nullptr;
        if (!level) continue;
        S2C_GveEquipBattle& one = pieces.emplace_back(S2C_GveEquipBattle{.id = id});
        for (const int32_t pool : rune->buffs)
            one.buffs.push_back(BuffOf(table.buff_pool, pool, level->trigger_ratio));
    }
    return pieces;
}

S2C_WingPackage WornWings::Of(const Asked& asked) {
    // Until the player has wings of his own saved, the package from the start data stands in,
    // judged by wing_inlay_map alone.
    S2C_WingPackage package = asked.players.Find(asked.player, kept_wings);
    return package.wing_inlay_map.Empty() ? asked.players.Start().Of(S2C_MESSAGE_TYPE::WING_PACKAGE)
                                          : package;
}

Refused WornWings::Wear(int32_t hero, int32_t wing) {
    if (wing != 0 && !package.wing_inlay_map.Has(wing)) return refused::NoSuchItem;
    // Here the wing names its wearer, not the other way round, so one pass does it all: the chosen
    // wing gets the hero, and another wing he had gets 0. Taking a wing from a different hero
    // needs no extra step, as his id is overwritten.
    for (const int32_t id : package.wing_inlay_map.Keys()) {
        int32_t& wearer = package.wing_inlay_map[id].inlay_hero_id;
        if (id == wing) {
            wearer = hero;
        } else if (wearer == hero) {
            wearer = 0;
        }
    }
    return Refused::No;
}

S2C_WingShowInfo WornWings::ShownOn(const S2C_WingPackage& package, int32_t hero) {
    for (const S2C_WingInlayInfo& wing : package.wing_inlay_map.Values()) {
        const S2C_WingStampItemInfo* plumage = package.wing_stamp_map.Find(wing.inlay_stamp_uid);
        // A wing whose stamp isn't in the package is passed over, even if the hero wears it. If no
        // wing fits, the result is empty.
        if (wing.inlay_hero_id != hero || !plumage) continue;
        return {.wing_id = wing.wing_id,
                .stamp_level = plumage->level,
                .stamp_quality = plumage->quality,
                .stamp_subjoin_arr = plumage->subjoin_arr};
    }
    return {};
}

S2C_PetAccessory PetAccessoriesOf(const Asked& asked, const Player& player) {
    const GvePetConfigVO& table = asked.service.tables.Get<GvePetConfigVO>();
    // Built anew at each call from the start data and the player's items, so the stars follow from
    // how many he has.
    S2C_PetAccessory owned = asked.players.Start().Of(S2C_MESSAGE_TYPE::PET_ACCESSORY_PUSH);
    for (const S2C_Item& item : player.items.item_package) {
        if (!table.pet_accessories.Has(item.pid)) continue;
        const auto levels = AllWhere(table.pet_accessories_level, &PetAccessoriesLevel::id, item.pid);
        // Takes the last row as the highest star, so the table's rows for a piece must be in
        // rising order.
        const int32_t best = levels.empty() ? 0 : levels.back()->star;
        S2C_PetAccessoryItem& accessory = owned.bag_map[item.pid];
        // Each copy counts as one star up to the highest in the table: 1 star at the start and 3
        // copies would be 4, but with a best of 3 it stays at 3. Without level rows the star is 0.
        accessory.star = std::min(accessory.star + item.num, best);
    }
    return owned;
}

std::vector<S2C_GveEquipBattle> PetAccessoryBuffs(const ServerTables& tables, const S2C_PetAccessory& owned,
                                                  int32_t suit) {
    constexpr int32_t no_equipment = -1, everybody = -1;
    std::vector<S2C_GveEquipBattle> pieces;
    // A suit that has nothing put on yet gives an empty list.
    const S2C_PetPosAccessory* worn = owned.pet_suit_accessory.Find(suit);
    if (!worn) return pieces;
    const GvePetConfigVO& table = tables.Get<GvePetConfigVO>();
    for (const int32_t id : worn->pos_to_accessory_map.Values()) {
        const S2C_PetAccessoryItem* piece = owned.bag_map.Find(id);
        const PetAccessoriesLevel* level =
            piece ? FirstWhere(table.pet_accessories_level, &PetAccessoriesLevel::id, id,
                               &PetAccessoriesLevel::star, piece->star)
                  : nullptr;
        if (!level) continue;
        // Unlike accessories and runes of heroes, these pieces are sent with -1 in place of their
        // own id.
        S2C_GveEquipBattle& one = pieces.emplace_back(S2C_GveEquipBattle{.id = no_equipment});
        for (const int32_t pool : level->trigger_id) {
            one.buffs.push_back(BuffOf(table.buff_pool, pool, level->trigger_ratio));
            // BuffOf fills in just the id and the value, so the type has to be set afterwards.
            one.buffs.back().type = everybody;
        }
    }
    return pieces;
}

}  // namespace game
