#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/handlers/message_handler.h"
#include "app/stores/store_row.h"
#include "base/state_machine.h"
#include "config/constants/game_mode.h"
#include "engine/templates/fields.h"

namespace engine {
class Scene;
}

namespace game {

class GameStateRenderInstance;
class StagePart;
struct D2D_CommondVO;
struct HallMode;
struct LobbyStart;
struct RoomRules;

// What a family of screens and what belongs to it adds to the whole game: rows, and no line anywhere else. It
// stands in a file whose name ends with "_feature.cpp" and is named after that file; the build finds it.
//
//     // ui/mail/mail_feature.cpp
//     namespace features {
//     extern const Feature mail{.screens = screens, .states = states, .handlers = handlers};
//     }
//
// What two families claim, a state, an address or a message, is an error at the start, which names both
// files.

// A screen of the hall that is loaded when somebody first opens it: ui/canvases/hall_screens.h.
struct HallScreenRow {
    std::string_view address;  // "mainui/mail"
    std::string_view root;     // the object on the canvas that holds it: tutorials name buttons by their path
    const engine::WidgetClass& (*view)();
};
template <class Screen>
constexpr HallScreenRow HallScreen(std::string_view address, std::string_view root) {
    return {address, root, &engine::WidgetClass::Of<Screen>};
}

// A button with which the hall leads to a family. Without an icon or a text it has those that words.txt knows
// for its name.
struct HallButtonRow {
    enum class Place : uint8_t {
        Above,  // a hidden one makes room for the others
        Menu,   // below; it is full
        Own,    // the hall's layout has the button already
    };

    std::string_view name;  // of its object, by which tutorials and ./run know it: "mail_button"
    Place place = Place::Above;
    int32_t order = 0;          // in its place: those with a lower one come first
    std::string_view state;     // where it leads: "GAME_STATE_MAIL"
    void (*press)() = nullptr;  // in place of a state
    std::string_view icon = {};
    std::string_view text = {};  // text key
    // Both are asked again at each UPDATE_REDDOT.
    bool (*is_open)() = nullptr;   // null: always
    bool (*has_news)() = nullptr;  // for a red dot; null: never
};

// A canvas that comes with a scene, with all screens that it has as fields.
struct CanvasRow {
    std::string_view scene;
    const engine::WidgetClass& (*view)();
    int order = 0;  // those with a higher one lie in front
};
template <class Canvas>
constexpr CanvasRow SceneCanvas(std::string_view scene, int order = 0) {
    return {scene, &engine::WidgetClass::Of<Canvas>, order};
}

// What battles of some modes have on their screen beside what all have: lies behind it, or, where it can be
// opened, in front.
struct HudPartRow {
    uint32_t modes;  // ModeFamily::raid | ModeFamily::endless
    const engine::WidgetClass& (*view)();
    // A group of the hud's layout file, "buttons", which makes room for it. None: it has the whole screen.
    std::string_view group;
};
template <class Part>
constexpr HudPartRow HudPart(uint32_t modes, std::string_view group = {}) {
    return {modes, &engine::WidgetClass::Of<Part>, group};
}

// What a phase of a raid shows over the field, beside what all battles have: ui/battle/raid/raid_phase_ui.h.
struct RaidScreenRow {
    int32_t level, phase;  // 4 and 2 are those of "raid 4.2"
    const engine::WidgetClass& (*view)();
};
template <class Screen>
constexpr RaidScreenRow RaidScreen(int32_t level, int32_t phase) {
    return {level, phase, &engine::WidgetClass::Of<Screen>};
}

// Something that the player can be in.
struct StateRow {
    std::string_view name;  // "GAME_STATE_MAIL"
    std::unique_ptr<tolvi::BasicState> (*make)(std::string name, tolvi::StateMachine& machine);
};
template <class State>
constexpr StateRow GameState(std::string_view name) {
    return {name, [](std::string name, tolvi::StateMachine& machine) -> std::unique_ptr<tolvi::BasicState> {
                return std::make_unique<State>(std::move(name), machine);
            }};
}

// A screen with things to look at in it, for whoever works on its layout: ./run --screen test/mail
struct TrialRow {
    std::string_view address;
    const engine::WidgetClass& (*view)();
    void (*fill)(engine::View& screen);  // null: it fills itself
    std::string_view battle = {};        // the recorded one behind it, if not that of its mode
};
template <class Screen>
constexpr TrialRow Trial(std::string_view address, std::string_view battle = {}) {
    return {address, &engine::WidgetClass::Of<Screen>, nullptr, battle};
}
// One of the game, with what the server would tell: Trial<MailUI, ShowManyLetters>("test/mail")
template <class Screen, void (*fill)(Screen& screen)>
constexpr TrialRow Trial(std::string_view address, std::string_view battle = {}) {
    return {address, &engine::WidgetClass::Of<Screen>,
            [](engine::View& screen) { fill(static_cast<Screen&>(screen)); }, battle};
}

// Something to try the engine or the game with, in place of the whole: ./run --scene world
struct SceneRow {
    std::string_view name;  // one that ends with "/" stands for all below it
    void (*build)(engine::Scene& scene);
    std::string_view example = {};  // of those
};

// A battle that can be fought without the way to it: ./run --battle tower 2
struct BattleRow {
    std::string_view name;  // that of its GameMode
    // As the screens do that lead there. Level 0 is the one that comes next for the player.
    void (*start)(int32_t level);
};

// How this client plays the battles of a mode. Its row stands with all else of its family in one file,
// app/battles/modes/FAMILY_mode_feature.cpp: app/battles/README.md.
struct BattleMode {
    GameMode mode;
    // Listens for its end, with GameStateRenderInstance::HearEnd.
    void (*hear)(GameStateRenderInstance& view);
    // What else is to be done when one begins, before anything is seen of it. Null: nothing.
    void (*begin)(int32_t battle_level) = nullptr;
    // How the lobby hears of it. Null: it begins by itself.
    const LobbyStart& (*lobby)() = nullptr;
    // The commands that put the heroes of the last battle back onto the field, and what keeps those of this
    // one.
    std::vector<D2D_CommondVO> (*line_up)(int32_t battle_level) = nullptr;
    void (*keep_line_up)(int32_t battle_level) = nullptr;
    // The player gives up. Null: the battle just stops.
    void (*leave)() = nullptr;
    bool tells_story = false;
    bool teaches = false;  // what Lessons can do
    bool is_replay = false;
    bool has_opening = true;  // a sound, while the clouds part
    // Called once when it has ended, on any thread. Answers which state that leads to; null, or empty: the
    // one of its ModeRow.
    std::string_view (*finish)(int32_t battle_level) = nullptr;
    // With which the hall leads to the whole family: in one of its rows.
    const HallMode* card = nullptr;
};

// What somebody who plays by himself presses on his way, by the name of its object: the first one that can be
// touched is next.
struct Way {
    std::string_view widget;
    std::string_view text = {};  // to type there
    // Pressed only on the way to this state, and then before all others: where a button leads is as good as
    // another one until it's known where he wants to go.
    std::string_view towards = {};
    std::string_view in = {};  // and only in this state, where others have a widget of the same name
};

// Something that whoever develops the game wants to do at once, in the panel that the hall has with
// ./run --developer. Battles and screens are there by themselves.
struct DeveloperRow {
    std::string_view group, label;
    void (*act)(const std::string& argument);  // what stands in the panel's field
};

// What a family does whenever an event is raised, whatever screen is shown. The stores tell of what has
// changed in this way, and screens open themselves:
//
//     When<EVENT_DEFINE::NOBLE_LEVEL_UP, NobleLevelUpUI::Open>()
struct EventRow {
    void (*listen)();
};
template <const auto& event, auto act>
constexpr EventRow When() {
    return {[] {
        event.Ignore(engine::Bind<act>());  // of a game that has ended
        event.Listen(engine::Bind<act>());
    }};
}

// A part of what is seen of a battle (ui/battle/stage_part.h). In each frame those of earlier layers come
// first, so that later ones know where everybody is now, and lie in front.
enum class StageLayer {
    Field,    // turns the battle's places into metres
    Ground,   // on it
    Units,    // say where they are, and who is seen
    Flights,  // from one to another
    Effects,  // also where a flight ends
    Figures,  // draw whom the others have shown
    Marks,    // on them
    Bars,
    Above,
};
struct StageRow {
    StagePart& (*part)();
    StageLayer layer;
};
template <class Part>
constexpr StageRow OnStage(StageLayer layer) {
    return {[]() -> StagePart& { return Part::Instance(); }, layer};
}

// What the command line may ask for, beside what the whole client has (app/options.cpp).
struct LaunchOption {
    std::string_view name;   // "--position"
    std::string_view value;  // what the help calls it; none for a switch
    std::string_view help;
    bool (*set)(const char* value);  // before the game starts. False when it makes no sense
    bool leaves_out_tutorials = false;
};

struct Feature {
    std::span<const HallScreenRow> screens;
    std::span<const HallButtonRow> hall_buttons;
    std::span<const CanvasRow> canvases;
    std::span<const HudPartRow> hud_parts;
    std::span<const RaidScreenRow> raid_screens;
    std::span<const StateRow> states;
    std::span<const MessageHandler> handlers;
    std::span<const TrialRow> trials;
    std::span<const SceneRow> scenes;
    std::span<const BattleMode> modes;
    std::span<const BattleRow> battles;
    std::span<const RoomRules* const> rooms;  // where players of its modes meet: app/rooms
    std::span<const Way> ways;
    std::span<const DeveloperRow> developer;
    std::span<const StoreRow> stores;
    std::span<const EventRow> events;
    std::span<const StageRow> stage;
    std::span<const LaunchOption> options;
    // Called in each fixed step, on the main thread, for as long as the game runs: what services do by
    // themselves.
    std::span<void (*const)()> steps;
    const char* file = __builtin_FILE();  // that of the constant, for whoever has to look there
};

// All of them, in the order of their names.
std::span<const Feature* const> Features();
// Whether one of them has the state with this name.
bool HasState(std::string_view name);
// The way into a battle; null when none of them has it.
const BattleRow* FindBattle(std::string_view name);
// Null for a mode whose battles nobody can watch yet.
const BattleMode* FindBattleMode(GameMode mode);
// From now on they hear their events.
void ListenForFeatures();
// Throws when two rows claim the same, and names both files.
void CheckFeatures(std::span<const Feature* const> features = Features());

}  // namespace game
