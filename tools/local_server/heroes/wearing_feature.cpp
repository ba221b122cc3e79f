#include "base/number_set.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "net/messages/gve_records.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items.h"
#include "net/messages/wearing.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/refusals.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/system_settings.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The level that opens a place; -1 if there's no such place.
int32_t NeededFor(const Asked& asked, SYSTEMCONFIG_ID places, int32_t place) {
    const std::vector<int32_t>& levels = FieldOf(Setting(asked.service.tables, places), &SystemVO::param);
    return place >= 0 && place < std::ssize(levels) ? levels[static_cast<size_t>(place)] : -1;
}
bool IsAccessoryPlaceOpen(const Asked& asked, const Player& player, int32_t place) {
    const int32_t level = NeededFor(asked, SYSTEMCONFIG_ID::HERO_ACCESSORIES, place);
    return level > 0 && tolvi::HasNumber(OpenLevels(asked, player).unlock_gve_level, level - 1);
}
bool IsRunePlaceOpen(const Asked& asked, const Player& player, int32_t place) {
    const int32_t level = NeededFor(asked, SYSTEMCONFIG_ID::PET_RUNE_UNBLOCK, place);
    return level >= 0 && player.character.level >= level;
}

// Changes what heroes wear, and sends all of it, or the reason against the change.
template <class Change>
Messages ChangeWorn(const Asked& asked, const Change& change) {
    Refused why_not = refused::NoSuchHero;
    Messages messages;
    asked.players.Change(asked.player, [&](Player& player) {
        why_not = change(player);
        messages = {Say(answer::HERO_ACCESSORY_PACKAGE, player.accessories),
                    Say(answer::PACKAGE_RUNE_SYNC, player.runes)};
    });
    if (why_not != Refused::No) return {Refuse(answer::HERO_WEAR_ERROR, why_not)};
    return messages;
}

Messages WearAccessory(const Asked& asked, const C2S_HeroWear& wanted) {
    return ChangeWorn(asked, [&](Player& player) {
        if (!player.heroes.gve_card_package.Has(wanted.hero_id)) return refused::NoSuchHero;
        if (!IsAccessoryPlaceOpen(asked, player, wanted.site)) return refused::PlaceIsClosed;
        return WornAccessories{player.accessories}.Wear(wanted.hero_id, wanted.site, wanted.thing);
    });
}
Messages RaiseAccessory(const Asked& asked, const C2S_IntHolder& uid) {
    return ChangeWorn(asked, [&](Player& player) {
        return WornAccessories{player.accessories}.Raise(asked.service.tables, uid.int_value);
    });
}
Messages WearRune(const Asked& asked, const C2S_HeroWear& wanted) {
    return ChangeWorn(asked, [&](Player& player) {
        if (!player.heroes.gve_card_package.Has(wanted.hero_id)) return refused::NoSuchHero;
        if (!IsRunePlaceOpen(asked, player, wanted.site - 1)) return refused::PlaceIsClosed;
        return WornRunes{player.runes}.Wear(wanted.hero_id, wanted.site, wanted.thing);
    });
}
Messages WearWing(const Asked& asked, const C2S_HeroWear& wanted) {
    S2C_WingPackage package = WornWings::Of(asked);
    const Refused why_not = asked.Self().heroes.gve_card_package.Has(wanted.hero_id)
                                ? WornWings{package}.Wear(wanted.hero_id, wanted.thing)
                                : refused::NoSuchHero;
    if (why_not != Refused::No) return {Refuse(answer::HERO_WEAR_ERROR, why_not)};
    asked.players.Change(asked.player, kept_wings, [&](S2C_WingPackage& kept, Player&) { kept = package; });
    return {Say(answer::WING_PACKAGE, package)};
}
Messages TellRunes(const Asked& asked) {
    return {Say(answer::PACKAGE_RUNE_SYNC, asked.Self().runes)};
}
Messages TellWorn(const Asked& asked) {
    const Player self = asked.Self();
    return {Say(answer::HERO_ACCESSORY_PACKAGE, self.accessories), Say(answer::PACKAGE_RUNE_SYNC, self.runes),
            Say(answer::WING_PACKAGE, WornWings::Of(asked))};
}

constexpr ServerAnswer wearing_answers[] = {
    On<ask::HERO_ACCESSORY_WEAR, WearAccessory>(), On<ask::HERO_ACCESSORY_RAISE, RaiseAccessory>(),
    On<ask::HERO_RUNE_WEAR, WearRune>(),           On<ask::HERO_WING_WEAR, WearWing>(),
    On<ask::PACKAGE_RUNE_SYNC, TellRunes>(),
};

}  // namespace

bool WornAccessories::AreOpen(const Asked& owner) {
    return IsAccessoryPlaceOpen(owner, owner.Self(), 0);
}
bool WornRunes::AreOpen(const Asked& owner) {
    return IsRunePlaceOpen(owner, owner.Self(), 0);
}

namespace server_features {
extern const ServerFeature wearing{
    .answers = wearing_answers, .after_login = TellWorn, .after_return = TellWorn};
}

}  // namespace game
