#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "config/managers/lobby/illustrated_rules.h"
#include "net/messages/heroes_records.h"
#include "ui/collection/book/book_page.h"

namespace game {

// An entry of the illustrated book, as it was when the page was opened.
struct IllustratedEntry {
    int32_t id = 0;        // a hero's config id, or that of an accessory
    int32_t valueNum = 0;  // how often it has been drawn
    bool is_has = false;
};
using HeroIllustratedData = IllustratedEntry;
using PetAccessoryIllustratedData = IllustratedEntry;

// One kind of things that the book lists, with all that differs between them.
struct IllustratedKind {
    IllustratedType type;
    std::vector<int32_t> (*all)();
    bool (*is_owned)(int32_t id);
    int32_t (*entry_of)(int32_t id);                  // under which the server counts what was drawn
    bool (*can_be_drawn)(int32_t id, int32_t drawn);  // once the player has it
    int32_t (*colour_of)(int32_t id);                 // from 0
    int32_t (*level_of)(int32_t id);                  // the higher ones come first
    BookEntry (*look_of)(int32_t id);                 // without what the book says of it
    void (*tell)(int32_t id);                         // all about it
    int32_t first_colour;                             // as the table of experience counts colours
    int32_t colours_a_page;
    std::string_view colours, news, nothing_new;  // texts
};
extern const IllustratedKind illustrated_heroes, illustrated_accessories;

// How often this entry has been drawn, as the server says.
int32_t DrawCountOf(const S2C_Illustrated& state, int32_t entry);
// The experience for drawing this entry once.
int32_t GainOf(const IllustratedKind& kind, int32_t id);
// All entries of a kind. Those that the player has come first, then those that can be drawn, the rarest and
// best ones first.
std::vector<IllustratedEntry> EntriesOf(const IllustratedKind& kind, const S2C_Illustrated& state);

}  // namespace game
