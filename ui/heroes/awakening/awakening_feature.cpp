#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "ui/heroes/awakening/hero_awaken_ui.h"
#include "ui/heroes/hero_events.h"

namespace game {

namespace {

constexpr EventRow events[] = {
    When<EVENT_DEFINE::HERO_AWAKE_ATTR, HeroAwakeAttrTipsUI::Tell>(),
    When<EVENT_DEFINE::HERO_AWAKE_RESULT, HeroAwakeResultUI::Tell>(),
};
constexpr HallScreenRow screens[] = {
    HallScreen<HeroAwakeAttrTipsUI>("mainui/hero_awake_attr", "heroAwakeAttrTipsUIRoot"),
    HallScreen<HeroAwakeResultUI>("mainui/hero_awake_result", "heroAwakeResultUIRoot"),
};

constexpr int32_t sorceress = 601900;

void ShowAwakening(HeroAwakenUI& page) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 2;
    page.Open(sorceress);
}
void ShowBefore(HeroAwakeAttrTipsUI& tips) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 5;
    tips.Open(sorceress);
}
void ShowAfter(HeroAwakeResultUI& result) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 5;
    result.Open(sorceress);
}
constexpr TrialRow trials[] = {
    Trial<HeroAwakenUI, ShowAwakening>("test/hero_awakening"),
    Trial<HeroAwakeAttrTipsUI, ShowBefore>("test/hero_awake_attr"),
    Trial<HeroAwakeResultUI, ShowAfter>("test/hero_awake_result"),
};

}  // namespace

namespace features {
extern const Feature awakening{.screens = screens, .trials = trials, .events = events};
}

}  // namespace game
