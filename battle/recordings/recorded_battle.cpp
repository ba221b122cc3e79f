/*
 * Turns the text of a recorded battle into what a replay needs, and swaps the outcome in such a
 * text. Read parses the common fields first and then the start, with the reader that the mode's
 * row names; Start later goes through the same row. ModeOf and WithOutcome only search the raw
 * text for a key.
 */
#include "battle/recordings/recorded_battle.h"

#include <algorithm>
#include <map>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "battle/loop/mode_rows.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

using tolvi::JsonManager;

RECORD(BattleOutcome, result, hp, frame, kills, damage, draws, digest, managers, drawn);

namespace {

// Both are matched letter by letter, so a space before the colon would hide the key.
constexpr std::string_view mode_begins = "\"mode\":";
constexpr std::string_view outcome_begins = "\"expected\":";

}  // namespace
// The record of the start depends on the mode.
PARTIAL_RECORD(RecordedBattle, (start), about, mode, frames, commands, expected);

RecordedBattle RecordedBattle::Read(std::string_view text) {
    auto battle = JsonManager::StringToVO<RecordedBattle>(text);
    if (!battle) engine::Throw(engine::ErrorKind::Format, "an empty recording of a battle");
    // Has to follow the first parse: Row picks the reader by the mode, and throws for an unknown
    // one.
    battle->start = battle->Row().recorded.read(text);
    for (const std::vector<int32_t>& command : battle->commands) {
        // FramesWithCommands relies on this length: {12, 5, 101, 7} is frame 12, player 5 and the
        // arguments {101, 7}.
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
        // When only spaces are left the search gives npos, and the minimum keeps the cut inside
        // the text.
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
    // All from the first match on is replaced, so the outcome has to be the last field.
    if (end == text.npos) engine::Throw(engine::ErrorKind::Format, "a recording ends with \"expected\": {}");
    return engine::Concat(text.substr(0, end), outcome_begins, " ", JsonManager::JsonVoToString(outcome),
                          "\n}\n");
}

std::vector<D2D_SyncFrameAction> RecordedBattle::FramesWithCommands() const {
    // The map puts frames in order, while commands of the same frame keep the order of the
    // recording.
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
