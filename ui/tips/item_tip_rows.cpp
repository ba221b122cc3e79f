#include "ui/tips/item_tip_rows.h"

#include <algorithm>
#include <iterator>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/stone_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"

namespace game {

namespace {

using engine::Concat;

// Joins the lines, without empty ones.
std::string Lines(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) {
        if (!text.empty() && !line.empty()) text += '\n';
        text += line;
    }
    return text;
}
std::string LinesOf(const std::vector<std::string>& keys) {
    std::vector<std::string> lines;
    for (const std::string& key : keys) lines.push_back(TextOf(key));
    return Lines(lines);
}

// ---- resources and props

ItemTip ResourceTipsUI(const ItemAnyInfo& info) {
    const ResourceInfo* resource = ItemConfigManager::Instance().GetResourceInfoById(info.item_id);
    const bool is_experience = info.item_id == static_cast<int32_t>(UserResourcesType::player_exp);
    return {.text = TextOf(FieldOf(resource, &ResourceInfo::resource_desc)),
            .owned =
                is_experience ? Store<UserCurrentDBVO>().exp : Store<Backpack>().GetResourceNum(info.item_id),
            .jumps = FieldOf(resource, &ResourceInfo::jump_type)};
}

constexpr int32_t gift_bag = 1;  // a way in which items are used

std::vector<ItemAnyInfo> FormulasOf(int32_t pool) {
    std::vector<ItemAnyInfo> formulas;
    for (const FormulaPoolVO& row : LevelCampaignConfigManager::Instance().GetFormulaPool()) {
        if (row.pool_id != pool) continue;
        formulas.push_back(row.formula_pool == -1 ? ItemAnyInfo::OfResource(row.resource_id, row.random_start)
                                                  : ItemAnyInfo::OfItem(row.formula_pool, row.random_start));
    }
    return formulas;
}

// The first item of each bag in the pool, as an example of what can be in it.
std::vector<ItemAnyInfo> GiftsOf(int32_t pool) {
    std::vector<ItemAnyInfo> gifts;
    for (const GiftBagInfo* bag : ItemConfigManager::Instance().GetGiftBagInfoById(pool)) {
        const auto rewards = GameUtils::GetAnyInfoList(bag->resource, bag->item_rewards);
        if (!rewards.empty()) gifts.push_back(rewards.front());
    }
    return gifts;
}

std::vector<ItemAnyInfo> ContentsOf(const ItemInfo& item) {
    constexpr int32_t formula_packs[] = {16, 25, 59};
    const std::vector<int32_t>& use = item.knapsack_use;
    if (item.props_show_type != 1 || use.size() < 2) return {};
    if (std::find(std::begin(formula_packs), std::end(formula_packs), item.use_type) !=
        std::end(formula_packs)) {
        return FormulasOf(use[1]);
    }
    const bool is_bag = item.use_type == gift_bag && use.size() > 2 && use[1] >= 0 && use[1] <= 2;
    return is_bag ? GiftsOf(use[2]) : std::vector<ItemAnyInfo>();
}

ItemTip PropTipsUI(const ItemAnyInfo& info) {
    constexpr int32_t hero_experience = 100133;
    constexpr int32_t first_uncounted = 3;  // of the ways in which items are shown
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(info.item_id);
    if (!item) return {};
    ItemTip tip{.text = TextOf(item->item_desc), .contents = ContentsOf(*item), .jumps = item->jump_type};
    tip.is_bag = item->use_type == gift_bag && !tip.contents.empty();
    if (info.item_id == hero_experience) {
        tip.owned = Store<HeroCollection>().GetHeroExpPool();
    } else if (item->show_type < first_uncounted) {
        tip.owned = Store<Backpack>().GetItemNumByConfigyID(info.item_id);
    }
    return tip;
}

// ---- what is worn

ItemTip EquipTipsUI(const ItemAnyInfo& info) {
    const EquipmentConfigVO* equip = ShopConfigManager::Instance().TryGetEquipmentVOByID(info.item_id);
    if (!equip) return {};
    const auto attribute = [](std::string_view key, int32_t value) {
        return value == 0 ? std::string() : TextOf(key, {std::to_string(value)});
    };
    return {.text =
                Lines({attribute("TIP_STRENGTH", equip->strength), attribute("TIP_AGILITY", equip->agility),
                       attribute("TIP_INTELLIGENCE", equip->intelligence), TextOf(equip->desc)})};
}

// How long an ornament can be worn. Ornaments have either seconds or a time in ms when they expire.
std::string ValidityOf(int32_t seconds, int64_t expire_time) {
    constexpr int32_t day = 24 * 60 * 60;
    if (expire_time > 0) return TextOf("SYSTEM_TIPS_691", {GameUtils::GetDateText(expire_time)});
    if (seconds == -1) return TextOf("SYSTEM_TIPS_188");
    if (seconds == -2) return TextOf("SYSTEM_TIPS_694");
    return TextOf("SYSTEM_TIPS_189", {std::to_string(seconds / day)});
}

ItemTip OrnamentTipsUI(const ItemAnyInfo& info) {
    const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(info.item_id);
    if (!ornament) return {};
    const bool has_buff = !ornament->buff_desc.empty() && ornament->buff_desc != "empty";
    const char* worn = ornament->buff_type == 1 ? "SYSTEM_TIPS_1206" : "SYSTEM_TIPS_1207";
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(info.item_id);
    return {.text = Lines({has_buff ? TextOf(worn) + TextOf(ornament->buff_desc) : std::string(),
                           ValidityOf(ornament->card_effectivetime, info.data.empty() ? -1 : info.data[0])}),
            .jumps = FieldOf(item, &ItemInfo::jump_type)};
}

ItemTip HeroAccessoriesTipsUI(const ItemAnyInfo& info) {
    return {.text = LinesOf(FieldOf(CardConfigManager::Instance().GetHeroAccessoriesLevel(info.item_id, 1),
                                    &HeroAccessoriesLevelVO::trigger_desc)),
            .has_quality = true};
}
ItemTip PetOrnamentTipsUI(const ItemAnyInfo& info) {
    return {.text = LinesOf(FieldOf(PetConfigManager::Instance().GetPetAccessoriesLevel(info.item_id, 1),
                                    &PetAccessoriesLevel::trigger_desc)),
            .has_quality = true};
}

ItemTip WingTipsUI(const ItemAnyInfo& info) {
    const WingConfigManager& wings = WingConfigManager::Instance();
    const WingVO* wing = wings.GetWingVOById(info.item_id);
    const WingPlumageVO* plumage = wing ? wings.GetWingPlumageVOById(wing->plumage_id) : nullptr;
    if (!plumage) return {};
    std::vector<std::string> lines;
    if (const WingSkillVO* skill = wings.GetWingSkillVOById(plumage->skill_id)) {
        lines.push_back(QualityColors::GetColorStr("ffcf54", TextOf(skill->name)));
        lines.push_back(
            TextOf(FieldOf(wings.GetWingSkillLevelVOByLevel(skill->id, 1), &WingSkillLevelVO::desc)));
    }
    for (const int32_t attribute : plumage->base_attribute) {
        lines.push_back(
            TextOf(FieldOf(wings.GetWingBaseAttributeVO(attribute, 1, 0), &WingBaseAttributeVO::desc)));
    }
    lines.push_back(TextOf(
        "WING_HELPS", {tolvi::StringData::Instance().GetStringOffset("WING_FOR_HEROES", wing->hero_type)}));
    return {.text = Lines(lines), .hero_style = wing->hero_type};
}

// ---- equipment of pets and heroes, and the suits that it belongs to

struct SuitMember {
    std::string name;
    bool is_this = false;
};

template <class Suit>
std::string SuitText(const Suit& suit, const std::vector<SuitMember>& members) {
    constexpr std::string_view own = "ffc000", other = "808080";
    std::vector<std::string> lines = {Concat(TextOf(suit.name), "(1/", members.size(), ')')};
    for (const SuitMember& member : members)
        lines.push_back(QualityColors::GetColorStr(member.is_this ? own : other, TextOf(member.name)));
    for (size_t i = 0; i < std::min(suit.number.size(), suit.desc.size()); ++i) {
        const std::string worn = TextOf("SUITEQUIP_TIPS_2", {std::to_string(suit.number[i])});
        lines.push_back(QualityColors::GetColorStr(
            other, Concat(worn, ':', QualityColors::ClearColor(TextOf(suit.desc[i])))));
    }
    return Lines(lines);
}

std::string GetSuitDesc(const PetEquipVO& equip) {
    const PetConfigManager& pets = PetConfigManager::Instance();
    const PetEquipSuitVO* suit = equip.suit_id < 1 ? nullptr : pets.GetPetEquipSuitVO(equip.suit_id);
    if (!suit) return {};
    std::vector<SuitMember> members;
    for (const int32_t id : suit->equip_ids)
        members.push_back({FieldOf(pets.GetEquipVO(id), &PetEquipVO::name), id == equip.id});
    return SuitText(*suit, members);
}

// Each member of a set is a group of alternative pieces, named after its first one.
std::string GetHeroSuitDesc(const GveNewEquipVO& equip) {
    const PetConfigManager& pets = PetConfigManager::Instance();
    const GveNewEquipSuitVO* suit = equip.suit_id < 1 ? nullptr : pets.GetHeroEquipSuitVO(equip.suit_id);
    if (!suit) return {};
    std::vector<SuitMember> members;
    for (const std::vector<int32_t>& group : suit->equip_ids) {
        if (group.empty()) continue;
        members.push_back({FieldOf(pets.GetNewEquipVO(group.front()), &GveNewEquipVO::name),
                           std::find(group.begin(), group.end(), equip.id) != group.end()});
    }
    return SuitText(*suit, members);
}

std::string PlaceOf(const std::vector<int32_t>& positions) {
    if (positions.empty()) return {};
    return TextOf(
        FieldOf(PetConfigManager::Instance().GetEquipPosVO(positions.front()), &PetEquipPosVO::name));
}

// Attributes that are only drawn when the player gets the item, one line for each.
std::string DrawnLines(int32_t count) {
    return Lines(std::vector<std::string>(static_cast<size_t>(std::clamp(count, 0, 9)),
                                          TextOf("EQUIP_POOL_RANDOM_01")));
}

ItemTip PetEquipTipsUI(const ItemAnyInfo& info) {
    const PetEquipVO* equip = PetConfigManager::Instance().GetEquipVO(info.item_id);
    if (!equip) return {};
    return {.text = Lines({PlaceOf(equip->pos), TextOf(equip->equip_desc), TextOf(equip->desc),
                           DrawnLines(equip->quality), GetSuitDesc(*equip)}),
            .has_quality = true};
}

ItemTip HeroEquipTipsUI(const ItemAnyInfo& info) {
    const GveNewEquipVO* equip = PetConfigManager::Instance().GetNewEquipVO(info.item_id);
    if (!equip) return {};
    return {.text = Lines({PlaceOf(equip->pos), TextOf(equip->equip_desc),
                           equip->desc.empty() ? std::string() : TextOf("EQUIP_POOL_RANDOM_02"),
                           DrawnLines(equip->extra), GetHeroSuitDesc(*equip)}),
            .has_quality = true};
}

// ---- what is collected

ItemTip ChipTipsUI(const ItemAnyInfo& info) {
    return {.text = TextOf(FieldOf(ItemConfigManager::Instance().GetHeroChipInfoById(info.item_id),
                                   &HeroChipInfo::item_desc))};
}
ItemTip StoneJadeTipsUI(const ItemAnyInfo& info) {
    return {.text = TextOf(
                FieldOf(StoneConfigManager::Instance().TryGetStoneJadeVO(info.item_id), &StoneJade::desc))};
}
// The description depends on the level. Formations that the player doesn't own have none.
ItemTip FormationTipsUI(const ItemAnyInfo& info) {
    const auto* formation = MagicFormationConfigManager::Instance().TryGetFormationVO(info.item_id);
    const bool is_owned = Store<Backpack>().formation_package_dict.Has(info.item_id);
    const int64_t level = info.data.empty() ? 0 : std::max<int64_t>(info.data[0], 0);
    if (!formation || !is_owned || level >= static_cast<int64_t>(formation->effect_desc.size())) return {};
    return {.text = TextOf(formation->effect_desc[static_cast<size_t>(level)])};
}
// For kinds whose name and picture say enough.
ItemTip NameAlone(const ItemAnyInfo&) {
    return {};
}

struct ItemTipRow {
    ITEM_TYPE kind;
    ItemTip (*tell)(const ItemAnyInfo& info);
};
constexpr ItemTipRow rows[] = {
    {ITEM_TYPE::resource, ResourceTipsUI},
    {ITEM_TYPE::prop, PropTipsUI},
    {ITEM_TYPE::equip, EquipTipsUI},
    {ITEM_TYPE::ornament, OrnamentTipsUI},
    {ITEM_TYPE::map_skin_small, NameAlone},
    {ITEM_TYPE::chip, ChipTipsUI},
    {ITEM_TYPE::pet_equip, PetEquipTipsUI},
    {ITEM_TYPE::emoji, NameAlone},
    {ITEM_TYPE::pet_ornament, PetOrnamentTipsUI},
    {ITEM_TYPE::hero_accessories, HeroAccessoriesTipsUI},
    {ITEM_TYPE::hero_equip, HeroEquipTipsUI},
    {ITEM_TYPE::element_card, NameAlone},
    {ITEM_TYPE::stone_jade, StoneJadeTipsUI},
    {ITEM_TYPE::magic_formation, FormationTipsUI},
    {ITEM_TYPE::wing, WingTipsUI},
};

}  // namespace

std::optional<ItemTip> TellOf(const ItemAnyInfo& info) {
    const auto row = std::find_if(std::begin(rows), std::end(rows),
                                  [&](const ItemTipRow& row) { return row.kind == info.item_type; });
    if (row == std::end(rows) || RewardLook::GetName(info).empty()) return {};
    return row->tell(info);
}

std::vector<ItemAnyInfo> AllInBag(int32_t item_id) {
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(item_id);
    std::vector<ItemAnyInfo> all;
    if (!item || item->use_type != gift_bag || item->knapsack_use.size() < 3) return all;
    for (const GiftBagInfo* bag : ItemConfigManager::Instance().GetGiftBagInfoById(item->knapsack_use[2])) {
        const auto rewards = GameUtils::GetAnyInfoList(bag->resource, bag->item_rewards);
        all.insert(all.end(), rewards.begin(), rewards.end());
    }
    return all;
}

}  // namespace game
