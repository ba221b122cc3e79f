#include "app/options.h"

#include <algorithm>
#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "app/feature.h"
#include "base/trace.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

struct Row {
    std::string_view name;
    std::string_view value;  // what the help calls it; none for a switch
    std::string_view help;
    bool (*set)(Options& options, std::string_view name, const char* value);  // false when it makes no sense
    bool leaves_out_tutorials = false;
    decltype(set) set_more = nullptr;                     // takes a second word, if one follows
    decltype(LaunchOption::set) set_of_family = nullptr;  // in place of `set`
};

template <auto field>
bool Keep(Options& options, std::string_view, const char* value) {
    options.*field = value;
    return true;
}
template <auto field>
bool TurnOn(Options& options, std::string_view, const char*) {
    options.*field = true;
    return true;
}
template <void (*set)(std::string)>
bool Call(Options&, std::string_view, const char* value) {
    set(value);
    return true;
}
template <bool (*set)(std::string_view)>
bool Ask(Options&, std::string_view, const char* value) {
    return set(value);
}

bool ReadSize(Options& options, std::string_view, const char* text) {
    return std::sscanf(text, "%dx%d", &options.width, &options.height) == 2 && options.width >= 64 &&
           options.height >= 64 && options.width <= 8192 && options.height <= 8192;
}

bool ReadHost(Options& options, std::string_view name, const char* value) {
    return options.hosts.ReadOption(name, value);
}

bool ReadReplay(Options& options, std::string_view name, const char* value) {
    options.replay.name = value;
    if (name == "--record") options.replay.then = ReplayRequest::Then::Record;
    return true;
}

bool ReadTables(Options& options, std::string_view, const char* value) {
    options.replay.tables = value;
    return true;
}

bool ReadWander(Options& options, std::string_view, const char* value) {
    return engine::ParseNumber(value, options.wander) && options.wander > 0;
}
bool ReadBattle(Options& options, std::string_view, const char* value) {
    options.battle.name = value;
    return true;
}
// Phases of a raid are written with points: 4.2, 4.2.1.
bool ReadLevel(Options& options, std::string_view, const char* value) {
    std::string digits = value;
    std::erase(digits, '.');
    return engine::ParseNumber(digits, options.battle.level) && options.battle.level > 0;
}

bool ReadRounds(Options& options, std::string_view, const char* value) {
    return engine::ParseNumber(value, options.rounds) && options.rounds > 0;
}

constexpr bool without_tutorials = true;
constexpr Row rows[] = {
    {"--help", "", "this list", TurnOn<&Options::help>},
    {"--headless", "", "without a display", TurnOn<&Options::headless>},
    {"--size", "WIDTHxHEIGHT", "of the window or the picture, 1280x720 without it", ReadSize},
    {"--until", "STATE", "plays like a new player until the game is there, as GAME_STATE_MAIN, and ends",
     Keep<&Options::until>, without_tutorials},
    {"--press", "WIDGETS", "then presses these, by their names: shop_button,noble_button",
     Keep<&Options::press>},
    {"--tutorials", "", "teaches new players also with these: --until, --battle... They do as they are told",
     TurnOn<&Options::tutorials>},
    {"--times", "", "tells how long each step on the way there takes, and its longest frame",
     TurnOn<&Options::times>},
    {"--wander", "SECONDS", "signs in and touches everything at random for as long, to find what breaks",
     ReadWander, without_tutorials},
    {"--battle", "NAME [LEVEL]",
     "signs in and fights a battle by itself: tower, stone... With --until up to that state", ReadBattle,
     without_tutorials, ReadLevel},
    {"--rounds", "COUNT",
     "so many of these battles in a row, and how much memory is held after each; with --tutorials the first "
     "round is what the hall leads to, each later one its second battle again and what follows it",
     ReadRounds},
    {"--join", "", "signs in, and fights by itself in each room that somebody else opens for all",
     TurnOn<&Options::joins>, without_tutorials},
    {"--scene", "NAME",
     "something to try, in place of the game: test, world, lists, or a battle, as battle/tower_busy",
     Keep<&Options::scene>},
    {"--screen", "ADDRESS",
     "one screen, and again whenever its layout file has changed: test/login, test/mail",
     Keep<&Options::screen>, without_tutorials},
    {"--screenshot", "FILE", "saves what is seen at the end", Keep<&Options::screenshot>},
    {"--lessons", "FOLDER",
     "saves with --tutorials what is seen at each step that is taught, but not with --battle",
     Keep<&Options::lessons>},
    {"--replay", "NAME|all",
     "fights a battle of content/battles again, and tells whether it goes as recorded", ReadReplay},
    {"--record", "NAME|all", "the same, and keeps how it goes now: for rules that have changed", ReadReplay},
    {"--tables", "FOLDER", "where the packed tables are for these, --screen and --scene", ReadTables},
    {"--log", "LEVELS",
     "what is logged: debug, info, warning or error and worse, also by folder: warning,engine/io=debug",
     Ask<engine::SetLogLevels>},
    {"--trace", "KINDS", "logs all that pass, of these: messages,events,commands", Ask<tolvi::Trace::Choose>},
    {"--content", "FOLDER", "where the files are that come with the client", Call<engine::SetPackagedFolder>},
    {"--data", "FOLDER", "where the player's own files are, and the log", Call<engine::SetPersistentFolder>},
    {"--icons", "FILE", "where the icons are", Keep<&Options::icons>},
    {"--art", "FOLDER", "where paintings are for --screen and --scene; the game downloads them",
     Keep<&Options::art>},
    {"--host", "URL", "where tables and pictures come from, and word of the other servers", ReadHost},
    {"--user-center", "URL", "where accounts are", ReadHost},
    {"--lobby", "ADDRESS:PORT", "the game server, until the host has told of one", ReadHost},
    {"--web-pages", "URL", "where agreements are", ReadHost},
    {"--download-page", "URL", "where players get a new client", ReadHost},
};

// The options of families come last.
std::vector<Row> AllOptions() {
    std::vector<Row> all(std::begin(rows), std::end(rows));
    for (const Feature* feature : Features()) {
        for (const LaunchOption& option : feature->options) {
            all.push_back({option.name, option.value, option.help, nullptr, option.leaves_out_tutorials,
                           nullptr, option.set});
        }
    }
    return all;
}

std::string HelpOf(const Row& row) {
    constexpr size_t column = 28;
    const std::string left = engine::Concat("  ", row.name, ' ', row.value);
    return engine::Concat(left, std::string(std::max(column, left.size() + 1) - left.size(), ' '), row.help);
}

[[noreturn]] void Refuse(std::string_view problem, std::string_view advice) {
    engine::Throw(engine::ErrorKind::Argument, engine::Concat(problem, '\n', advice));
}

}  // namespace

Options Options::Read(std::span<const char* const> words) {
    Options options;
    bool tries_something = false;
    const std::vector<Row> all = AllOptions();
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view name = words[i];
        const auto row = std::ranges::find(all, name, &Row::name);
        if (row == all.end()) Refuse(engine::Concat("unknown option ", name), "--help tells them all");
        const char* value = "";
        if (!row->value.empty()) {
            if (++i == words.size()) Refuse(engine::Concat(name, " needs a value"), HelpOf(*row));
            value = words[i];
        }
        bool is_good = row->set_of_family ? row->set_of_family(value) : row->set(options, name, value);
        if (row->set_more && i + 1 < words.size() && words[i + 1][0] != '-') {
            value = words[++i];
            is_good = is_good && row->set_more(options, name, value);
        }
        if (!is_good) Refuse(engine::Concat(name, " can't be '", value, "'"), HelpOf(*row));
        tries_something |= row->leaves_out_tutorials;
    }
    options.tutorials |= !tries_something;
    return options;
}

std::string Options::Help() {
    std::string text = "client [OPTION...]\n";
    for (const Row& row : AllOptions()) text += HelpOf(row) + '\n';
    return text + "Without one that names a server, all are those of this machine.\n";
}

}  // namespace game
