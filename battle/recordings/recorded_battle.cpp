#include "battle/recordings/recorded_battle.h"

#include <algorithm>
#include <map>

#include "base/serialization/record_fields.h"
#include "base/storage/json_manager.h"
#include "battle/loop/mode_rows.h"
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
    {"frames", offsetof(RecordedBattle, frames), tolvi::value_type<int32_t>},
    {"commands", offsetof(RecordedBattle, commands), tolvi::value_type<std::vector<std::vector<int32_t>>>},
    {"expected", offsetof(RecordedBattle, expected), tolvi::value_type<BattleOutcome>},
};
constexpr std::string_view mode_begins = "\"mode\":";
constexpr std::string_view outcome_begins = "\"expected\":";

}  // namespace
const tolvi::RecordType RecordedBattle::Type =
    tolvi::MakeRecordType<RecordedBattle>("RecordedBattle", battle_fields);

RecordedBattle RecordedBattle::Read(std::string_view text) {
    auto battle = JsonManager::StringToVO<RecordedBattle>(text);
    if (!battle) engine::Throw(engine::ErrorKind::Format, "an empty recording of a battle");
    battle->start = battle->Row().recorded.read(text);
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

const ModeRow& RecordedBattle::Row() const {
    const ModeRow* row = FindModeRow(static_cast<GameMode>(mode));
    if (!row) engine::Throw(engine::ErrorKind::Format, "a recorded battle of an unknown mode");
    return *row;
}

BattleStart RecordedBattle::Start() const {
    return Row().recorded.begin(static_cast<GameMode>(mode), start);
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
