#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "base/ordered_map.h"
#include "net/messages/battle_records.h"
#include "net/messages/pvp_records.h"

namespace game {

struct HeroReplayDataVO {
    int32_t skin_id = 0, star = 0;

    static const tolvi::RecordType Type;
};
using ReplayTeams = tolvi::OrderedMap<int32_t, std::vector<HeroReplayDataVO>>;

// What a list tells of a battle that was saved.
struct ReplayDataVO {
    int32_t battle_id = 0, wave_index = 0, boss_type = 0, map_id = 0, level = 0;
    std::string file_name;
    bool is_blue_team_win = false, is_rank = false;
    int64_t start_battle_time = 0, battle_count_frame = 0;
    std::vector<S2C_ReadyFinishPlayerState> player_infos;
    std::vector<HeroReplayDataVO> heros_ids;  // always empty: each side has a list of its own
    std::vector<int32_t> players;
    ReplayTeams blue_team_ids, red_ids, gve_team_ids;
    int32_t client_version = 0, res_version = 0;

    static const tolvi::RecordType Type;
};
using Replays = tolvi::OrderedMap<std::string, ReplayDataVO>;  // by battle id

struct ReplayDictDataVO {
    Replays replay_dict, gve_replay_dict;  // each index has one of them

    static const tolvi::RecordType Type;
};

// The player's battles, as the server told of them, to be watched again. Each kind has a folder and an index,
// in which a battle stands as soon as its file is whole. Main thread only.
class ReplayDBManager {
  public:
    static ReplayDBManager& Instance() { return Store<ReplayDBManager>(); }

    // Answer whether the device has taken it. One that is there already stays as it is.
    bool AddReplayData(int32_t client_version, int32_t res_version, int32_t battle_id, bool is_blue_team_win,
                       bool is_rank, const ReplayTeams& blue, const ReplayTeams& red,
                       const S2C_PVPBattleResult& result);
    bool AddGveReplayData(int32_t client_version, int32_t res_version, int32_t battle_id, bool is_win,
                          const std::vector<int32_t>& players, const ReplayTeams& team,
                          const S2C_GVEBattleResult& result);
    void DeleteReplayData(int32_t battle_id);
    void DeleteGVEReplayData(int32_t battle_id);

    // False when there is none; the record is a new one then.
    bool TryGetReplayFrameData(int32_t battle_id, S2C_PVPBattleResult& result) const;
    bool TryGetGveReplayFrameData(int32_t battle_id, S2C_GVEBattleResult& result) const;
    ReplayDictDataVO GetReplayDict() const;
    ReplayDictDataVO GetGVEReplayDict() const;
};

}  // namespace game
