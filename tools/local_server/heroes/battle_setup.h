#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "config/constants/game_mode.h"
#include "net/messages/battle_records.h"
#include "net/messages/tower_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What a player brings into a battle: his heroes with their strength, and all else. The same in all modes.
//
//     const BattleSetup setup = BattleSetup::Of(asked, GameMode::story);
//     return {Say(S2C_MESSAGE_TYPE::STORY_START_MQ_CHECK, setup.Start<S2C_StoryStartMqCheck>())};
struct BattleSetup {
    static BattleSetup Of(const Asked& asked, GameMode mode, int32_t level = 0);

    struct Hero {
        int32_t id = 0;
        int32_t level = 0;  // from 0
        int32_t quality = 0;
        int32_t skin = 0;               // worn by him
        std::vector<int32_t> triggers;  // of that skin
        std::vector<S2C_GveEquipBattle> accessories, runes, suits;
        S2C_WingShowInfo wing;
        S2C_HeroSoulBattleItem souls;

        // The hero's record in the message that begins a battle.
        S2C_BattleHeroInfo Info() const;
        // The same in the tower and in the trials of stones.
        S2C_TowerBattleHeroInfo InTower(int32_t star) const;
    };
    // What a skin gives the hero who wears it.
    static std::vector<int32_t> TriggersOf(const ServerTables& tables, int32_t skin);
    static std::vector<Hero> HeroesOf(const Asked& asked);  // all that he has, the best first
    // The heroes of the player's team, and then the best of the others.
    std::vector<Hero> Fighters(size_t most) const;

    std::vector<Hero> heroes;
    std::vector<int32_t> bans;                                 // left out of the shop in battles
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> line_up;      // the player's team, by hero
    tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> souls;  // by hero
    tolvi::OrderedMap<int32_t, int32_t> talents;               // of the star map, with their levels
    int32_t total_quality = 0;
    std::vector<S2C_EquipCombineInfo> formulas;
    std::vector<S2C_FormationEquipCombineInfo> formations;
    // From the preset in use for this mode. Its other parts are read with PresetInUse.
    S2C_SkillInfo skill;
    S2C_BattlePet pet;
    std::vector<S2C_GveEquipBattle> pet_equips;
    S2C_MapSkin map_skin;

    // Fills the fields that the record of a mode has.
    template <class Record>
    Record Start() const {
        Record start;
        for (const Hero& hero : heroes) {
            start.hero_infos[hero.id] = hero.Info();
            start.season_heroes.push_back(hero.id);
        }
        if constexpr (requires { start.hero_soul_unlock; }) {
            start.hero_soul_unlock = true;
            start.hero_soul_battle_attributes_map = souls;
        }
        if constexpr (requires { start.ban_pool_card_list; }) start.ban_pool_card_list = bans;
        if constexpr (requires { start.lineup_hero_info_map; }) start.lineup_hero_info_map = line_up;
        if constexpr (requires { start.total_quality; }) start.total_quality = total_quality;
        if constexpr (requires { start.endless_talent_skill_map; }) start.endless_talent_skill_map = talents;
        if constexpr (requires { start.pet_equip_list; }) start.pet_equip_list = pet_equips;
        if constexpr (requires { start.combine_equip_list; }) start.combine_equip_list = formulas;
        return start;
    }
};

}  // namespace game
