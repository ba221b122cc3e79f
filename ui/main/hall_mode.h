#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"

namespace game {

// A mode of the game, as the hall leads to it: the card of a BattleMode (app/feature.h).
struct HallMode {
    enum class Kind : uint8_t { Alone, Together, Against };  // others

    int32_t order;               // among the cards: those with a lower one come first
    std::string_view state;      // where it begins
    std::string_view battle;     // fought at once if there's no such state
    int32_t answer;              // the first message of that battle
    int32_t function;            // of the player table, which says when it opens; 0: from the start
    std::string_view name;       // text key
    std::string_view note;       // the same: what it's like
    std::string (*progress)();   // how far the player has come, in place of the note; or null, or nothing
    void (*ask_progress)();      // of the server; or null
    bool (*is_left)();           // whether there's still something to do; null: always
    bool (*is_due)();            // whether something of today still waits; null: never
    std::string_view landscape;  // address
    std::string_view figure;     // the same, of somebody who has portraits
    std::string_view icon;
    engine::Color color;
    Kind kind = Kind::Alone;

    // Those that the player can enter now.
    static std::vector<const HallMode*> Open();
    // Those that open at a later level.
    static std::vector<const HallMode*> Closed();
    // What the gold button leads to: what comes to an end, and then where the player was last. Null without
    // any.
    static const HallMode* Next();
    // At most so many of these: what waits today, two that the player hasn't seen yet, and those that he
    // uses. When there are more, the last one leads to all.
    static std::vector<const HallMode*> OfHall(size_t most);
    // The one that begins in this state; null without one.
    static const HallMode* To(std::string_view state);
    // It does, but at a later level.
    static bool IsClosed(std::string_view state);

    std::string Name() const;
    std::string WhenItOpens() const;
    std::string Progress() const;
    // Those that are open hear how far the player has come.
    static void AskProgress();
    // The player has reached the level that opens it, and hasn't been there yet.
    bool IsNew() const;
    // Now he has.
    void Visit() const;
};

}  // namespace game
