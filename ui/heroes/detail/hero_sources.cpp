#include "ui/heroes/detail/hero_sources.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/item_config_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/hero_events.h"
#include "ui/rewards/resource_icon.h"

namespace game {

FIELDS(HeroGetItemTypeUI, icon, name_text, choose_button);
FIELDS(HeroGetItemTipsUI, outside_button, item_template, colour, icon, name_text, num_text, desc_text,
       jumpInfoUI, close_button);

FIELDS(HeroGetTipsUI, iumpInfoUI, close_button);

namespace {

constexpr int32_t stone_of_a_hero = 5;  // a key of item_jump

bool IsSame(const ItemAnyInfo& a, const ItemAnyInfo& b) {
    return a.item_id == b.item_id && a.item_type == b.item_type;
}

// Something that heroes need: its name, how much the player has, and the screens where he gets more.
struct Source {
    std::string name, desc;
    int64_t owned = 0;
    std::vector<int32_t> jumps;
};
Source SourceOf(const ItemAnyInfo& info) {
    const ItemConfigManager& config = ItemConfigManager::Instance();
    const HeroCollection& heroes = Store<HeroCollection>();
    if (info.item_type == ITEM_TYPE::resource) {
        const ResourceInfo* row = config.GetResourceInfoById(info.item_id);
        return {TextOf(FieldOf(row, &ResourceInfo::resource_name)),
                TextOf(FieldOf(row, &ResourceInfo::resource_desc)),
                Store<Backpack>().GetResourceNum(info.item_id), FieldOf(row, &ResourceInfo::jump_type)};
    }
    if (info.item_type == ITEM_TYPE::hero)
        return {TextOf("HERO_CARDS", {RewardLook::GetName(info)}),
                TextOf("HERO_CARDS_DESC"),
                heroes.GetGveHeroCardNum(info.item_id),
                {stone_of_a_hero}};
    const ItemInfo* row = config.GetItemInfoByID(info.item_id);
    const bool is_experience = info.item_id == HeroStep::experience_item;
    return {TextOf(FieldOf(row, &ItemInfo::item_name)), TextOf(FieldOf(row, &ItemInfo::item_desc)),
            is_experience ? heroes.GetHeroExpPool() : Store<Backpack>().GetItemNumByConfigyID(info.item_id),
            FieldOf(row, &ItemInfo::jump_type)};
}

}  // namespace

void HeroGetItemTypeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] {
        if (const auto then = chosen) then(ItemAnyInfo(info_));
    });
}

void HeroGetItemTypeUI::SetData(const ItemAnyInfo& info, bool is_chosen) {
    info_ = info;
    if (info.item_type == ITEM_TYPE::resource) {
        ShowResourceIcon(icon, info.item_id);
    } else {
        SetAddressableRawImage(icon, RewardLook::GetIconPath(info));
    }
    name_text->SetValue(SourceOf(info).name);
    choose_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
}

void HeroGetItemTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {close_button, outside_button})
        Listen(button, Bind<&HeroGetItemTipsUI::Close>(this));
}

void HeroGetTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroGetTipsUI::Close>(this));
}

void HeroGetItemTipsUI::Tell(const ItemAnyInfo& info) {
    HallScreens::Open<HeroGetItemTipsUI>([info](HeroGetItemTipsUI& tips) { tips.Open(info); });
}

void HeroGetItemTipsUI::Open(const ItemAnyInfo& info) {
    Object().SetActive(true);
    const SystemVO* listed = Setting(SYSTEMCONFIG_ID::HERO_GET_ITEMS);
    things_.clear();
    if (listed) things_ = RewardLists::GetAnyInfoList(listed->resource, listed->item_rewards);
    const auto is_it = [&](const ItemAnyInfo& thing) { return IsSame(thing, info); };
    if (std::ranges::none_of(things_, is_it)) things_.insert(things_.begin(), info);
    ChooseItem(info);
}

void HeroGetItemTipsUI::ChooseItem(const ItemAnyInfo& info) {
    items_.Show(item_template, things_, [&](HeroGetItemTypeUI& item, const ItemAnyInfo& thing) {
        item.chosen = Bind<&HeroGetItemTipsUI::ChooseItem>(this);
        item.SetData(thing, IsSame(thing, info));
    });
    const Source source = SourceOf(info);
    // The trials open with the hero whose stone is missing.
    if (info.item_type == ITEM_TYPE::hero)
        BattleReadyManager::Instance().stone_hero_id = HeroUtils::GetHeroConfigId(info.item_id);
    if (info.item_type == ITEM_TYPE::resource) {
        ShowResourceIcon(icon, info.item_id);
        colour->SetColor(ResourceColor(info.item_id));
    } else {
        SetAddressableRawImage(icon, RewardLook::GetIconPath(info));
        colour->SetColor(RewardLook::GetColorByItemAnyInfo(info));
    }
    name_text->SetValue(source.name);
    num_text->SetValue(TextOf("ITEM_OWNED", {std::to_string(source.owned)}));
    desc_text->SetValue(source.desc);
    jumpInfoUI->SetData(source.jumps);
    EVENT_DEFINE::CHOOSE_HERO_GET_ITEM.Raise();
}

}  // namespace game
