#include "ui/home/shelf_kinds.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/adorn_type.h"
#include "config/constants/game_function.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/error.h"
#include "engine/ui/look.h"

namespace game {

namespace {

engine::Color ColorOf(int32_t quality) {
    constexpr auto& colors = engine::look::quality;
    return colors[static_cast<size_t>(std::clamp(quality, 0, static_cast<int32_t>(colors.size()) - 1))];
}

// ---- heroes

const HeroDataVO* HeroOf(int32_t id) {
    return HeroConfigManager::Instance().GetHeroData(id);
}

// The rarest heroes first, and of these the best.
std::vector<HomeShowVO> OwnHeroes(const S2C_HonorInfos&) {
    const HeroCollection& own = Store<HeroCollection>();
    std::vector<int32_t> heroes = own.all_hero_list;
    std::erase_if(heroes, [&](int32_t id) { return !own.HasGveHero(id) || !HeroOf(id); });
    std::ranges::stable_sort(heroes, {}, [&](int32_t id) {
        return std::tuple(-HeroOf(id)->colour, -own.GetHeroCardQuality(id), -own.GetGveHeroCardLevel(id), id);
    });
    std::vector<HomeShowVO> things;
    for (const int32_t id : heroes) {
        HomeShowVO& hero = things.emplace_back(HomeShowVO{.id = id});
        hero.hero_info.hero_info = {.hero_id = id,
                                    .level = own.GetGveHeroCardLevel(id),
                                    .quality = own.GetHeroCardQuality(id),
                                    .wear_skin_id = own.WornSkin(id)};
    }
    return things;
}

ShelfLook LookOfHero(const HomeShowVO& thing) {
    const S2C_HomeHeroInfo& info = thing.hero_info.hero_info;
    const int32_t worn = info.wear_skin_id > 0 ? info.wear_skin_id : thing.id;
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(worn);
    const int32_t colour = FieldOf(HeroOf(thing.id), &HeroDataVO::colour);
    return {.skin = worn,
            .color = ColorOf(colour),
            .name = TextOf(FieldOf(skin, &SkinDataVO::name)),
            .is_best = colour >= HeroColour::orange &&
                       info.quality == CardConfigManager::Instance().GetHeroQualityLimit(colour)};
}

int32_t AttributeOf(int32_t id) {
    return FieldOf(HeroOf(id), &HeroDataVO::main_attribute);
}
constexpr ShelfPage attributes[] = {
    {0, "SHELF_STRENGTH"}, {1, "SHELF_AGILITY"}, {2, "SHELF_INTELLIGENCE"}, {3, "SHELF_ALL_ROUND"}};

// ---- trophies

// The highest tier that the player has reached and that the tables have; 0 without one.
int32_t TierOf(const S2C_HonorInfo& info) {
    const auto& rows = PlayerConfigManager::Instance().GetTrophyListById(info.honor_id);
    int32_t highest = 0;
    for (const int32_t tier : info.get_honor_time.Keys()) {
        const bool is_there =
            rows.size() == 1 ? tier <= std::ssize(rows.front()->trophy_value)
                             : std::ranges::any_of(rows, [&](const auto* row) { return row->level == tier; });
        if (is_there) highest = std::max(highest, tier);
    }
    return highest;
}

std::vector<HomeShowVO> OwnTrophies(const S2C_HonorInfos& honours) {
    std::vector<HomeShowVO> things;
    if (!Store<FunctionOpening>().IsFunctionOpen(GameFunction::achievements)) return things;
    for (const S2C_HonorInfo& info : honours.honors) {
        if (const int32_t tier = TierOf(info)) things.push_back({.id = info.honor_id, .lv = tier});
    }
    return things;
}

ShelfLook LookOfTrophy(const HomeShowVO& thing) {
    const TrophyConfigVO* trophy =
        PlayerConfigManager::Instance().GetTrophyByIdAndLevel(thing.id, std::max(thing.lv, 1));
    if (!trophy) return {};
    // Some trophies have a picture for each tier.
    const auto tier = static_cast<size_t>(std::max(thing.lv, 1) - 1);
    return {.icon = tier < trophy->icons.size() ? trophy->icons[tier] : trophy->icon,
            .color = ColorOf(thing.lv - 1),
            .name = TextOf(trophy->name),
            .note = TextOf("SHELF_TIER", {std::to_string(thing.lv)})};
}

int32_t TrophyPageOf(int32_t id) {
    const auto& rows = PlayerConfigManager::Instance().GetTrophyListById(id);
    return rows.empty() ? 0 : rows.front()->trophy_type;
}
constexpr ShelfPage trophy_pages[] = {
    {2, "SHELF_DUELS"}, {1, "SHELF_COOP"}, {3, "SHELF_HEROES"}, {4, "SHELF_OTHER"}};

// ---- ornaments

template <ADORN_TYPE kind>
std::vector<HomeShowVO> OwnOrnaments(const S2C_HonorInfos&) {
    constexpr auto type = static_cast<int32_t>(kind);
    const Backpack& backpack = Store<Backpack>();
    std::vector<HomeShowVO> things;
    for (const S2C_AccompanyOrnament& own : backpack.ornaments) {
        const bool has_lapsed = backpack.GetOrnament(type, own.id).id == 0;
        if (own.type == type && !has_lapsed) things.push_back({.id = own.id});
    }
    return things;
}

ShelfLook LookOfOrnament(const HomeShowVO& thing) {
    constexpr int32_t while_shown = 2;  // the effect counts while the ornament is on show
    const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(thing.id);
    if (!ornament) return {};
    ShelfLook look{.ornament = thing.id, .color = engine::look::gold, .name = TextOf(ornament->card_name)};
    if (ornament->buff_type == while_shown) {
        look.note = TextOf("SHELF_GIVES");
        look.gives = TextOf(ornament->buff_desc);
    }
    // Titles of a season name it.
    const bool is_title = ornament->ornament_type == static_cast<int32_t>(ADORN_TYPE::ACHIEVE);
    if (is_title && ornament->color_number != "-1") look.note = TextOf(ornament->color_number);
    return look;
}

// ---- wings

std::vector<HomeShowVO> OwnWings(const S2C_HonorInfos&) {
    std::vector<HomeShowVO> things;
    for (const int32_t id : Store<Accessories>().GetWingDict().Keys()) things.push_back({.id = id});
    return things;
}

ShelfLook LookOfWing(const HomeShowVO& thing) {
    const WingConfigManager& table = WingConfigManager::Instance();
    const WingVO* wing = table.GetWingVOById(thing.id);
    if (!wing) return {};
    const WingPlumageShowVO* plumage = table.GetPlumageShowVO(wing->plumage_id, thing.quality, thing.lv);
    return {.icon = plumage && !plumage->icon.empty() ? plumage->icon : wing->icon,
            .color = ColorOf(wing->hero_type),
            .name = TextOf(wing->name)};
}

constexpr ShelfKind kinds[] = {
    {HOME_SHOW_TYPE::HERO, 1, "SHELF_ADD_HERO", attributes, AttributeOf, OwnHeroes, LookOfHero},
    {HOME_SHOW_TYPE::ACHIEVEMENT, 2, "SHELF_ADD_TROPHY", trophy_pages, TrophyPageOf, OwnTrophies,
     LookOfTrophy},
    {HOME_SHOW_TYPE::TITLE,
     3,
     "SHELF_ADD_TITLE",
     {},
     nullptr,
     OwnOrnaments<ADORN_TYPE::ACHIEVE>,
     LookOfOrnament},
    {HOME_SHOW_TYPE::BADGE,
     4,
     "SHELF_ADD_BADGE",
     {},
     nullptr,
     OwnOrnaments<ADORN_TYPE::SHOW>,
     LookOfOrnament},
    {HOME_SHOW_TYPE::WING, 6, "SHELF_ADD_WING", {}, nullptr, OwnWings, LookOfWing},
};

}  // namespace

const ShelfKind& ShelfKind::Of(HOME_SHOW_TYPE type) {
    const auto* kind = std::ranges::find(kinds, type, &ShelfKind::type);
    if (kind == std::end(kinds)) engine::Throw(engine::ErrorKind::Argument, "there are no such shelves");
    return *kind;
}

}  // namespace game
