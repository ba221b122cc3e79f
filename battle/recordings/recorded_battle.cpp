#include "battle/recordings/recorded_battle.h"

#include <algorithm>
#include <map>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "battle/loop/mode_family.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

using tolvi::JsonManager;

RECORD(BattleOutcome, result, hp, frame, kills, damage, draws, digest, managers, drawn);

namespace {

// What the start is in other modes.
template <class Ready>
struct OtherStart {
    Ready start;

    static const tolvi::RecordType Type;
};
template <class Ready>
RECORD(OtherStart<Ready>, start);

template <class Ready>
void ReadStart(std::string_view text, Ready& ready) {
    ready = JsonManager::StringToVO<OtherStart<Ready>>(text)->start;
}
constexpr std::string_view mode_begins = "\"mode\":";
constexpr std::string_view outcome_begins = "\"expected\":";

}  // namespace
// The start of other modes is read as an OtherStart, from the same place.
PARTIAL_RECORD(RecordedBattle, (room, endless, siege, assault, raid), about, mode, start, frames, commands,
               expected);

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
