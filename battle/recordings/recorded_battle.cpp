#include "battle/recordings/recorded_battle.h"

#include <algorithm>
#include <map>

#include "base/serialization/record_fields.h"
#include "base/storage/json_manager.h"
#include "battle/loop/mode_family.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

using tolvi::JsonManager;

namespace {

constexpr tolvi::Field outcome_fields[] = {
    {"result", offsetof(BattleOutcome, result), tolvi::value_type<int32_t>},
    {"hp", offsetof(BattleOutcome, hp), tolvi::value_type<int32_t>},
    {"frame", offsetof(BattleOutcome, frame), tolvi::value_type<int32_t>},
    {"kills", offsetof(BattleOutcome, kills), tolvi::value_type<int32_t>},
    {"damage", offsetof(BattleOutcome, damage), tolvi::value_type<engine::BigInt>},
    {"draws", offsetof(BattleOutcome, draws), tolvi::value_type<std::vector<int64_t>>},
    {"digest", offsetof(BattleOutcome, digest), tolvi::value_type<int64_t>},
    {"managers", offsetof(BattleOutcome, managers),
     tolvi::value_type<tolvi::OrderedMap<std::string, std::vector<int64_t>>>},
    {"drawn", offsetof(BattleOutcome, drawn), tolvi::value_type<std::string>},
};

}  // namespace
const tolvi::RecordType BattleOutcome::Type =
    tolvi::MakeRecordType<BattleOutcome>("BattleOutcome", outcome_fields);

namespace {

constexpr tolvi::Field battle_fields[] = {
    {"about", offsetof(RecordedBattle, about), tolvi::value_type<std::string>},
    {"mode", offsetof(RecordedBattle, mode), tolvi::value_type<int32_t>},
    {"start", offsetof(RecordedBattle, start), tolvi::value_type<S2C_TowerReadyFinishData>},
    {"frames", offsetof(RecordedBattle, frames), tolvi::value_type<int32_t>},
    {"commands", offsetof(RecordedBattle, commands), tolvi::value_type<std::vector<std::vector<int32_t>>>},
    {"expected", offsetof(RecordedBattle, expected), tolvi::value_type<BattleOutcome>},
};
// What the start is in other modes.
template <class Ready>
struct OtherStart {
    Ready start;

    static const tolvi::RecordType Type;
};
template <class Ready>
constexpr tolvi::Field start_fields[] = {
    {"start", offsetof(OtherStart<Ready>, start), tolvi::value_type<Ready>}};
template <class Ready>
const tolvi::RecordType OtherStart<Ready>::Type =
    tolvi::MakeRecordType<OtherStart<Ready>>("RecordedBattle", start_fields<Ready>);

template <class Ready>
void ReadStart(std::string_view text, Ready& ready) {
    ready = JsonManager::StringToVO<OtherStart<Ready>>(text)->start;
}
constexpr std::string_view mode_begins = "\"mode\":";
constexpr std::string_view outcome_begins = "\"expected\":";

}  // namespace
const tolvi::RecordType RecordedBattle::Type =
    tolvi::MakeRecordType<RecordedBattle>("RecordedBattle", battle_fields);

RecordedBattle RecordedBattle::Read(std::string_view text) {
    auto battle = JsonManager::StringToVO<RecordedBattle>(text);
    if (!battle) engine::Throw(engine::ErrorKind::Format, "an empty recording of a battle");
    if (battle->IsInRoom()) ReadStart(text, battle->room);
    if (battle->IsEndless()) ReadStart(text, battle->endless);
    if (battle->IsSiege()) ReadStart(text, battle->siege);
    if (battle->IsAssault()) ReadStart(text, battle->assault);
    if (battle->IsRaid()) ReadStart(text, battle->raid);
    for (const std::vector<int32_t>& command : battle->commands) {
        if (command.size() < 3 || command[0] < 1) {
            engine::Throw(engine::ErrorKind::Format,
                          "a recorded command needs a frame from 1, a player and a code");
        }
    }
    return *battle;
}

int32_t RecordedBattle::ModeOf(std::string_view text) {
    int32_t mode = RecordedBattle().mode;
    if (const size_t at = text.find(mode_begins); at != text.npos) {
        text.remove_prefix(at + mode_begins.size());
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
        engine::ParseNumber(text.substr(0, text.find_first_not_of("0123456789")), mode);
    }
    return mode;
}

bool RecordedBattle::IsInRoom() const {
    constexpr uint32_t others = ModeFamily::tower | ModeFamily::stone | ModeFamily::endless |
                                ModeFamily::bsyz | ModeFamily::jskp | ModeFamily::raid;
    return !IsMode(static_cast<GameMode>(mode), others);
}

bool RecordedBattle::IsEndless() const {
    return IsMode(static_cast<GameMode>(mode), ModeFamily::endless);
}

bool RecordedBattle::IsSiege() const {
    return IsMode(static_cast<GameMode>(mode), ModeFamily::bsyz);
}

bool RecordedBattle::IsAssault() const {
    return IsMode(static_cast<GameMode>(mode), ModeFamily::jskp);
}

bool RecordedBattle::IsRaid() const {
    return IsMode(static_cast<GameMode>(mode), ModeFamily::raid);
}

int32_t RecordedBattle::BattleLevel() const {
    if (IsRaid()) {
        const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom({.phase = raid.phase,
                                                                               .difficulty = raid.difficulty,
                                                                               .room_id = raid.room_index,
                                                                               .level = raid.level});
        return FieldOf(row, &RaidPhaseRoom::battle_level);
    }
    return IsInRoom()    ? room.battle_level
           : IsEndless() ? endless.battle_level
           : IsSiege()   ? siege.battle_level
           : IsAssault() ? assault.battle_level
                         : start.battle_id;
}

const std::vector<int32_t>& RecordedBattle::SeasonHeroes() const {
    return IsInRoom()    ? room.season_heroes
           : IsEndless() ? endless.season_heroes
           : IsSiege()   ? siege.season_heroes
           : IsAssault() ? assault.season_heroes
           : IsRaid()    ? raid.season_heroes
                         : start.season_heroes;
}

std::string RecordedBattle::WithOutcome(std::string_view text, const BattleOutcome& outcome) {
    const size_t end = text.find(outcome_begins);
    if (end == text.npos) engine::Throw(engine::ErrorKind::Format, "a recording ends with \"expected\": {}");
    return engine::Concat(text.substr(0, end), outcome_begins, " ", JsonManager::JsonVoToString(outcome),
                          "\n}\n");
}

std::vector<D2D_SyncFrameAction> RecordedBattle::FramesWithCommands() const {
    std::map<int32_t, D2D_SyncFrameAction> by_frame;
    for (const std::vector<int32_t>& command : commands) {
        D2D_SyncFrameAction& frame = by_frame[command[0]];
        frame.frame_index = command[0];
        frame.actions.push_back(
            {.session_id = command[1], .cmds = {.args = {command.begin() + 2, command.end()}}});
    }
    std::vector<D2D_SyncFrameAction> frames_with_commands;
    for (auto& [index, frame] : by_frame) frames_with_commands.push_back(std::move(frame));
    return frames_with_commands;
}

}  // namespace game
