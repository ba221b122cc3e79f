#include "app/stores/progress/replay_db_manager.h"

#include <utility>

#include "app/platform/sdk_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "net/socket_utils.h"

namespace game {

namespace {

using tolvi::ByteBuf;
using tolvi::JsonManager;

// Where the battles of a kind are.
struct Shelf {
    std::string (*top)();
    const char* index;
    Replays ReplayDictDataVO::*replays;

    std::string Folder() const { return engine::Concat(top(), Store<UserCurrentDBVO>().session_id, "/"); }
    std::string IndexFile() const { return Folder() + index; }

    // What can't be read is set aside, so that saving goes on.
    ReplayDictDataVO ReadIndex() const {
        const std::optional<std::string> text = engine::ReadTextFile(IndexFile());
        if (!text || *text == "null") return {};
        std::optional<ReplayDictDataVO> index = JsonManager::ReadVO<ReplayDictDataVO>("replays", *text);
        if (!index) engine::MoveFile(IndexFile(), IndexFile() + ".damaged");
        return std::move(index).value_or(ReplayDictDataVO());
    }
    bool WriteIndex(const ReplayDictDataVO& all) const {
        return engine::WriteTextFile(IndexFile(), JsonManager::JsonVoToString(all));
    }
    // Nothing for a name that would lead out of the folder.
    std::optional<std::string> FileOf(const ReplayDataVO& replay) const {
        const bool is_plain = !replay.file_name.empty() && replay.file_name.front() != '.' &&
                              replay.file_name.find('/') == std::string::npos;
        return is_plain ? std::optional(Folder() + replay.file_name) : std::nullopt;
    }

    template <class Result>
    bool Add(ReplayDataVO replay, const Result& result) const {
        ReplayDictDataVO all = ReadIndex();
        const std::string key = std::to_string(replay.battle_id);
        if ((all.*replays).Has(key)) return true;
        const auto frames = SocketUtils::ReadClassDataByGzip<S2C_ReplayData>(result.replay_frame);
        replay.file_name = SDKManager::MakeUUID();
        replay.start_battle_time = frames.start_time;
        replay.battle_count_frame = frames.battle_count_frame;
        replay.player_infos = frames.players;
        if constexpr (requires { result.map_id; }) replay.map_id = frames.map_id;

        ByteBuf file(ByteBuf::GET_BIT_SIZE(result));
        file.Write(result);
        if (!engine::MakeFolder(Folder()) || !engine::WriteFile(*FileOf(replay), file.GetRaw())) return false;
        const std::string path = *FileOf(replay);
        (all.*replays).Add(key, std::move(replay));
        if (WriteIndex(all)) return true;
        engine::DeleteFile(path);  // nobody would find it
        return false;
    }

    void Delete(int32_t battle_id) const {
        ReplayDictDataVO all = ReadIndex();
        const std::string key = std::to_string(battle_id);
        const ReplayDataVO* replay = (all.*replays).Find(key);
        if (!replay) return;
        if (const auto file = FileOf(*replay)) engine::DeleteFile(*file);
        (all.*replays).Remove(key);
        WriteIndex(all);
    }

    template <class Result>
    bool TryGet(int32_t battle_id, Result& result) const {
        result = {};
        const ReplayDictDataVO all = ReadIndex();
        const ReplayDataVO* replay = (all.*replays).Find(std::to_string(battle_id));
        const auto path = replay ? FileOf(*replay) : std::nullopt;
        const auto content = path ? engine::ReadFile(*path) : std::nullopt;
        if (!content) return false;
        bool is_whole = false;
        engine::Guard("replay", [&] {
            ByteBuf file(*content, ByteBuf::Content::Borrowed);
            file.Read(result);
            is_whole = true;
        });
        if (!is_whole) result = {};
        return is_whole;
    }
};
constexpr Shelf pvp{DEFINE::REPLAY_SAVE_FILE_PATH, "replay_dict", &ReplayDictDataVO::replay_dict};
constexpr Shelf gve{DEFINE::GVE_REPLAY_SAVE_FILE_PATH, "gve_replay_dict", &ReplayDictDataVO::gve_replay_dict};

}  // namespace

RECORD(HeroReplayDataVO, skin_id, star);
RECORD(ReplayDataVO, battle_id, wave_index, boss_type, map_id, level, file_name, is_blue_team_win, is_rank,
       start_battle_time, battle_count_frame, player_infos, heros_ids, players, blue_team_ids, red_ids,
       gve_team_ids, client_version, res_version);
RECORD(ReplayDictDataVO, replay_dict, gve_replay_dict);

bool ReplayDBManager::AddReplayData(int32_t client_version, int32_t res_version, int32_t battle_id,
                                    bool is_blue_team_win, bool is_rank, const ReplayTeams& blue,
                                    const ReplayTeams& red, const S2C_PVPBattleResult& result) {
    return pvp.Add({.battle_id = battle_id,
                    .is_blue_team_win = is_blue_team_win,
                    .is_rank = is_rank,
                    .blue_team_ids = blue,
                    .red_ids = red,
                    .client_version = client_version,
                    .res_version = res_version},
                   result);
}

bool ReplayDBManager::AddGveReplayData(int32_t client_version, int32_t res_version, int32_t battle_id,
                                       bool is_win, const std::vector<int32_t>& players,
                                       const ReplayTeams& team, const S2C_GVEBattleResult& result) {
    return gve.Add({.battle_id = battle_id,
                    .wave_index = result.wave_index,
                    .level = result.level,
                    .is_blue_team_win = is_win,
                    .players = players,
                    .gve_team_ids = team,
                    .client_version = client_version,
                    .res_version = res_version},
                   result);
}

void ReplayDBManager::DeleteReplayData(int32_t battle_id) {
    pvp.Delete(battle_id);
}
void ReplayDBManager::DeleteGVEReplayData(int32_t battle_id) {
    gve.Delete(battle_id);
}

bool ReplayDBManager::TryGetReplayFrameData(int32_t battle_id, S2C_PVPBattleResult& result) const {
    return pvp.TryGet(battle_id, result);
}
bool ReplayDBManager::TryGetGveReplayFrameData(int32_t battle_id, S2C_GVEBattleResult& result) const {
    return gve.TryGet(battle_id, result);
}

ReplayDictDataVO ReplayDBManager::GetReplayDict() const {
    return pvp.ReadIndex();
}
ReplayDictDataVO ReplayDBManager::GetGVEReplayDict() const {
    return gve.ReadIndex();
}

}  // namespace game
