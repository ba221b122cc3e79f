#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/game_mode.h"
#include "net/messages/battle.h"
#include "tools/local_server/server_feature.h"

namespace game {

// With whom a player goes into a battle, how strong they are, and what else he brings: the same in all modes.
//
//     const BattleSetup setup = BattleSetup::Of(asked, GameMode::story);
//     return {Say(S2C_MESSAGE_TYPE::STORY_START_MQ_CHECK, setup.Start<S2C_StoryStartMqCheck>())};
struct BattleSetup {
    static BattleSetup Of(const Asked& asked, GameMode mode);

    struct Hero {
        int32_t id = 0;
        int32_t level = 0;  // from 0
        int32_t quality = 0;
        int32_t skin = 0;  // that he wears
        std::vector<S2C_GveEquipBattle> accessories, runes;

        // As a battle is told of him.
        S2C_BattleHeroInfo Info() const;
    };
    std::vector<Hero> heroes;                                  // all that he has, the best first
    tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> souls;  // by hero
    int32_t total_quality = 0;
    std::vector<S2C_EquipCombineInfo> formulas;
    std::vector<S2C_FormationEquipCombineInfo> formations;

    // The record that a battle begins with, as far as it has these fields.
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
        if constexpr (requires { start.total_quality; }) start.total_quality = total_quality;
        if constexpr (requires { start.combine_equip_list; }) start.combine_equip_list = formulas;
        return start;
    }
};

}  // namespace game
