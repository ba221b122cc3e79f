#include <algorithm>
#include <array>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "config/constants/adorn_type.h"
#include "config/constants/privileges.h"
#include "config/managers/lookup.h"
#include "config/records/play_with.h"
#include "net/messages/profile.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/homes/homes.h"
#include "tools/local_server/homes/refusals.h"
#include "tools/local_server/honours/honours.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/recharge/privileges.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/system_settings.h"

// Players' homes, and the exhibits on their shelves.
namespace game {

RECORD(Exhibit, kind, slot, id, level);

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct Home {
    bool is_arranged = false;  // by the player himself
    std::vector<Exhibit> exhibits;

    static const tolvi::RecordType Type;
};
RECORD(Home, is_arranged, exhibits);
constexpr Kept<Home> kept_home{"home"};

enum Kind : int32_t { hero = 1, trophy = 2, title = 3, badge = 4, wing = 6 };

// ---- what a player could show

bool HasHero(const Asked& owner, const Exhibit& wanted) {
    constexpr int32_t for_ever = -1;  // others he only tries
    const Player player = owner.Self();
    const S2C_GveHeroInfo* own = player.heroes.gve_card_package.Find(wanted.id);
    return own && own->count == for_ever;
}
bool HasTrophy(const Asked& owner, const Exhibit& wanted) {
    const Honours honours = HonoursOf(owner, owner.player);
    return std::ranges::any_of(honours.trophies, [&](const S2C_HonorInfo& info) {
        return info.honor_id == wanted.id && info.get_honor_time.Has(wanted.level);
    });
}
template <ADORN_TYPE kind>
bool HasOrnament(const Asked& owner, const Exhibit& wanted) {
    const Player player = owner.Self();
    const auto type = static_cast<int32_t>(kind);
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    const bool is_owned =
        std::ranges::any_of(player.ornaments.ornaments, [&](const S2C_AccompanyOrnament& own) {
            return own.id == wanted.id && own.type == type && !HasLapsed(own, now);
        });
    // Sample players have no ornaments except those that they wear.
    const int32_t* worn = IsSample(owner.player) ? player.ornaments.ornament_map.Find(type) : nullptr;
    return is_owned || (worn && *worn == wanted.id);
}
bool HasWing(const Asked& owner, const Exhibit& wanted) {
    return WornWings::Of(owner).wing_inlay_map.Has(wanted.id);
}

struct Shelves {
    Kind kind;
    size_t place;  // in the setting that counts their slots
    bool (*has)(const Asked& owner, const Exhibit& wanted);
};
constexpr Shelves all_shelves[] = {
    {hero, 0, HasHero},
    {trophy, 1, HasTrophy},
    {title, 2, HasOrnament<ADORN_TYPE::ACHIEVE>},
    {badge, 3, HasOrnament<ADORN_TYPE::SHOW>},
    {wing, 4, HasWing},
};
const Shelves* ShelvesFor(int32_t kind) {
    const auto* found = std::ranges::find(all_shelves, kind, &Shelves::kind);
    return found == std::end(all_shelves) ? nullptr : found;
}

int32_t SlotsOf(const Asked& owner, const Shelves& shelves) {
    constexpr int32_t usual = 8;
    const SystemVO* setting = Setting(owner.service.tables, SYSTEMCONFIG_ID::HOME_SHOW_ITEM_COUNT);
    const std::vector<int32_t>& counts = FieldOf(setting, &SystemVO::param);
    const int32_t more = shelves.kind == badge ? GodPrivilege(owner, owner.Self(), ForGods::badges) : 0;
    return more + (shelves.place < counts.size() ? counts[shelves.place] : usual);
}

// ---- what he shows

// The exhibits of a player who hasn't arranged any.
std::vector<Exhibit> Usual(const Asked& owner) {
    constexpr size_t most_heroes = 6;
    std::vector<Exhibit> exhibits;
    const auto put = [&](Kind kind, int32_t slot, int32_t id, int32_t level = 0) {
        exhibits.push_back({.kind = kind, .slot = slot, .id = id, .level = level});
    };
    for (const BattleSetup::Hero& own : BattleSetup::HeroesOf(owner)) {
        if (exhibits.size() == most_heroes) break;
        if (HasHero(owner, {.id = own.id})) put(hero, static_cast<int32_t>(exhibits.size()), own.id);
    }
    int32_t slot = 0;
    for (const S2C_HonorInfo& info : HonoursOf(owner, owner.player).trophies) {
        if (info.level > 0) put(trophy, slot++, info.honor_id, info.level);
    }
    const auto worn = WornBy(owner.Self());
    if (const auto* own = worn.Find(static_cast<int32_t>(ADORN_TYPE::ACHIEVE))) put(title, 0, own->id);
    if (const auto* own = worn.Find(static_cast<int32_t>(ADORN_TYPE::SHOW))) put(badge, 0, own->id);
    return exhibits;
}

tolvi::OrderedMap<int32_t, int32_t> IdsOf(const std::vector<Exhibit>& exhibits, Kind kind) {
    tolvi::OrderedMap<int32_t, int32_t> ids;
    for (const Exhibit& one : exhibits) {
        if (one.kind == kind) ids[one.slot] = one.id;
    }
    return ids;
}

S2C_HomeWingInfo ShownWing(const Asked& owner, int32_t id) {
    const S2C_WingPackage package = WornWings::Of(owner);
    const S2C_WingInlayInfo* own = package.wing_inlay_map.Find(id);
    const S2C_WingStampItemInfo* plumage = own ? package.wing_stamp_map.Find(own->inlay_stamp_uid) : nullptr;
    return {.wing_id = id,
            .quality = FieldOf(plumage, &S2C_WingStampItemInfo::quality),
            .level = FieldOf(plumage, &S2C_WingStampItemInfo::level)};
}

Messages TellHome(const Asked& asked, const C2S_IntHolder& wanted) {
    const int32_t player = wanted.int_value;
    if (!asked.players.Find(player)) return {Say(answer::HOME_GET_SHOW_INFO_ERROR)};
    KeepVisit(asked, player);
    const Asked owner = asked.service.For(player);
    const std::vector<Exhibit> exhibits = ExhibitsOf(asked, player);
    // Souls are open for all players. Sample players wear all kinds of things, whatever their level.
    const bool is_sample = IsSample(player);
    S2C_GetOthersHomeShowInfo home{
        .title_map = IdsOf(exhibits, title),
        .badge_map = IdsOf(exhibits, badge),
        .unlock_info = {.soul_unlock_flag = true,
                        .accessory_unlock_flag = {{.value = is_sample || WornAccessories::AreOpen(owner)}},
                        .rune_unlock_flag = {{.value = is_sample || WornRunes::AreOpen(owner)}}}};
    for (const Exhibit& one : exhibits) {
        if (one.kind == hero) home.hero_info_map[one.slot] = ShownHero(owner, one.id);
        if (one.kind == trophy) home.honor_map[one.slot] = {.honor_id = one.id, .level = one.level};
        if (one.kind == wing) home.wing_map[one.slot] = ShownWing(owner, one.id);
    }
    return {Say(answer::HOME_GET_SHOW_INFO, home)};
}

// ---- he changes it

// The answer for a changed slot. An empty slot has an empty record.
Said TellChange(const Asked& asked, const Exhibit& changed, const std::vector<Exhibit>& exhibits) {
    const bool is_empty = changed.id == 0;
    switch (changed.kind) {
        case hero:
            return Say(answer::HOME_SET_SHOW_INFO_HERO,
                       {.index = changed.slot,
                        .hero_info = is_empty ? S2C_OthersHomeHeroInfo() : ShownHero(asked, changed.id)});
        case trophy:
            return Say(
                answer::HOME_SET_SHOW_INFO_HONOR,
                {.index = changed.slot, .honor_info = {.honor_id = changed.id, .level = changed.level}});
        case wing:
            return Say(answer::HOME_SET_SHOW_INFO_WING,
                       {.index = changed.slot,
                        .wing_info = is_empty ? S2C_HomeWingInfo() : ShownWing(asked, changed.id)});
        default:
            return Say(answer::HOME_SET_SHOW_INFO_BADGE,
                       {.type = changed.kind, .value_map = IdsOf(exhibits, static_cast<Kind>(changed.kind))});
    }
}

Messages Arrange(const Asked& asked, const C2S_HomeSetShow& wanted) {
    const auto refuse = [](Refused why) -> Messages {
        return {Refuse(answer::HOME_SET_SHOW_INFO_ERROR, why)};
    };
    const Shelves* shelves = ShelvesFor(wanted.type);
    if (!shelves || wanted.index < 0 || wanted.index >= SlotsOf(asked, *shelves))
        return refuse(refused::NoSuchShelf);
    const bool is_emptied = wanted.value == -1;
    const Exhibit put{.kind = wanted.type,
                      .slot = wanted.index,
                      .id = is_emptied ? 0 : wanted.value,
                      .level = is_emptied || wanted.type != trophy ? 0 : wanted.level};
    if (!is_emptied && !shelves->has(asked, put)) return refuse(refused::NotHisToShow);
    std::vector<Exhibit> exhibits = ExhibitsOf(asked, asked.player);
    std::erase_if(exhibits, [&](const Exhibit& one) { return one.kind == put.kind && one.slot == put.slot; });
    const bool is_there = std::ranges::any_of(
        exhibits, [&](const Exhibit& one) { return one.kind == put.kind && one.id == put.id; });
    if (!is_emptied && is_there) return refuse(refused::ShownAlready);
    if (!is_emptied) exhibits.push_back(put);
    asked.players.Change(asked.player, kept_home,
                         [&](Home& home, Player&) { home = {.is_arranged = true, .exhibits = exhibits}; });
    return {Say(answer::HOME_SET_SHOW_INFO), TellChange(asked, put, exhibits)};
}

constexpr ServerAnswer answers[] = {
    On<ask::HOME_GET_SHOW_INFO, TellHome>(),
    On<ask::HOME_SET_SHOW_INFO, Arrange>(),
};

}  // namespace

// Leaves out exhibits that the player no longer has, such as expired ornaments, or no place for.
std::vector<Exhibit> ExhibitsOf(const Asked& asked, int32_t player) {
    const Asked owner = asked.service.For(player);
    const Home home = asked.players.Find(player, kept_home);
    if (!home.is_arranged) return Usual(owner);
    std::vector<Exhibit> exhibits = home.exhibits;
    std::erase_if(exhibits, [&](const Exhibit& one) {
        const Shelves* shelves = ShelvesFor(one.kind);
        return !shelves || one.slot >= SlotsOf(owner, *shelves) || !shelves->has(owner, one);
    });
    // He may have come further since he put a trophy there.
    for (const S2C_HonorInfo& info : HonoursOf(owner, player).trophies) {
        for (Exhibit& one : exhibits) {
            if (one.kind == trophy && one.id == info.honor_id) one.level = info.level;
        }
    }
    return exhibits;
}

std::vector<int32_t> OrnamentTriggersOf(const Asked& owner) {
    enum Gives : int32_t { while_owned = 1, while_shown = 2 };
    const auto& table = owner.service.tables.Get<PlayWithConfigVO>().play_with_ornament;
    std::vector<int32_t> triggers;
    const auto add = [&](int32_t id, Gives when) {
        const PlayWithOrnament* ornament = table.Find(id);
        if (ornament && ornament->buff_type == when) triggers.push_back(ornament->trigger_id);
    };
    for (const Exhibit& one : ExhibitsOf(owner, owner.player)) {
        if (one.kind == badge) add(one.id, while_shown);
    }
    const Player player = owner.Self();
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    for (const S2C_AccompanyOrnament& own : player.ornaments.ornaments) {
        if (!HasLapsed(own, now)) add(own.id, while_owned);
    }
    return triggers;
}

namespace server_features {
extern const ServerFeature homes{.answers = answers};
}

}  // namespace game
