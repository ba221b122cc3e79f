#include "ui/heroes/wearing/hero_strengthen_ui.h"

#include <algorithm>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/items.h"
#include "net/messages/wearing.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(HeroStrengthenUI, accessoriesUI, bag, soulBuffDetailUI);

namespace {

void AskForAccessories() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall || !Serves("GAME_STATE_UPGACHA")) return;
    const auto go = [] {
        constexpr int32_t accessories = 2;  // a page of the draws
        YVKBridgeManager::Instance().gachaPage = accessories;
        EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_UPGACHA");
    };
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_708"), Callback<void()>(go), TextOf("SYSTEM_TIPS_1"));
}

// Converts an accessory for the list, with its stars and effects.
WearableThing ThingOf(const HeroAccessoryInfo& piece) {
    const CardConfigManager& config = CardConfigManager::Instance();
    const HeroAccessoriesVO* row = config.GetAccessoriesVO(piece.config_id);
    const HeroAccessoriesLevelVO* level = config.GetHeroAccessoriesLevel(piece.config_id, piece.star);
    WearableThing thing{
        .id = piece.uid,
        .icon = FieldOf(row, &HeroAccessoriesVO::icon),
        .name = TextOf(FieldOf(row, &HeroAccessoriesVO::name)),
        .color = QualityColors::GetEquipmentColorByLevel(FieldOf(row, &HeroAccessoriesVO::colour)),
        .wearer = Store<Accessories>().heroAccessory.TryGetWearAccessoryHeroId(piece.uid)};
    if (piece.star > 1) thing.name += engine::Concat(" +", piece.star - 1);
    for (const std::string& line : FieldOf(level, &HeroAccessoriesLevelVO::trigger_desc))
        thing.desc += (thing.desc.empty() ? "" : "  ") + TextOf(line);
    return thing;
}

}  // namespace

bool OwnAccessoriesUI::CanChoose() const {
    return Store<HeroCollection>().HasGveHero(Hero());
}

void OwnAccessoriesUI::Press(int32_t site) {
    if (!CanChoose()) return UIUtils::ShowTip("SYSTEM_TIPS_14");
    ChooseItem(site);
    if (chosen) chosen();
    if (WornUid(Hero(), site) != 0) return;
    if (Store<Accessories>().heroAccessory.bag_map.Empty()) return AskForAccessories();
    YVKBridgeManager::Instance().OpenHeroAccessories(Hero(), site);
}

void HeroStrengthenUI::OnShow() {
    HeroPage::OnShow();
    if (accessoriesUI) accessoriesUI->chosen = Bind<&HeroStrengthenUI::ShowBag>(this);
    if (bag) {
        bag->wear = Bind<&HeroStrengthenUI::Wear>(this);
        bag->raise = Bind<&HeroStrengthenUI::Raise>(this);
    }
    for (const auto& changed :
         {EVENT_DEFINE::REFRESH_USER_GVE_HERO_ACCESSORY, EVENT_DEFINE::REFRESH_USER_ELEMENT_CARD_PACKAGE,
          EVENT_DEFINE::REFRESH_HERO_STRENGTHEN_BUFF})
        Listen(changed, Bind<&HeroStrengthenUI::Update>(this));
    Listen(S2C_MESSAGE_TYPE::HERO_WEAR_ERROR, &UIUtils::ShowRefusal);
}

void HeroStrengthenUI::UpdateInfo(int32_t skin) {
    hero_ = HeroUtils::GetHeroOriginalId(skin);
    accessoriesUI->Open(hero_);
    ShowBag();
    soulBuffDetailUI->SetData(hero_, HeroSoulBuffDetailUI::accessories);
}

void HeroStrengthenUI::ShowBag() {
    const int32_t site = accessoriesUI->GetChooseSite();
    const int32_t worn = HeroAccessoriesUI::WornUid(hero_, site);
    std::vector<WearableThing> things;
    for (const HeroAccessoryInfo& piece : Store<Accessories>().heroAccessory.bag_map.Values())
        things.push_back(ThingOf(piece));
    // First the accessories that this hero wears, then those that nobody wears.
    std::ranges::stable_sort(things, {}, [&](const WearableThing& thing) {
        return thing.wearer == hero_ ? 0 : thing.wearer == 0 ? 1 : 2;
    });
    bag->Show(things,
              {.hero = hero_,
               .site = site,
               .worn = worn,
               .is_open = HeroAccessoriesSlotItem::IsOpen(site) && Store<HeroCollection>().HasGveHero(hero_),
               .can_be_raised = HeroAccessoriesUI::IsHeroAccessoryUpGrade(worn)});
}

void HeroStrengthenUI::Wear(int32_t uid) {
    LockUntilAnswer(bag->btnChoose,
                    {S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, S2C_MESSAGE_TYPE::HERO_WEAR_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::HERO_ACCESSORY_WEAR,
                 {.hero_id = hero_, .site = accessoriesUI->GetChooseSite(), .thing = uid});
}

void HeroStrengthenUI::Raise(int32_t uid) {
    LockUntilAnswer(bag->raise_button,
                    {S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, S2C_MESSAGE_TYPE::HERO_WEAR_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::HERO_ACCESSORY_RAISE, {.int_value = uid});
}

}  // namespace game
