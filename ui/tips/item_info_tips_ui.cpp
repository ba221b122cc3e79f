#include "ui/tips/item_info_tips_ui.h"

#include <algorithm>
#include <iterator>

#include "app/assets/load_ui.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_look.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/resource_icon.h"

namespace game {

FIELDS(ItemInfoTipsUI, outside_button, In(tip_gob, colour, icon, name_text, num_text, desc_text, btn_close));

using tolvi::StringData;

namespace {

constexpr int64_t not_counted = -1;

// ---- what there is to tell of each kind

struct Told {
    std::string desc;  // a text key
    int64_t owned = not_counted;
};

Told TellOfResource(int32_t type) {
    const ResourceInfo* resource = ItemConfigManager::Instance().GetResourceInfoById(type);
    const bool is_experience = type == static_cast<int32_t>(UserResourcesType::player_exp);
    return {FieldOf(resource, &ResourceInfo::resource_desc),
            is_experience ? Store<UserCurrentDBVO>().exp : Store<Backpack>().GetResourceNum(type)};
}

Told TellOfProp(int32_t id) {
    constexpr int32_t hero_experience = 100133;
    constexpr int32_t first_uncounted = 3;  // of the ways in which items are shown
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(id);
    if (id == hero_experience)
        return {FieldOf(item, &ItemInfo::item_desc), Store<HeroCollection>().GetHeroExpPool()};
    const bool is_counted = FieldOf(item, &ItemInfo::show_type) < first_uncounted;
    return {FieldOf(item, &ItemInfo::item_desc),
            is_counted ? Store<Backpack>().GetItemNumByConfigyID(id) : not_counted};
}

Told TellOfHero(int32_t id) {
    return {FieldOf(HeroConfigManager::Instance().GetSkinData(id), &SkinDataVO::desc)};
}

Told TellOf(const ItemAnyInfo& info) {
    switch (info.item_type) {
        case ITEM_TYPE::resource:
            return TellOfResource(info.item_id);
        case ITEM_TYPE::prop:
            return TellOfProp(info.item_id);
        case ITEM_TYPE::hero:
            return TellOfHero(info.item_id);
        default:
            return {};
    }
}

bool HasTip(const ItemAnyInfo& info) {
    constexpr ITEM_TYPE without[] = {
        ITEM_TYPE::rune, ITEM_TYPE::skin,   ITEM_TYPE::map_skin, ITEM_TYPE::map_skin_small,
        ITEM_TYPE::pet,  ITEM_TYPE::relics, ITEM_TYPE::use,      ITEM_TYPE::pet_equip_pool};
    return std::find(std::begin(without), std::end(without), info.item_type) == std::end(without) &&
           !RewardLook::GetName(info).empty();
}

// Where it opens without the hall: on the foremost canvas.
SceneObject* RootOnCanvas() {
    constexpr const char* name = "itemInfoTipsUI";
    if (engine::Canvas::All().empty()) return nullptr;
    SceneObject& canvas = engine::Canvas::All().back()->Object();
    SceneObject* root = canvas.Find(name);
    if (!root) {
        root = &SceneObject::Make(name, canvas);
        root->Add<engine::Area>(engine::AreaLayout::Fill());
    }
    root->SetSiblingIndex(canvas.ChildCount() - 1);
    return root;
}

}  // namespace

void OpenItemTip(const ItemAnyInfo& info) {
    if (!HasTip(info)) return;
    const auto open = [info](ItemInfoTipsUI& tip) { tip.Open(info); };
    if (MainSceneCanvasUI::Instance()) {
        HallScreens::Open<ItemInfoTipsUI>(open);
    } else if (SceneObject* root = RootOnCanvas()) {
        LoadUI<ItemInfoTipsUI>(*root, "mainui/tip_all", {}, open);
    }
}

void ItemInfoTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&ItemInfoTipsUI::Close>(this));
    Listen(outside_button, Bind<&ItemInfoTipsUI::Close>(this));
}

void ItemInfoTipsUI::Open(const ItemAnyInfo& info) {
    Object().SetActive(true);
    const StringData& texts = StringData::Instance();
    const Told told = TellOf(info);
    const bool is_resource = info.item_type == ITEM_TYPE::resource;
    if (is_resource) {
        ShowResourceIcon(icon, info.item_id);
    } else {
        SetAddressableRawImage(icon, RewardLook::GetIconPath(info));
    }
    colour->SetColor(is_resource ? ResourceColor(info.item_id) : RewardLook::GetColorByItemAnyInfo(info));
    name_text->SetValue(texts.GetString(RewardLook::GetName(info)));
    num_text->SetValue(told.owned == not_counted
                           ? ""
                           : texts.GetString("ITEM_OWNED", {GameUtils::GetFullValue(told.owned)}));
    desc_text->SetValue(texts.GetString(told.desc));
}

}  // namespace game
