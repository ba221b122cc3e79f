#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/ordered_map.h"
#include "ui/collection/book/book_note_ui.h"
#include "ui/collection/book/book_page.h"

namespace game {

class ShelfUI;

namespace EVENT_DEFINE {
EVENT(HOME_COLLECTION_EQUIP_CLICK, int32_t)             // a kind of equipment that is looked at
EVENT(HOME_COLLECTION_FORMULA_CLICK, int32_t, int32_t)  // a formula, and how well the player knows it
EVENT(HOME_COLLECTION_PETSUIT_CLICK, int32_t)           // a suit
}  // namespace EVENT_DEFINE

// What the server has told of a player's collection so far.
struct Collected {
    std::optional<std::vector<int32_t>> equipment;                // kinds of equipment
    std::optional<tolvi::OrderedMap<int32_t, int32_t>> formulas;  // levels from 0
    std::optional<int32_t> quality;                               // of all heroes together
    std::optional<std::vector<int32_t>> pieces;                   // of suits
    std::optional<std::vector<std::string>> enemies;              // models of enemies
};

// A kind of things that can be collected, as a row of functions:
//
//     constexpr Shelf shelf = Shelf::Of<CollectionEquipPageUI>("SHELF_EQUIPMENT", "SHELF_EQUIPMENT_ABOUT");
struct Shelf {
    std::string_view name, about;
    void (*ask)(ShelfUI& book, int32_t player);    // asks the server what this player has
    bool (*is_known)(const Collected& collected);  // whether the answer is there
    std::vector<BookEntry> (*cards)(const Collected& collected);
    BookNote (*tell)(int32_t id, const Collected& collected);
    std::string_view why_not;  // a tip, where one can't read about what the player hasn't got
    void (*pressed)(int32_t id, const Collected& collected);  // null: nobody wants to know

    template <class Row>
    static constexpr Shelf Of(std::string_view name, std::string_view about, std::string_view why_not = {}) {
        Shelf shelf{name, about, Row::Ask, Row::IsKnown, Row::Cards, Row::Tell, why_not, nullptr};
        if constexpr (requires { Row::Press; }) shelf.pressed = Row::Press;
        return shelf;
    }
};

// Kinds of equipment, each with all its levels.
struct CollectionEquipPageUI {
    static void Ask(ShelfUI& book, int32_t player);
    static bool IsKnown(const Collected& collected) { return collected.equipment.has_value(); }
    static std::vector<BookEntry> Cards(const Collected& collected);
    static BookNote Tell(int32_t kind, const Collected& collected);
    static void Press(int32_t kind, const Collected&) {
        EVENT_DEFINE::HOME_COLLECTION_EQUIP_CLICK.Raise(kind);
    }
};
// Formulas, and the equipment that each makes.
struct CollectionEquipFormulaUI {
    static void Ask(ShelfUI& book, int32_t player);
    static bool IsKnown(const Collected& collected) { return collected.formulas.has_value(); }
    static std::vector<BookEntry> Cards(const Collected& collected);
    static BookNote Tell(int32_t formula, const Collected& collected);
    static void Press(int32_t formula, const Collected& collected);
    // The kind of heroes for whom the formula's item is, from 0.
    static int32_t TypeOf(int32_t formula);
};
// Suits: pieces for pets that do more together.
struct CollectionPetSuitPageUI {
    static void Ask(ShelfUI& book, int32_t player);
    static bool IsKnown(const Collected& collected) { return collected.pieces.has_value(); }
    static std::vector<BookEntry> Cards(const Collected& collected);
    static BookNote Tell(int32_t suit, const Collected& collected);
    static void Press(int32_t suit, const Collected&) {
        EVENT_DEFINE::HOME_COLLECTION_PETSUIT_CLICK.Raise(suit);
    }
};
// Always those of the player himself, also when the book shows somebody else's collection.
struct CollectionMagicFormationUI {
    static void Ask(ShelfUI&, int32_t) {}
    static bool IsKnown(const Collected&) { return true; }
    static std::vector<BookEntry> Cards(const Collected& collected);
    static BookNote Tell(int32_t formation, const Collected& collected);
};
// Enemies, numbered from 1 in the order of the table.
struct HomeEnemyPageUI {
    static void Ask(ShelfUI& book, int32_t player);
    static bool IsKnown(const Collected& collected) { return collected.enemies.has_value(); }
    static std::vector<BookEntry> Cards(const Collected& collected);
    static BookNote Tell(int32_t number, const Collected& collected);
    // Describes what an enemy can do, in front of everything else. `enemy_id` is his number in the campaign.
    static void TellOfSkill(int32_t enemy_id);
};

}  // namespace game
