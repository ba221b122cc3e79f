#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"

namespace game {

// The card of a mode in the hall (BattleMode in app/feature.h).
struct HallMode {
    enum class Kind : uint8_t { Alone, Together, Against };  // others

    int32_t order;               // among the cards: those with a lower one come first
    std::string_view state;      // where it begins
    std::string_view battle;     // fought at once if there's no such state
    int32_t answer;              // the first message of that battle
    int32_t function;            // of the player table, which says when it opens; 0: from the start
    std::string_view name;       // text key
    std::string_view note;       // the same, for a line about the mode
    std::string (*progress)();   // how far the player has come, in place of the note; or null, or nothing
    void (*ask_progress)();      // of the server; or null
    bool (*is_left)();           // whether there's still something to do; null: always
    bool (*is_due)();            // whether it waits for the player today; null: never
    bool (*has_reward)();        // whether he has yet to take something that he has earned; null: never
    const char* (*why_off)();    // text key, while the server has switched it off; null: it never does
    std::string_view landscape;  // address
    std::string_view figure;     // the same, for a figure that has portraits
    std::string_view icon;
    engine::Color color;
    Kind kind = Kind::Alone;

    // Modes that the player can enter now; the one that he should go on with comes first.
    static std::vector<const HallMode*> Open();
    // Modes that open at a later level.
    static std::vector<const HallMode*> Closed();
    // At most so many open modes for the hall: what is due, new ones, and those that the player uses. If
    // there are more, the last card leads to the list of all.
    static std::vector<const HallMode*> OfHall(size_t most);
    // The mode that begins in this state; null without one.
    static const HallMode* To(std::string_view state);
    // Whether this state is that of a mode that opens at a later level.
    static bool IsClosed(std::string_view state);

    std::string Name() const;
    std::string WhenItOpens() const;
    std::string Progress() const;
    // Asks the server how far the player has come in all open modes.
    static void AskProgress();
    bool HasReward() const { return has_reward && has_reward(); }
    const char* WhyOff() const { return why_off ? why_off() : nullptr; }
    // Whether the mode has opened lately and the player hasn't entered it yet.
    bool IsNew() const;
    // Remembers that the player has entered the mode.
    void Visit() const;
};

}  // namespace game
