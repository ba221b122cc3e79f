#include "app/feature.h"
#include "app/later/lobby_screens.h"
#include "app/states/current_state.h"
#include "app/stores/user_db_manager.h"
#include "base/game_event_manager.h"
#include "config/constants/event_define.h"
#include "net/messages/draws.h"

namespace game {

namespace {

// Shows what the update has found to be new.
void ShowNews(const std::vector<ItemAnyInfo>& news) {
    if (!news.empty()) ResourcesTipUI::Open(news);
}
void UpdatePetEquip(const S2C_GveEquipPackage& package) {
    ShowNews(UserDBManager::Instance().UpdatePetEquip(package));
}
void UpdateFormationPackage(const S2C_FormationEquipCombinePackage& package) {
    ShowNews(UserDBManager::Instance().UpdateFormationPackage(package));
}

void UpdatePackagePet(const S2C_GvePetPackage& package) {
    UserDBManager::Instance().UpdatePackagePet(package);
    tolvi::GameEventManager& events = tolvi::GameEventManager::Instance();
    events.DispatchEvent(EVENT_DEFINE::REFRESH_USER_GVE_PET_BACKPACK);
    if (CurrentState::Is("GAME_STATE_LOGO")) events.DispatchEvent(EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH);
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, &UserDBManager::UpdatePackageBase>(
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC, &UserDBManager::UpdatePackageHeroRune>(
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_ORNAMENT_SYNC, &UserDBManager::UpdatePackageOrnament>(
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_SKIN_SYNC, &UserDBManager::UpdatePackageSkin>(
        EVENT_DEFINE::REFRESH_USER_HERO_SKIN),
    On<S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, &UserDBManager::UpdateGvePackageHero>(
        EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK),
    On<S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, UpdatePackagePet>(),
    On<S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC, UpdatePetEquip>(EVENT_DEFINE::REFRESH_USER_GVE_PET_EQUIP),
    On<S2C_MESSAGE_TYPE::PET_ACCESSORY_PUSH, &UserDBManager::UpdatePetAccesory>(
        EVENT_DEFINE::REFRESH_USER_GVE_PET_ACCESSORY),
    On<S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, &UserDBManager::UpdateHeroAccesory>(
        EVENT_DEFINE::REFRESH_USER_GVE_HERO_ACCESSORY),
    On<S2C_MESSAGE_TYPE::ELEMENT_CARD_PACKAGE, &UserDBManager::UpdateElementCard>(
        EVENT_DEFINE::REFRESH_USER_ELEMENT_CARD_PACKAGE),
    On<S2C_MESSAGE_TYPE::WING_PACKAGE, &UserDBManager::UpdateWing>(EVENT_DEFINE::REFRESH_USER_WING_PACKAGE),
    On<S2C_MESSAGE_TYPE::JADE_PACKAGE, &UserDBManager::UpdateJadePackage>(EVENT_DEFINE::REFRESH_JADE_PACKAGE),
    On<S2C_MESSAGE_TYPE::BUFF_PACKAGE_SYNC, &UserDBManager::UpdateBuffPackage>(
        EVENT_DEFINE::REFRESH_BUFF_PACKAGE),
    On<S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC, UpdateFormationPackage>(),
    On<S2C_MESSAGE_TYPE::PACKAGE_EXPRESSION_SYNC, &UserDBManager::UpdateEmoji>(
        EVENT_DEFINE::EMOJI_SHOP_UPDATE),
};

}  // namespace

namespace features {
extern const Feature belongings{.handlers = handlers};
}

}  // namespace game
