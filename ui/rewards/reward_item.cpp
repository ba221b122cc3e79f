#include "ui/rewards/reward_item.h"

#include <algorithm>
#include <map>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/constants/mail_state.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rewards/resource_icon.h"
#include "ui/tips/hero_video_tips_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(RewardItem, In(root_gob, colour, icon, star_node, suit_txt, lv_text, num_text), name_text, new_gob,
       lvup_gob, map_use_gob_none, Hidden(get_icon), Hidden(geted_gob), Hidden(e_wai_gob), tiao,
       Hidden(effect_animation), item_button);

namespace {

using engine::Concat;

// The count in as few characters as there is room for; empty for 0, which means that only the kind matters.
std::string RoundCount(int64_t count) {
    if (count == 0) return {};
    return count < 100'000'000 ? GameUtils::GetFullValue(count) : GameUtils::GetSimpleValue(count);
}

// ---- what a thing shows; most kinds have nothing but the first three

struct Shown {
    std::string icon;
    engine::Color color;
    std::string count;
    std::string level;
    std::string suit;  // or why he gets it
    bool has_star = false;
    bool is_new = false;
    bool is_raised = false;  // a higher level of what the player has
    bool is_missing = false;
};

void RewardResourceItem(const ItemAnyInfo& info, Shown& shown) {
    shown.color = ResourceColor(info.item_id);
    const bool is_free =
        info.item_id == static_cast<int32_t>(UserResourcesType::yin_liang) && info.item_count == 0;
    if (is_free) shown.count = TextOf("SYSTEM_TIPS_436");
}

void RewardHeroItem(const ItemAnyInfo& info, Shown& shown) {
    shown.is_new = !info.data.empty() && info.data[0] == 1;
    if (shown.suit.empty() && HeroUtils::IsSkinHero(info.item_id)) shown.suit = TextOf("HERO_SKIN");
}

void RewardMapSkinItem(const ItemAnyInfo& info, Shown& shown) {
    const int32_t level = Store<Backpack>().GetMapSkinLevel(info.item_id);
    shown.is_missing = level < 1;
    if (level >= 1) shown.level = PlayerTexts::Level(level);
}

void RewardEmojiItem(const ItemAnyInfo& info, Shown& shown) {
    shown.icon =
        FieldOf(ItemConfigManager::Instance().GetEmojiConfig(info.item_id), &ExpressionInfo::preview);
    shown.count.clear();
}

void RewardHeroAccessoriesItem(const ItemAnyInfo& info, Shown& shown) {
    shown.icon =
        FieldOf(CardConfigManager::Instance().GetAccessoriesVO(info.item_id), &HeroAccessoriesVO::icon);
    shown.has_star = true;
}

void RewardPetOrnamentItem(const ItemAnyInfo&, Shown& shown) {
    shown.has_star = true;
}

void RewardRelicsItem(const ItemAnyInfo&, Shown& shown) {
    shown.count.clear();
}

// ---- equipment tells its suit, and how high that is

std::string SuitText(std::string_view name, int32_t group_id) {
    return Concat(name, GameUtils::GetChineseNum(10 - group_id));
}

void RewardPetEquipItem(const ItemAnyInfo& info, Shown& shown) {
    const PetConfigManager& pets = PetConfigManager::Instance();
    const PetEquipVO* equip = pets.GetEquipVO(info.item_id);
    if (!equip || equip->suit_id < 1) return;
    const std::string name = TextOf(FieldOf(pets.GetPetEquipSuitVO(equip->suit_id), &PetEquipSuitVO::name));
    const bool is_graded = equip->group_id != -1;
    shown.suit = is_graded ? SuitText(GameUtils::GetSuitNameSimple(name), equip->group_id) : name;
}

void RewardHeroEquipItem(const ItemAnyInfo& info, Shown& shown) {
    const PetConfigManager& pets = PetConfigManager::Instance();
    const GveNewEquipVO* equip = pets.GetNewEquipVO(info.item_id);
    if (!equip || equip->suit_id < 1) return;
    const GveNewEquipSuitVO* suit = pets.GetHeroEquipSuitVO(equip->suit_id);
    shown.suit = SuitText(TextOf(FieldOf(suit, &GveNewEquipSuitVO::name)), equip->group_id);
}

// ---- formulas and formations bring their quality along, and whether they raise one that is there

void ShowRaise(const ItemAnyInfo& info, int32_t first_color, Shown& shown) {
    shown.count.clear();
    if (info.data.size() < 2 || info.data[0] < 0) return;
    shown.color = UIUtils::GetEquipmentColorByLevel(static_cast<int32_t>(info.data[0]) + first_color);
    shown.is_new = info.data[1] == 0;
    shown.is_raised = info.data[1] == 1;
}

void RewardEquipFormulaItem(const ItemAnyInfo& info, Shown& shown) {
    ShowRaise(info, 3, shown);
}

void RewardFormationItem(const ItemAnyInfo& info, Shown& shown) {
    ShowRaise(info, 0, shown);
    const auto* formation = MagicFormationConfigManager::Instance().TryGetFormationVO(info.item_id);
    const auto* owned = Store<Backpack>().formation_package_dict.Find(info.item_id);
    if (!formation || !owned || owned->level < 0) return;
    const auto level = static_cast<size_t>(owned->level);
    if (level >= formation->icon.size()) return;
    const bool is_whole = owned->activate_formation_info.size() == formation->anima_index.size();
    shown.icon = is_whole ? formation->icon[level] : GameUtils::GetInsertPath(formation->icon[level], "_w");
}

Shown LookAt(const ItemAnyInfo& info) {
    static const std::map<ITEM_TYPE, void (*)(const ItemAnyInfo& info, Shown& shown)> special = {
        {ITEM_TYPE::resource, RewardResourceItem},
        {ITEM_TYPE::hero, RewardHeroItem},
        {ITEM_TYPE::relics, RewardRelicsItem},
        {ITEM_TYPE::map_skin, RewardMapSkinItem},
        {ITEM_TYPE::pet_equip, RewardPetEquipItem},
        {ITEM_TYPE::emoji, RewardEmojiItem},
        {ITEM_TYPE::equip_formula, RewardEquipFormulaItem},
        {ITEM_TYPE::pet_ornament, RewardPetOrnamentItem},
        {ITEM_TYPE::hero_accessories, RewardHeroAccessoriesItem},
        {ITEM_TYPE::hero_equip, RewardHeroEquipItem},
        {ITEM_TYPE::magic_formation, RewardFormationItem},
    };
    Shown shown{.icon = UIUtils::GetIconPath(info),
                .color = UIUtils::GetColorByItemAnyInfo(info),
                .count = RoundCount(info.item_count),
                .suit = info.title_name};
    if (const auto kind = special.find(info.item_type); kind != special.end()) kind->second(info, shown);
    // A thing without a picture gets an address of its own, and so a placeholder that differs from others.
    if (shown.icon.empty() || shown.icon == "empty") shown.icon = Concat("item/", info.item_id);
    return shown;
}

// An icon leaves room for the count below it, a painting fills the whole cell.
void StandAboveCount(const Widget<Picture>& icon, bool is_above) {
    if (!icon) return;
    const float scale = is_above ? 0.62f : 1;
    icon->Object().SetLocalScale({scale, scale, 1});
    engine::Area::Of(icon->Object())->SetShift({0, is_above ? 9.0f : 0.0f});
}

void ShowLine(const Widget<engine::Text>& widget, const std::string& text) {
    widget.SetActive(!text.empty());
    widget->SetValue(text);
}

}  // namespace

void RewardItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(item_button, Bind<&RewardItem::OnBtnClick>(this));
}

void RewardItem::OnBtnClick() {
    OpenItemTip(itemAnyInfo_);
}

void RewardItem::SetData(const ItemAnyInfo& info) {
    itemAnyInfo_ = info;
    const Shown shown = LookAt(info);
    const bool is_resource = info.item_type == ITEM_TYPE::resource;
    if (is_resource) {
        ShowResourceIcon(icon, info.item_id);
    } else {
        SetAddressableRawImage(icon, shown.icon);
    }
    StandAboveCount(icon, is_resource);
    colour->SetColor(shown.color);
    ShowLine(num_text, shown.count);
    num_text->SetColor(engine::look::text);
    ShowLine(lv_text, shown.level);
    ShowLine(suit_txt, shown.suit);
    name_text->SetValue(TextOf(UIUtils::GetName(info)));
    SetNameColor(engine::look::text);
    star_node.SetActive(shown.has_star);
    new_gob.SetActive(shown.is_new);
    lvup_gob.SetActive(shown.is_raised);
    map_use_gob_none.SetActive(shown.is_missing);
    get_icon.SetActive(info.data.size() >= 2 && info.data[1] == MailState::taken);
    tiao.SetActive(info.is_first_damage);
    SetExtra(false);
    SetGeted(false);
}

void RewardItem::ShowUseNum(int32_t need) {
    if (itemAnyInfo_.item_type != ITEM_TYPE::prop) return;
    ShowLine(num_text, Concat(itemAnyInfo_.item_count, '/', need));
    num_text->SetColor(itemAnyInfo_.item_count >= need ? engine::look::text : engine::look::bad);
}

void RewardItem::DelayShow() {
    // The page of a new hero covers all that has come with him.
    constexpr float look_again = 0.2f;  // seconds
    if (HallScreens::Held<HeroVideoTipsUI>().Active())
        return CallLater(look_again, Bind<&RewardItem::DelayShow>(this));
    root_gob.SetActive(true);
    if (!Visible() || !root_gob) return;
    root_gob->SetLocalScale({0.5f, 0.5f, 1});
    engine::PlayTween(engine::ScaleTo(*root_gob, {1, 1, 1}, 0.15f).Ease(engine::easing::OutCubic));
    const bool is_jade = itemAnyInfo_.item_type == ITEM_TYPE::resource &&
                         itemAnyInfo_.item_id == static_cast<int32_t>(UserResourcesType::gou_yu);
    SoundPlayManager::Instance().PlayFunctionSound(is_jade ? 344 : 334);
}

void RewardItem::ShowEffect() {
    effect_animation.SetActive(true);
    if (!effect_animation) return;
    engine::Area& area = *engine::Area::Of(effect_animation->Object());
    area.SetOpacity(1);
    engine::PlayTween(engine::FadeTo(area, 0, 0.8f));
}

}  // namespace game
