#include "app/handlers/into_store.h"
#include "app/handlers/message_handler.h"
#include "app/later/lobby_screens.h"
#include "app/states/current_state.h"
#include "base/game_event_manager.h"
#include "config/constants/event_define.h"
#include "net/messages/draws.h"

namespace game {

namespace {

// Shows what the update has found to be new.
template <auto Update>
void ShowNews(const S2C_MessageVO& message) {
    const std::vector<ItemAnyInfo> news = PassToStore(Update, message);
    if (!news.empty()) ResourcesTipUI::Open(news);
}

void UpdatePackagePet(const S2C_MessageVO& message) {
    IntoStore<&UserDBManager::UpdatePackagePet>(message);
    tolvi::GameEventManager& events = tolvi::GameEventManager::Instance();
    events.DispatchEvent(EVENT_DEFINE::REFRESH_USER_GVE_PET_BACKPACK);
    if (CurrentState::Is("GAME_STATE_LOGO")) events.DispatchEvent(EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH);
}

using Store = UserDBManager;
constexpr MessageHandler handlers[] = {
    {S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, IntoStore<&Store::UpdatePackageBase>,
     EVENT_DEFINE::REFRESH_USER_CARDBACKPACK},
    {S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC, IntoStore<&Store::UpdatePackageHeroRune>,
     EVENT_DEFINE::REFRESH_USER_CARDBACKPACK},
    {S2C_MESSAGE_TYPE::PACKAGE_ORNAMENT_SYNC, IntoStore<&Store::UpdatePackageOrnament>,
     EVENT_DEFINE::REFRESH_USER_CARDBACKPACK},
    {S2C_MESSAGE_TYPE::PACKAGE_SKIN_SYNC, IntoStore<&Store::UpdatePackageSkin>,
     EVENT_DEFINE::REFRESH_USER_HERO_SKIN},
    {S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, IntoStore<&Store::UpdateGvePackageHero>,
     EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK},
    {S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, UpdatePackagePet},
    {S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC, ShowNews<&Store::UpdatePetEquip>,
     EVENT_DEFINE::REFRESH_USER_GVE_PET_EQUIP},
    {S2C_MESSAGE_TYPE::PET_ACCESSORY_PUSH, IntoStore<&Store::UpdatePetAccesory>,
     EVENT_DEFINE::REFRESH_USER_GVE_PET_ACCESSORY},
    {S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, IntoStore<&Store::UpdateHeroAccesory>,
     EVENT_DEFINE::REFRESH_USER_GVE_HERO_ACCESSORY},
    {S2C_MESSAGE_TYPE::ELEMENT_CARD_PACKAGE, IntoStore<&Store::UpdateElementCard>,
     EVENT_DEFINE::REFRESH_USER_ELEMENT_CARD_PACKAGE},
    {S2C_MESSAGE_TYPE::WING_PACKAGE, IntoStore<&Store::UpdateWing>, EVENT_DEFINE::REFRESH_USER_WING_PACKAGE},
    {S2C_MESSAGE_TYPE::JADE_PACKAGE, IntoStore<&Store::UpdateJadePackage>,
     EVENT_DEFINE::REFRESH_JADE_PACKAGE},
    {S2C_MESSAGE_TYPE::BUFF_PACKAGE_SYNC, IntoStore<&Store::UpdateBuffPackage>,
     EVENT_DEFINE::REFRESH_BUFF_PACKAGE},
    {S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC, ShowNews<&Store::UpdateFormationPackage>},
    {S2C_MESSAGE_TYPE::PACKAGE_EXPRESSION_SYNC, IntoStore<&Store::UpdateEmoji>,
     EVENT_DEFINE::EMOJI_SHOP_UPDATE},
};

}  // namespace

std::span<const MessageHandler> BelongingsHandlers() {
    return handlers;
}

}  // namespace game
