#include "ui/heroes/wearing/hero_wing_ui.h"

#include <algorithm>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/items.h"
#include "net/messages/wearing.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(HeroWingUI, hero_preview_parent, bag, close_button);

namespace {

// Wings help only heroes of the style that they are for. On others they are just seen.
WearableThing WingThing(const Wing& wing, int32_t hero) {
    const WingConfigManager& config = WingConfigManager::Instance();
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const WingVO* row = config.GetWingVOById(wing.wingId);
    const int32_t colour = FieldOf(row, &WingVO::hero_type);
    WearableThing thing{.id = wing.wingId,
                        .icon = FieldOf(row, &WingVO::icon),
                        .name = engine::Concat(TextOf(FieldOf(row, &WingVO::name)), " · ",
                                               texts.GetStringOffset("WING_FOR_HEROES", colour)),
                        .color = QualityColors::GetHeroColorByIndex(colour),
                        .wearer = std::max(wing.heroId, 0)};
    const int32_t styles = FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_style);
    if ((styles >> colour & 1) == 0) {
        thing.desc = TextOf("WING_IS_ONLY_SEEN", {texts.GetStringOffset("WING_FOR_HEROES", colour)});
        return thing;
    }
    const Plumage* plumage = Store<Accessories>().GetPlumage(wing.plumageId);
    if (!plumage) return thing;
    for (const int32_t attribute :
         FieldOf(config.GetWingPlumageVOById(plumage->configId), &WingPlumageVO::base_attribute)) {
        const auto* at = config.GetWingBaseAttributeVO(attribute, plumage->quality, plumage->level);
        if (!thing.desc.empty()) thing.desc += "  ";
        thing.desc += TextOf(FieldOf(at, &WingBaseAttributeVO::desc));
    }
    return thing;
}

}  // namespace

void HeroWingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroWingUI::Close>(this));
    if (bag) bag->wear = Bind<&HeroWingUI::Wear>(this);
    Listen(EVENT_DEFINE::REFRESH_USER_WING_PACKAGE, Bind<&HeroWingUI::ShowBag>(this));
    Listen(S2C_MESSAGE_TYPE::HERO_WEAR_ERROR, &UIUtils::ShowRefusal);
}

void HeroWingUI::Open(int32_t skin) {
    hero_ = HeroUtils::GetHeroOriginalId(skin);
    Object().SetActive(true);
    if (hero_preview_parent)
        engine::PaintedPicture::On(*hero_preview_parent, engine::PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    ShowBag();
}

void HeroWingUI::ShowBag() {
    const Accessories& owned = Store<Accessories>();
    std::vector<WearableThing> things;
    for (const Wing& wing : owned.GetWingDict().Values()) things.push_back(WingThing(wing, hero_));
    bag->Show(things, {.hero = hero_,
                       .worn = std::max(owned.GetHeroWing(hero_), 0),
                       .is_open = Store<HeroCollection>().HasGveHero(hero_)});
}

void HeroWingUI::Wear(int32_t wing) {
    LockUntilAnswer(bag->btnChoose, {S2C_MESSAGE_TYPE::WING_PACKAGE, S2C_MESSAGE_TYPE::HERO_WEAR_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::HERO_WING_WEAR, {.hero_id = hero_, .thing = wing});
}

}  // namespace game
