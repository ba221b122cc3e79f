#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/text.h"
#include "tests/battle/test_battle.h"

namespace game {

// A battle in which a player has placed one hero on pad 0. It attacks, and casts only when it should.
class HeroOnPad : public TestBattle {
  public:
    static constexpr int32_t placed = 10;  // frame

    enum Casting { Never, ByItself };
    explicit HeroOnPad(int32_t skin_id, Casting casting = Never) {
        Command(placed, 1, command::shangzhen_by_skin(skin_id, 0));
        Play(placed);
        smid = Do([] { return PlayerInGameManager::Instance()->GetHeroInBattleSMID(0); });
        if (casting == Never) Command(placed + 1, 1, command::set_use_skill_type(smid, 0));
    }

    template <class Call>
    auto WithHero(Call&& call) const {
        return Do([&] { return call(*BasicHeroManager::Instance().GetHero(smid)); });
    }
    // Each change of its state, with the frame: "10 INIT".
    std::vector<std::string> StatesIn(int32_t frames) {
        std::vector<std::string> states;
        std::string last;
        for (int32_t i = 0; i < frames; ++i) {
            const auto now = WithHero([](const BasicHero& hero) { return hero.CurrentStateName(); });
            if (now != last) states.push_back(engine::Concat(Frame(), ' ', now.substr(11)));
            last = now;
            Play(1);
        }
        return states;
    }
    void Tell(const tolvi::EventFamily<int32_t>& event, int32_t value) const {
        Do([&] { event(smid).Raise(value); });
    }
    engine::BigInt HealthOf(int32_t enemy) const {
        return Do(
            [&] { return ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemy)->hp.Get(); });
    }

    int32_t smid;
};

// Walks slowly along the path from a place near the hero.
inline int32_t MakeNearEnemy(TestBattle& battle) {
    const int32_t enemy = battle.MakeEnemy("e1");
    battle.Do([&] { GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemy)->dist = 2; });
    return enemy;
}

}  // namespace game
