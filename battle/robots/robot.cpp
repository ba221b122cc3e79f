#include "battle/robots/robot.h"

#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_vo.h"

namespace game {

int32_t Robot::Now() {
    return TimeUtils::GetCurrentTimeIndex();
}

void Robot::Send(D2D_CommondVO command) const {
    EVENT_DEFINE::ROBOT_SEND_PLAYER_ACTION.Raise({session_id_, std::move(command)});
}

FieldHeroes HeroesOnField(const PlayerInGameVO& player) {
    FieldHeroes heroes;
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->heroConfigData) heroes.push_back(hero);
    }
    return heroes;
}

}  // namespace game
