#include <algorithm>
#include <iterator>

#include "config/constants/resources.h"
#include "config/records/battle_levels.h"
#include "config/records/heroes.h"
#include "net/messages/story_records.h"
#include "net/messages/tower.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/tower/training_floor.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// The difficulty of a hero's trial, and how many of his cards it brings. Both depend on his colour.
struct Stone {
    int32_t level, cards;
};
const Stone& StoneOf(const Asked& asked, int32_t hero_id) {
    static constexpr Stone stones[] = {{2, 10}, {3, 5}, {4, 3}, {4, 1}};
    const HeroDataVO* hero = asked.service.tables.Get<HeroConfigVO>().hero.Find(hero_id);
    const int32_t colour = hero ? hero->colour : 0;
    return stones[std::clamp(colour, 0, static_cast<int32_t>(std::size(stones)) - 1)];
}
constexpr Kept<Purchases> stones_today{"stones"};
constexpr int32_t paid_stones = 3;
Messages TellStone(const Asked& asked, const C2S_IntHolder& hero) {
    S2C_TowerEnterBattleNode node = EnterFloor(asked);
    node.battle_id = StoneOf(asked, hero.int_value).level;
    return {Say(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, node)};
}
Messages BeginStone(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_START, {.battle_uid = BeginBattle(asked)})};
}

// The rewards: experience for heroes, an item that pays for breaks, and cards of this hero.
Messages SettleStone(const Asked& asked, const C2S_StoneTowerBattleResult& result) {
    constexpr int32_t hero_experience = 100133, spirit_stone = 100004;
    Goods prize{.resources = {{Resource::experience, floor_prize.experience}, {Resource::silver, 180}},
                .items = {{.id = hero_experience, .count = 150}, {.id = spirit_stone, .count = 1}}};
    if (asked.Self().heroes.gve_card_package.Has(result.hero_id))
        prize.items.push_back({.id = result.hero_id, .count = StoneOf(asked, result.hero_id).cards});
    Settled settled = SettleDaily(asked, result.battle_result.battle_uid, result.battle_result.is_win, prize,
                                  stones_today, paid_stones);
    const int32_t level = StoneOf(asked, result.hero_id).level;
    MeetEnemies<StoneBattleConfigVO>(asked, level);
    LogBattle(asked, result.battle_result.battle_uid,
              {.mode = GameMode::stone,
               .level = level,
               .is_won = settled.is_won,
               .heroes = HeroesOf(EnterFloor(asked).battle_array)});
    settled.messages.push_back(Say(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_RESULT));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::STONE_STORY_BATTLE_INFO, TellStone>(),
    On<ask::STONE_STORY_BATTLE_START, BeginStone>(),
    OnEnd<ask::STONE_STORY_BATTLE_RESULT, SettleStone>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature stones{.answers = answers};
}

}  // namespace game
