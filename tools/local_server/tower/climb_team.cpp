#include "tools/local_server/tower/climb_team.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "config/records/shop.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/server_tables.h"
#include "tools/local_server/system_settings.h"
#include "tools/local_server/tower/luck.h"

namespace game {

namespace {

constexpr int32_t most_stars = 4;
// If the player has fewer heroes of a colour than this, guests fill up the list.
constexpr size_t least_heroes[ClimbTeam::colours] = {6, 6, 5, 3};

}  // namespace

ClimbTeam::ClimbTeam(TowerRecord& record, const Player& player, const ServerTables& tables)
    : record_(record), climb_(record.climb), player_(player), tables_(tables) {}

int32_t ClimbTeam::ColourOf(int32_t hero) const {
    const HeroDataVO* row = tables_.Get<HeroConfigVO>().hero.Find(hero);
    return row ? row->colour : -1;
}

bool ClimbTeam::HasStyle(int32_t hero, int32_t style) const {
    const HeroDataVO* row = tables_.Get<HeroConfigVO>().hero.Find(hero);
    return row && (row->hero_style >> (style & 31) & 1) != 0;
}

std::vector<int32_t> ClimbTeam::FreeHeroes(int32_t colour) const {
    std::vector<int32_t> free;
    for (const int32_t id : climb_.owned_heroes.Keys()) {
        if (ColourOf(id) == colour && !climb_.choosed_heroes.Has(id)) free.push_back(id);
    }
    return free;
}

// Whether this hero is excluded from towers.
bool ClimbTeam::StaysAway(int32_t hero) const {
    return Has(FieldOf(Setting(tables_, SYSTEMCONFIG_ID::TOWER_EXCLUDE_HEROES), &SystemVO::param), hero);
}

// Makes the list of heroes for the climb: the player's own with their present strength, and guests.
void ClimbTeam::Meet() {
    Luck luck(record_.luck);
    std::array<size_t, colours> met = {};
    S2C_HeroSoul souls = Players::KeptWith(player_, souls_of_heroes);
    for (const auto& [id, hero] : player_.heroes.gve_card_package) {
        if (StaysAway(id)) continue;
        climb_.owned_heroes[id] = {.id = SkinOn(id, hero),
                                   .max_level = hero.level,
                                   .quality = hero.quality,
                                   .soul_info = souls.soul_map[id],
                                   .site_wear_infos = WornAccessories::Of(player_.accessories, id)};
        const int32_t colour = ColourOf(id);
        if (colour >= 0 && colour < colours) ++met[static_cast<size_t>(colour)];
    }
    const auto& known = tables_.Get<ShopConfigVO>().hero_shop_list;
    for (size_t colour = 0; colour < std::min<size_t>(colours, known.size()); ++colour) {
        std::vector<int32_t> guests;
        for (const int32_t id : known[colour]) {
            if (!climb_.owned_heroes.Has(id) && !StaysAway(id)) guests.push_back(id);
        }
        for (; met[colour] < least_heroes[colour] && !guests.empty(); ++met[colour]) {
            const int32_t guest = luck.DrawId(guests);
            std::erase(guests, guest);
            climb_.owned_heroes[guest] = {.id = guest};
        }
    }
}

std::vector<S2C_GveEquipBattle> ClimbTeam::AccessoriesOf(const S2C_TowerOwnedHeroInfo& hero) const {
    return WornAccessories::BuffsOf(tables_, hero.site_wear_infos);
}
S2C_HeroSoulBattleItem ClimbTeam::SoulsOf(int32_t id, const S2C_TowerOwnedHeroInfo& hero) const {
    return Souls::BuffsOf(tables_, player_, id, hero.soul_info);
}
std::vector<int32_t> ClimbTeam::TriggersOf(const S2C_TowerOwnedHeroInfo& hero) const {
    return BattleSetup::TriggersOf(tables_, hero.id);
}

void ClimbTeam::Add(int32_t hero) {
    if (hero < 0 || climb_.choosed_heroes.Has(hero)) return;
    climb_.choosed_heroes[hero] = {};
    climb_.battle_array.push_back(hero);
    SetStars();
}

// The stars of all heroes rise with the level of the climb.
void ClimbTeam::SetStars() {
    for (const int32_t id : climb_.choosed_heroes.Keys())
        climb_.choosed_heroes[id].star = std::min(climb_.level - 1, most_stars);
}

// ---- what the player does with them

Played<S2C_TowerHeroSubstitution> ClimbTeam::Substitute(const C2S_TowerHeroSubstitution& heroes) {
    if (!record_.is_climbing || climb_.start_sign) return TowerRefusal::NoClimb;
    const int32_t from = heroes.hero_id, to = heroes.substitution_hero_id;
    if (climb_.choosed_heroes.Has(from)) {
        const int32_t colour = ColourOf(from);
        int32_t& left = climb_.hero_substitution_times[colour];
        if (!Has(FreeHeroes(colour), to) || left < 1) return TowerRefusal::NotOpen;
        --left;
        climb_.choosed_heroes.Remove(from);
        std::erase(climb_.battle_array, from);
        Add(to);
    }
    return S2C_TowerHeroSubstitution{climb_.hero_substitution_times, climb_.choosed_heroes,
                                     climb_.battle_array};
}

Played<S2C_IntArrHolder> ClimbTeam::SetLineUp(const C2S_TowerBattleArraySetting& wanted) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    std::vector<int32_t> line_up;
    for (const int32_t hero : wanted.battle_array) {
        const bool is_new = std::find(line_up.begin(), line_up.end(), hero) == line_up.end();
        if (is_new && climb_.choosed_heroes.Has(hero)) line_up.push_back(hero);
    }
    if (line_up.empty()) return TowerRefusal::NothingThere;
    climb_.battle_array = line_up;
    return S2C_IntArrHolder{line_up};
}

// ---- equipment

Played<S2C_TowerEquipsSync> ClimbTeam::Wear(const C2S_TowerWear& piece) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerHeroInfo* wearer = climb_.choosed_heroes.Find(piece.hero_id);
    const HeroDataVO* hero = tables_.Get<HeroConfigVO>().hero.Find(piece.hero_id);
    int32_t* held = climb_.equips.Find(piece.equip_id);
    if (!wearer || !hero || piece.position < 0 || piece.position >= hero->equip_max || !held || *held < 1)
        return TowerRefusal::NothingThere;
    if (--*held < 1) climb_.equips.Remove(piece.equip_id);
    if (const int32_t* worn = wearer->wearing_equips.Find(piece.position)) ++climb_.equips[int32_t{*worn}];
    wearer->wearing_equips[piece.position] = piece.equip_id;
    return Equipment();
}

Played<S2C_TowerEquipsSync> ClimbTeam::TakeOff(const C2S_TowerUnwear& piece) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerHeroInfo* wearer = climb_.choosed_heroes.Find(piece.hero_id);
    if (!wearer) return TowerRefusal::NothingThere;
    if (const int32_t* worn = wearer->wearing_equips.Find(piece.position)) {
        ++climb_.equips[int32_t{*worn}];
        wearer->wearing_equips.Remove(piece.position);
    }
    return Equipment();
}

Played<S2C_TowerEquipsSync> ClimbTeam::MovePiece(const C2S_TowerTransformEquip& piece) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerHeroInfo* from = climb_.choosed_heroes.Find(piece.from_hero);
    S2C_TowerHeroInfo* to = climb_.choosed_heroes.Find(piece.to_hero);
    const HeroDataVO* hero = tables_.Get<HeroConfigVO>().hero.Find(piece.to_hero);
    if (!from || !to || !hero || piece.to_position < 0 || piece.to_position >= hero->equip_max)
        return TowerRefusal::NothingThere;
    const int32_t* moved = from->wearing_equips.Find(piece.from_position);
    if (!moved) return Equipment();
    const int32_t id = *moved;
    from->wearing_equips.Remove(piece.from_position);
    if (const int32_t* other = to->wearing_equips.Find(piece.to_position))
        from->wearing_equips[piece.from_position] = int32_t{*other};
    to->wearing_equips[piece.to_position] = id;
    return Equipment();
}

// Melts pieces: three of one level become one of the next, of the same kind as the first. Pieces that are
// left over stay where they are.
Played<S2C_TowerEquipsSync> ClimbTeam::Synthesise(const C2S_TowerEquipSynthesis& pieces) {
    constexpr size_t needed = 3;
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    // Works on copies, from which each piece is removed, so that none can be named twice.
    auto equips = climb_.equips;
    auto heroes = climb_.choosed_heroes;
    struct Piece {
        const EquipmentConfigVO* row;
        const C2S_TowerWear* worn;  // null: it lies in the bag
    };
    std::map<int32_t, std::vector<Piece>> by_level;
    const auto& table = tables_.Get<ShopConfigVO>().equipment_config;
    const auto take = [&](int32_t id, const C2S_TowerWear* worn) {
        if (const auto* row = table.Find(id)) by_level[row->lv].push_back({row, worn});
    };
    for (const int32_t id : pieces.equip_ids) {
        int32_t* held = equips.Find(id);
        if (!held || *held < 1) return TowerRefusal::NothingThere;
        if (--*held < 1) equips.Remove(id);
        take(id, nullptr);
    }
    for (const C2S_TowerWear& worn : pieces.tower_wears) {
        S2C_TowerHeroInfo* wearer = heroes.Find(worn.hero_id);
        const int32_t* id = wearer ? wearer->wearing_equips.Find(worn.position) : nullptr;
        if (!id || *id != worn.equip_id) return TowerRefusal::NothingThere;
        wearer->wearing_equips.Remove(worn.position);
        take(worn.equip_id, &worn);
    }
    bool has_melted = false;
    for (const auto& [level, chosen] : by_level) {
        size_t at = 0;
        for (; at + needed <= chosen.size(); at += needed) {
            const EquipmentConfigVO* next = table.Find(chosen[at].row->id + 1);
            if (!next || next->lv != level + 1) break;
            ++equips[next->id];
            has_melted = true;
        }
        for (; at < chosen.size(); ++at) {
            const auto& [row, worn] = chosen[at];
            const int32_t id = row->id;
            if (worn) {
                heroes[worn->hero_id].wearing_equips[worn->position] = id;
            } else {
                ++equips[id];
            }
        }
    }
    if (!has_melted) return TowerRefusal::IsBest;
    climb_.equips = std::move(equips);
    climb_.choosed_heroes = std::move(heroes);
    return Equipment();
}

}  // namespace game
