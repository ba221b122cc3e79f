#include "tools/local_server/tower/tower_record.h"

#include <cstddef>

#include "base/serialization/record_fields.h"

namespace game {

namespace {

constexpr tolvi::Field fields[] = {
    {"home", offsetof(TowerRecord, home), tolvi::value_type<S2C_TowerChallengeInfo>},
    {"best", offsetof(TowerRecord, best), tolvi::value_type<std::vector<S2C_TowerRankPlayerInfo>>},
    {"is_climbing", offsetof(TowerRecord, is_climbing), tolvi::value_type<bool>},
    {"climb", offsetof(TowerRecord, climb), tolvi::value_type<S2C_TowerInfo>},
    {"node_chapter", offsetof(TowerRecord, node_chapter), tolvi::value_type<int32_t>},
    {"luck", offsetof(TowerRecord, luck), tolvi::value_type<int32_t>},
    {"rooms", offsetof(TowerRecord, rooms), tolvi::value_type<int32_t>},
    {"battles_won", offsetof(TowerRecord, battles_won), tolvi::value_type<int32_t>},
    {"floors", offsetof(TowerRecord, floors), tolvi::value_type<int32_t>},
    {"hard_battles", offsetof(TowerRecord, hard_battles), tolvi::value_type<int32_t>},
    {"battle_uid", offsetof(TowerRecord, battle_uid), tolvi::value_type<std::string>},
    {"is_fought", offsetof(TowerRecord, is_fought), tolvi::value_type<bool>},
    {"rewards", offsetof(TowerRecord, rewards), tolvi::value_type<S2C_TowerBattleRewards>},
    {"end", offsetof(TowerRecord, end), tolvi::value_type<S2C_TowerChallengeResult>},
    {"place", offsetof(TowerRecord, place), tolvi::value_type<int32_t>},
};

}  // namespace

const tolvi::RecordType TowerRecord::Type = tolvi::MakeRecordType<TowerRecord>("TowerRecord", fields);

}  // namespace game
