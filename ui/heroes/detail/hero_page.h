#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "app/feature.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A page of the window about a hero, 656 x 568 points large. It's made when it's first opened.
class HeroPage : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    // Called whenever the page is chosen, or another hero is.
    virtual void Open(int32_t skin) {
        Object().SetActive(true);
        UpdateInfo(skin);
    }
    // Also called when something about the hero has changed.
    virtual void UpdateInfo(int32_t skin) = 0;
};

// Adds a page to the window. It's a row among the events of the page's own family, and no other file names
// it.
//
//     // ui/heroes/souls/souls_feature.cpp
//     constexpr HeroPageRow page{.page = 3, .button = "hero_soul_button", .name = "HERO_PAGE_SOULS",
//                                .view = &engine::WidgetClass::Of<HeroSoulUI>};
//     constexpr EventRow events[] = {HeroPageOf<page>()};
struct HeroPageRow {
    int32_t page;             // its number, by which others open it, and its place among the tabs
    std::string_view button;  // name of its tab
    std::string_view name;    // text key
    // All of these may be null.
    const engine::WidgetClass& (*view)() = nullptr;  // without it, only scripts draw the page
    bool (*is_there)(int32_t skin) = nullptr;        // without it, for every hero
    bool (*is_marked)(int32_t skin) = nullptr;       // something can be done there
    std::string_view (*why_closed)() = nullptr;      // the key of a tip; empty for players who can open it
    std::vector<int32_t> (*counts)(int32_t skin) = nullptr;  // items whose number the window shows
    bool lies_on_hero = false;  // the page also covers the hero's name and his skins
};

struct HeroPages {
    enum Page : int32_t { attributes, quality, accessories, souls, awakening, runes, equipment };

    static const std::vector<const HeroPageRow*>& All();  // by their numbers
    static void Add(const HeroPageRow& page);
};
template <const HeroPageRow& page>
constexpr EventRow HeroPageOf() {
    return {[] { HeroPages::Add(page); }};
}

}  // namespace game
