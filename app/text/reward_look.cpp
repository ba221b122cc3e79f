#include "app/text/reward_look.h"

#include <algorithm>
#include <map>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/element_card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/stone_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"

namespace game {

using engine::Color;

namespace {

struct Look {
    std::string name{};
    std::string icon = "empty";
    Color color{};
    int32_t quality = 0;    // for sorting
    bool is_first = false;  // among things of the same quality
};

std::string Colored(std::string_view color, const std::string& name) {
    return QualityColors::GetColorStr(color, TextOf(name));
}

Look LookOfProp(int32_t id) {
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(id);
    if (!item) return {};
    return {item->item_name, item->icon, QualityColors::GetEquipmentColorByLevel(item->quality),
            item->quality, item->show_type >= 10};
}

Look LookOfEquip(int32_t id) {
    const EquipmentConfigVO* equip = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
    if (!equip) return {};
    const Color color = QualityColors::GetEquipmentColorByLevel(equip->lv);
    return {Colored(QualityColors::ColorRGBtoHx16(color), equip->name), equip->icon, color};
}

Look LookOfOrnament(int32_t id) {
    const auto* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(id);
    return ornament ? Look{ornament->card_name, ornament->icon} : Look();
}

Look LookOfHero(int32_t id) {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id);
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(id);
    if (!hero || !skin) return {};
    return {Colored(QualityColors::GetHeroColor(hero->colour), skin->name), skin->icon,
            QualityColors::GetHeroColorByIndex(hero->colour), hero->colour};
}

Look LookOfMapSkin(int32_t id) {
    const auto* skin = ItemConfigManager::Instance().GetMapSkinConfigById(id);
    return skin ? Look{skin->skin_name, skin->shop_icon} : Look();
}

Look LookOfSmallMapSkin(int32_t id) {
    // The same skin has an id among the large ones.
    const auto* skin = ItemConfigManager::Instance().GetMapSkinConfigById(id % 100'000 + 1'200'000);
    if (!skin) return {};
    return {skin->skin_name, skin->shop_icon, QualityColors::GetEquipmentColorByLevel(skin->quality)};
}

Look LookOfChip(int32_t id) {
    const HeroChipInfo* chip = ItemConfigManager::Instance().GetHeroChipInfoById(id);
    if (!chip) return {};
    return {chip->item_name, chip->icon, QualityColors::GetHeroColorByIndex(chip->quality), chip->quality};
}

Look LookOfPet(int32_t id) {
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(id);
    return pet ? Look{pet->name, pet->icon} : Look();
}

Look LookOfPetEquip(int32_t id) {
    const PetEquipVO* equip = PetConfigManager::Instance().GetEquipVO(id);
    if (!equip) return {};
    return {equip->name, equip->icon, QualityColors::GetPetEquipmentColorByLevel(equip->quality),
            equip->quality};
}

Look LookOfEmoji(int32_t id) {
    const ExpressionInfo* emoji = ItemConfigManager::Instance().GetEmojiConfig(id);
    return emoji ? Look{emoji->expression_name} : Look();
}

Look LookOfFormula(int32_t id) {
    const auto* formula = ShopConfigManager::Instance().GetEquipFormulaVO(id);
    return formula ? Look{formula->formula_name, formula->formula_icon} : Look();
}

Look LookOfPetOrnament(int32_t id) {
    const PetAccessories* ornament = PetConfigManager::Instance().GetPetAccessoriesVO(id);
    if (!ornament) return {};
    return {ornament->name, ornament->icon, QualityColors::GetEquipmentColorByLevel(ornament->colour),
            ornament->colour};
}

Look LookOfHeroAccessory(int32_t id) {
    const HeroAccessoriesVO* accessory = CardConfigManager::Instance().GetAccessoriesVO(id);
    if (!accessory) return {};
    return {accessory->name, "empty", QualityColors::GetEquipmentColorByLevel(accessory->colour)};
}

Look LookOfHeroEquip(int32_t id) {
    const GveNewEquipVO* equip = PetConfigManager::Instance().GetNewEquipVO(id);
    if (!equip) return {};
    return {equip->name, equip->icon, QualityColors::GetPetEquipmentColorByLevel(equip->quality),
            equip->quality};
}

Look LookOfElementCard(int32_t id) {
    const ElementCardVO* card = ElementCardConfigManager::Instance().GetElementCardVO(id);
    if (!card) return {};
    // The highest two look the same.
    return {Colored(QualityColors::GetElementCardColor(card->color), card->name), card->icon,
            QualityColors::GetEquipmentColorByLevel(std::min(card->color, 4))};
}

Look LookOfJade(int32_t id) {
    const StoneConfigManager& stones = StoneConfigManager::Instance();
    const StoneJade* jade = stones.TryGetStoneJadeVO(id);
    if (!jade) return {};
    const StoneJadeShapeType* shape = stones.TryGetShapeTypeVO(jade->default_shape_type, jade->type);
    return {Colored(QualityColors::GetJadeColor(jade->quality), jade->name), shape ? shape->icon : "empty",
            QualityColors::GetEquipmentColorByLevel(jade->quality)};
}

Look LookOfFormation(int32_t id) {
    const auto* formation = MagicFormationConfigManager::Instance().TryGetFormationVO(id);
    if (!formation) return {};
    return {formation->name, formation->icon.empty() ? "empty" : formation->icon[0]};
}

Look LookOfWing(int32_t id) {
    const WingVO* wing = WingConfigManager::Instance().GetWingVOById(id);
    return wing ? Look{wing->name, wing->icon} : Look();
}

Look LookOfResource(int32_t type) {
    const ResourceInfo* resource = ItemConfigManager::Instance().GetResourceInfoById(type);
    return resource ? Look{resource->resource_name} : Look();
}

Look LookOf(const ItemAnyInfo& info) {
    static const std::map<ITEM_TYPE, Look (*)(int32_t id)> looks = {
        {ITEM_TYPE::resource, LookOfResource},
        {ITEM_TYPE::prop, LookOfProp},
        {ITEM_TYPE::equip, LookOfEquip},
        {ITEM_TYPE::ornament, LookOfOrnament},
        {ITEM_TYPE::skin, LookOfHero},
        {ITEM_TYPE::hero, LookOfHero},
        {ITEM_TYPE::map_skin_small, LookOfSmallMapSkin},
        {ITEM_TYPE::chip, LookOfChip},
        {ITEM_TYPE::pet, LookOfPet},
        {ITEM_TYPE::map_skin, LookOfMapSkin},
        {ITEM_TYPE::pet_equip, LookOfPetEquip},
        {ITEM_TYPE::emoji, LookOfEmoji},
        {ITEM_TYPE::equip_formula, LookOfFormula},
        {ITEM_TYPE::pet_ornament, LookOfPetOrnament},
        {ITEM_TYPE::hero_accessories, LookOfHeroAccessory},
        {ITEM_TYPE::hero_equip, LookOfHeroEquip},
        {ITEM_TYPE::element_card, LookOfElementCard},
        {ITEM_TYPE::stone_jade, LookOfJade},
        {ITEM_TYPE::magic_formation, LookOfFormation},
        {ITEM_TYPE::wing, LookOfWing},
    };
    const auto look = looks.find(info.item_type);
    return look == looks.end() ? Look() : look->second(info.item_id);
}

}  // namespace

std::string RewardLook::GetName(const ItemAnyInfo& info) {
    return LookOf(info).name;
}
std::string RewardLook::GetIconPath(const ItemAnyInfo& info) {
    return LookOf(info).icon;
}
Color RewardLook::GetColorByItemAnyInfo(const ItemAnyInfo& info) {
    return LookOf(info).color;
}
int32_t RewardLook::GetItemQualitySortNum(const ItemAnyInfo& info, int32_t quality_num,
                                          int32_t show_type_num) {
    // All others have the quality of their record among the items.
    constexpr ITEM_TYPE with_own[] = {ITEM_TYPE::hero, ITEM_TYPE::chip, ITEM_TYPE::pet_equip,
                                      ITEM_TYPE::pet_ornament, ITEM_TYPE::hero_equip};
    const bool has_own = std::ranges::count(with_own, info.item_type) > 0;
    const Look look = has_own ? LookOf(info) : LookOfProp(info.item_id);
    return quality_num * look.quality + (look.is_first ? show_type_num : 0);
}

}  // namespace game
