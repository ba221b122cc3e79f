#include "ui/heroes/detail/hero_page.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

std::vector<const HeroPageRow*>& Pages() {
    static std::vector<const HeroPageRow*> pages;
    return pages;
}

}  // namespace

const std::vector<const HeroPageRow*>& HeroPages::All() {
    return Pages();
}

void HeroPages::Add(const HeroPageRow& page) {
    std::vector<const HeroPageRow*>& pages = Pages();
    const auto place = std::ranges::lower_bound(pages, page.page, {}, &HeroPageRow::page);
    if (place == pages.end() || (*place)->page != page.page) {
        pages.insert(place, &page);
    } else if (*place != &page) {
        engine::Throw(engine::ErrorKind::Argument,
                      engine::Concat(page.button, " and ", (*place)->button, " are both page ", page.page,
                                     " of heroes"));
    }
}

}  // namespace game
