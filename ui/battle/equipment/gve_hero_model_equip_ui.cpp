#include "ui/battle/equipment/gve_hero_model_equip_ui.h"

#include <optional>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/wearing.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/target_follower.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

FIELDS(GveHeroModelEquipItem, color_icon, icon, Hidden(replaced_icon));
FIELDS(GveHeroModelEquipUI, advice_text, big_equips);

void GveHeroModelEquipItem::SetData(const Equipment& item, bool is_replaced) {
    const EquipmentLook look = item ? EquipmentLook::Of(*item) : EquipmentLook();
    color_icon->SetColor(look.IsKnown() ? look.Color() : engine::look::line);
    icon.SetActive(look.IsKnown());
    if (look.IsKnown()) SetAddressableRawImage(icon, look.icon, {look.IconWithoutArt(), engine::look::text});
    replaced_icon.SetActive(is_replaced);
}

void GveHeroModelEquipUI::Show(const EquipmentAdvice& advice, const Equipment& item) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(advice.hero_smid);
    Object().SetActive(hero && item);
    if (!hero || !item) {
        hero_smid_ = -1;
        return;
    }
    if (hero_smid_ != advice.hero_smid) {
        hero_smid_ = advice.hero_smid;
        const auto place = [smid = hero_smid_]() -> std::optional<engine::Vec3> {
            const HeroModel* model = HeroModeManager::Instance().GetModel(smid);
            return model ? std::optional(model->Head()) : std::nullopt;
        };
        TargetFollower::On(engine::Ref(Object()))->Follow(ScreenTarget::Place(place), {0, 64});
    }
    advice_text->SetValue(advice.Text());
    advice_text->SetColor(advice.IsPossible() ? engine::look::good : engine::look::bad);
    const Wearing::Sort sort = Wearing::SortOf(*item);
    const int32_t open = Wearing::PlacesOf(*hero, sort).open;
    const auto all = Wearing::WornBy(*hero, sort);
    for (int32_t i = 0; i < static_cast<int32_t>(big_equips.size()); ++i) {
        const auto& place = big_equips[static_cast<size_t>(i)];
        place.SetActive(i < open);
        const Equipment worn = i < all.Count() ? all[i] : nullptr;
        place->SetData(worn, worn && worn == advice.replaced);
    }
}

}  // namespace game
