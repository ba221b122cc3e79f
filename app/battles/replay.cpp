/*
 * Fights recorded battles again and compares each outcome with the recorded one. RunReplay reads
 * the tables first, picks the files by name and gives them to ReplayFile one by one. That prints a
 * line for each and, depending on the request, either reports a difference or writes the new
 * outcome into the file.
 */
#include "app/battles/replay.h"

#include <algorithm>
#include <chrono>
#include <iostream>
#include <sstream>

#include "app/battles/level_files.h"
#include "battle/recordings/battle_replay.h"
#include "config/managers/table_loaders.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/io/files.h"

namespace game {

namespace {

using engine::Concat;

// The name is given without its extension and has to match in full. A folder without a match is an
// error, not a run of zero battles.
std::vector<std::string> FindRecordings(const ReplayRequest& request) {
    std::vector<std::string> files = engine::ListFiles(request.recordings);
    if (request.name != "all")
        std::erase_if(files, [&](auto& file) { return file != request.name + ".json"; });
    if (files.empty()) {
        engine::Throw(engine::ErrorKind::Argument, Concat("no recorded battle ", request.name));
    }
    return files;
}

std::string Summary(const BattleOutcome& outcome) {
    static constexpr const char* results[] = {"undecided", "won", "lost", "left"};
    std::ostringstream text;
    // Results count from -1, hence the shift: -1 reads "undecided", 0 "won", 2 "left".
    text << results[outcome.result + 1];
    if (outcome.result != BattleOutcome::undecided) text << " in frame " << outcome.frame;
    // The stream stays hexadecimal once told so, therefore the digest comes last.
    text << ", " << outcome.hp << " hp left, " << outcome.kills << " killed; digest " << std::hex
         << static_cast<uint64_t>(outcome.digest);
    return text.str();
}

bool ReplayFile(const std::string& name, const ReplayRequest& request) {
    using namespace std::chrono;
    const std::string file = Concat(request.recordings, "/", name);
    const std::string text = engine::ReadTextFile(file).value_or("");
    const RecordedBattle battle = RecordedBattle::Read(text);
    // Each battle gets a world of its own, so nothing in it carries over to the next file.
    const engine::WorldScope world(std::make_shared<engine::World>());
    const auto start = steady_clock::now();
    std::vector<BattleDraw> draws;
    const BattleOutcome outcome = Replay(battle, LevelFilesIn(request.tables), {.draws = &draws});
    const double seconds = duration<double>(steady_clock::now() - start).count();

    const bool as_recorded = outcome == battle.expected;
    std::cout << name.substr(0, name.rfind('.')) << ": " << Summary(outcome) << "; "
              << static_cast<int64_t>(battle.frames / seconds) << " ticks a second\n";
    if (request.then == ReplayRequest::Then::Record) {
        // A file whose outcome still holds isn't touched. Recording answers true either way, so
        // RunReplay counts no change.
        if (!as_recorded && !engine::WriteTextFile(file, RecordedBattle::WithOutcome(text, outcome))) {
            engine::Throw(engine::ErrorKind::Io, Concat("cannot write ", file));
        }
        return true;
    }
    if (!as_recorded) {
        std::cout << "recorded: " << Summary(battle.expected) << '\n' << WhereParted(battle, outcome, draws);
    }
    return as_recorded;
}

}  // namespace

bool RunReplay(const ReplayRequest& request) {
    ReadTables(request.tables);
    const std::vector<std::string> names = FindRecordings(request);
    // Goes through all files even after a difference. With 2 of 5 changed it prints "3 of 5 as
    // recorded" and answers false.
    const auto changed =
        std::ranges::count_if(names, [&](const std::string& name) { return !ReplayFile(name, request); });
    if (request.then != ReplayRequest::Then::Record)
        std::cout << names.size() - static_cast<size_t>(changed) << " of " << names.size()
                  << " as recorded\n";
    return changed == 0;
}

}  // namespace game
