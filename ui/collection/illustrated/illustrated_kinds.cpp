#include "ui/collection/illustrated/illustrated_kinds.h"

#include <algorithm>
#include <functional>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/canvases/hall_screens.h"
#include "ui/collection/book/book_note_ui.h"
#include "ui/collection/illustrated/illustrated_events.h"
#include "ui/tips/hero_tips_ui.h"

namespace game {

namespace {

engine::Color ColorOf(int32_t colour) {
    const auto place = static_cast<size_t>(colour);
    return place < engine::look::quality.size() ? engine::look::quality[place] : engine::look::line;
}

BookEntry LookOfHero(int32_t hero) {
    const SkinDataVO* skin =
        HeroConfigManager::Instance().GetSkinData(Store<HeroCollection>().WornSkin(hero));
    if (!skin) return {.id = hero};
    const HeroCollection& heroes = Store<HeroCollection>();
    std::string growth;
    if (heroes.HasGveHero(hero)) {
        growth = TextOf("LEVEL_SHORT", {std::to_string(heroes.GetGveHeroCardLevel(hero) + 1)});
        if (heroes.HeroResonance(hero)) growth = QualityColors::GetColorStr(engine::look::good, growth);
        growth += engine::Concat(" ★", heroes.GetHeroCardQuality(hero));
    }
    return {.id = hero,
            .name = TextOf(skin->name),
            .picture = skin->icon,
            .stand_in = "visored-helm",
            .color = ColorOf(HeroUtils::ColourOf(hero)),
            .is_figure = true,
            .note = growth};
}

std::string Stars(int32_t count) {
    std::string stars;
    for (int32_t star = 0; star < count; ++star) stars += "★";
    return stars;
}
const PetAccessories* Accessory(int32_t id) {
    return PetConfigManager::Instance().GetPetAccessoriesVO(id);
}
int32_t AccessoryColour(int32_t id) {
    return FieldOf(Accessory(id), &PetAccessories::colour) - 1;
}
BookEntry LookOfAccessory(int32_t id) {
    const PetAccessories* row = Accessory(id);
    if (!row) return {.id = id};
    constexpr std::string_view folder = "item/";
    return {.id = id,
            .name = TextOf(row->name),
            .picture = row->icon,
            .stand_in = row->icon.starts_with(folder) ? row->icon.substr(folder.size()) : "ribbon",
            .color = QualityColors::GetEquipmentColorByLevel(row->colour),
            .note = Stars(Store<Accessories>().GetPetAccessoryStar(id))};
}

// Describes an accessory with all its stars.
void TellOfAccessory(int32_t id) {
    EVENT_DEFINE::ILLUSTRATED_PETORNAMENT_INFO.Raise(id);
    const PetConfigManager& pets = PetConfigManager::Instance();
    const BookEntry look = LookOfAccessory(id);
    const int32_t best = pets.GetPetAccessoriesMaxLevel(id);
    std::string text;
    for (const std::string& line :
         FieldOf(pets.GetPetAccessoriesLevel(id, best), &PetAccessoriesLevel::trigger_desc))
        text += TextOf(line) + "\n";
    BookNotePopUI::Tell({.picture = look.picture,
                         .stand_in = look.stand_in,
                         .color = look.color,
                         .name = look.name,
                         .about = Stars(best),
                         .text = text});
}

}  // namespace

const IllustratedKind illustrated_heroes = {
    .type = IllustratedType::Hero,
    .all = [] { return Store<HeroCollection>().all_hero_list; },
    .is_owned = [](int32_t hero) { return Store<HeroCollection>().HasGveHero(hero); },
    .entry_of =
        [](int32_t hero) { return HeroUtils::GetHeroOriginalId(Store<HeroCollection>().WornSkin(hero)); },
    .can_be_drawn =
        [](int32_t hero, int32_t drawn) {
            return IllustratedRules::CanDrawHero(Store<HeroCollection>().GetHeroCardQuality(hero), drawn);
        },
    .colour_of = HeroUtils::ColourOf,
    .level_of = [](int32_t hero) { return Store<HeroCollection>().GetGveHeroCardLevel(hero); },
    .look_of = LookOfHero,
    .tell =
        [](int32_t hero) {
            HallScreens::OpenAnywhere<HeroTipsUI>(
                [skin = Store<HeroCollection>().WornSkin(hero)](HeroTipsUI& tips) { tips.OpenMax(skin); });
        },
    .first_colour = 0,
    .colours_a_page = 1,
    .colours = "HERO_COLOUR_0",
    .news = "BOOK_ENTER_HEROES",
    .nothing_new = "BOOK_NOTHING_NEW",
};

const IllustratedKind illustrated_accessories = {
    .type = IllustratedType::PetAccessory,
    .all = [] { return PetConfigManager::Instance().GetPetAccessoryList(); },
    .is_owned = [](int32_t id) { return Store<Accessories>().HasPetAccessory(id); },
    .entry_of = [](int32_t id) { return id; },
    .can_be_drawn =
        [](int32_t id, int32_t drawn) {
            return IllustratedRules::CanDrawAccessory(Store<Accessories>().GetPetAccessoryStar(id), drawn);
        },
    .colour_of = AccessoryColour,
    .level_of = [](int32_t) { return 0; },
    .look_of = LookOfAccessory,
    .tell = TellOfAccessory,
    .first_colour = 1,
    .colours_a_page = 2,  // few accessories share a colour
    .colours = "BOOK_ACCESSORIES",
    .news = "BOOK_ENTER_ACCESSORIES",
    .nothing_new = "BOOK_NO_NEW_ACCESSORY",
};

int32_t DrawCountOf(const S2C_Illustrated& state, int32_t entry) {
    const int32_t* const drawn = state.draw_map.Find(entry);
    return drawn ? *drawn : 0;
}

int32_t GainOf(const IllustratedKind& kind, int32_t id) {
    return FieldOf(PlayerConfigManager::Instance().GetIllustratedExp(static_cast<int32_t>(kind.type),
                                                                     kind.colour_of(id) + kind.first_colour),
                   &IllustratedExpConfigVO::exp);
}

std::vector<IllustratedEntry> EntriesOf(const IllustratedKind& kind, const S2C_Illustrated& state) {
    std::vector<IllustratedEntry> entries;
    for (const int32_t id : kind.all())
        entries.push_back({id, DrawCountOf(state, kind.entry_of(id)), kind.is_owned(id)});
    std::ranges::stable_sort(entries, std::greater(), [&](const IllustratedEntry& entry) {
        return 1'000'000 * (entry.is_has ? 1 : 0) +
               100'000 * (kind.can_be_drawn(entry.id, entry.valueNum) ? 1 : 0) +
               1'000 * kind.colour_of(entry.id) + kind.level_of(entry.id);
    });
    return entries;
}

}  // namespace game
