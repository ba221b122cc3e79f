#include "battle/modes/free_field.h"

#include <iterator>
#include <vector>

#include "base/fake_random.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/records/maps.h"

namespace game {

namespace {

struct Side {
    engine::FixedVec3 pos;
    engine::FixedVec3 forward;
    engine::FixedVec3 along;
};
constexpr int32_t away = free_field_side;
constexpr Side sides[] = {{{0, 0, -away}, {0, 0, 1}, {1, 0, 0}},
                          {{-away, 0, 0}, {1, 0, 0}, {0, 0, -1}},
                          {{0, 0, away}, {0, 0, -1}, {-1, 0, 0}},
                          {{away, 0, 0}, {-1, 0, 0}, {0, 0, 1}}};
constexpr engine::Fixed half_width = free_field_half_front;

}  // namespace

void ComeFromSide(int32_t side, const EnemyVO& enemy, EnemySpawn& spawn) {
    static const MakeEnemyDoorData no_path;
    spawn.ComeThrough(no_path, enemy, 0);
    spawn.forward = {0, 0, 1};
    if (side < 0 || static_cast<size_t>(side) >= std::size(sides)) return;
    const Side& from = sides[side];
    spawn.start_pos = from.pos + from.along * tolvi::FakeRandom::Range(-half_width, half_width);
    spawn.forward = from.forward;
}

tolvi::FixedArray<int32_t> OwnerOfSide(int32_t side) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const auto everybody =
        players ? players->player_session_ids.GetReadOnlyArray() : tolvi::FixedArray<int32_t>();
    if (everybody.Count() == 0 || side < 0) return everybody;
    return tolvi::FixedArray<int32_t>(std::vector{everybody[side % everybody.Count()]});
}

}  // namespace game
