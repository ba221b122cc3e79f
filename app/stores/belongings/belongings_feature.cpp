/*
 * Routes the server's messages about items, heroes, pets, accessories and emoji into the stores
 * that hold them, and lists those stores for registration. A table row binds a message type to a
 * store method or to a free function from above, with a refresh event where it names one. The free
 * functions serve messages that need more than that: they pass on what the store reports as new,
 * or raise events of their own.
 */
#include "app/accounts/login_events.h"
#include "app/feature.h"
#include "app/states/current_state.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/belongings/new_heroes.h"
#include "app/stores/belongings/new_things_event.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "net/messages/draws_records.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"

namespace game {

namespace {

// Shows what the update has found to be new.
void ShowNews(const std::vector<ItemAnyInfo>& news) {
    if (!news.empty()) EVENT_DEFINE::NEW_THINGS.Raise(news);
}
void UpdatePetEquip(const S2C_GveEquipPackage& package) {
    ShowNews(Store<PetCollection>().UpdatePetEquip(package));
}
// The row for this message names no event, so an update without news raises nothing here.
void UpdateFormationPackage(const S2C_FormationEquipCombinePackage& package) {
    ShowNews(Store<Backpack>().UpdateFormationPackage(package));
}

void UpdatePackagePet(const S2C_GvePetPackage& package) {
    Store<PetCollection>().UpdatePackagePet(package);
    // The store is updated first, so listeners that read it find the new pets. The row in the
    // table names no event because the refresh is raised here, ahead of the login check.
    EVENT_DEFINE::REFRESH_USER_GVE_PET_BACKPACK.Raise();
    // Pets that arrive in any other state only cause the refresh.
    if (CurrentState::Is("GAME_STATE_LOGO")) EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
}

// The base, rune and ornament rows share one event, so its listeners can't tell from it which of
// the three has changed.
constexpr MessageHandler belongings_handlers[] = {
    On<S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, &Backpack::UpdatePackageBase>(
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC, &Backpack::UpdatePackageHeroRune>(
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_ORNAMENT_SYNC, &Backpack::UpdatePackageOrnament>(
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_SKIN_SYNC, &Backpack::UpdatePackageSkin>(
        EVENT_DEFINE::REFRESH_USER_HERO_SKIN),
    On<S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, &HeroCollection::UpdateGvePackageHero>(
        EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, UpdatePackagePet>(),
    On<S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC, UpdatePetEquip>(EVENT_DEFINE::REFRESH_USER_GVE_PET_EQUIP),
    On<S2C_MESSAGE_TYPE::PET_ACCESSORY_PUSH, &Accessories::UpdatePetAccesory>(
        EVENT_DEFINE::REFRESH_USER_GVE_PET_ACCESSORY),
    On<S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, &Accessories::UpdateHeroAccesory>(
        EVENT_DEFINE::REFRESH_USER_GVE_HERO_ACCESSORY),
    On<S2C_MESSAGE_TYPE::ELEMENT_CARD_PACKAGE, &Accessories::UpdateElementCard>(
        EVENT_DEFINE::REFRESH_USER_ELEMENT_CARD_PACKAGE),
    On<S2C_MESSAGE_TYPE::WING_PACKAGE, &Accessories::UpdateWing>(EVENT_DEFINE::REFRESH_USER_WING_PACKAGE),
    On<S2C_MESSAGE_TYPE::JADE_PACKAGE, &Accessories::UpdateJadePackage>(EVENT_DEFINE::REFRESH_JADE_PACKAGE),
    On<S2C_MESSAGE_TYPE::BUFF_PACKAGE_SYNC, &Accessories::UpdateBuffPackage>(
        EVENT_DEFINE::REFRESH_BUFF_PACKAGE),
    On<S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC, UpdateFormationPackage>(),
    On<S2C_MESSAGE_TYPE::PACKAGE_EXPRESSION_SYNC, &Offers::UpdateEmoji>(EVENT_DEFINE::EMOJI_SHOP_UPDATE),
};

// The second type is the one that holds the data. Fields that HeroCollection declares itself, such
// as heroStateInfo, lie outside HeroCollectionData.
constexpr StoreRow belongings_stores[] = {
    StoreOf<Backpack, BackpackData>(),
    StoreOf<Accessories, AccessoriesData>(),
    StoreOf<HeroCollection, HeroCollectionData>(),
    StoreOf<NewHeroes, NewHeroes>(),
    StoreOf<PetCollection, PetCollectionData>(),
    StoreOf<Offers, OffersData>(),
    StoreOf<MailBox, MailBox>(),
};

}  // namespace

namespace features {
// A const at namespace scope is private to its source file by default; extern lets other files
// link to it.
extern const Feature belongings{.handlers = belongings_handlers, .stores = belongings_stores};
}

}  // namespace game
