#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "net/messages/heroes.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/souls/hero_soul_buff_refine_ui.h"
#include "ui/heroes/souls/hero_soul_prices.h"
#include "ui/heroes/souls/hero_soul_rank_ui.h"
#include "ui/heroes/souls/hero_soul_ui.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

namespace {

constexpr int32_t crystal = 100419, lock_stone = 100420;

// ---- the page

bool HasSouls(int32_t skin) {
    return !Store<FunctionOpening>().IsFunctionOff(GameFunction::hero_souls) &&
           !FieldOf(HeroConfigManager::Instance().GetHeroData(skin), &HeroDataVO::hero_soul).empty();
}
bool IsWorthALook(int32_t skin) {
    return HeroHandbookUI::IsShowHeroSoulRed(skin, -1);
}
std::string_view WhyClosed() {
    return Store<FunctionOpening>().IsFunctionOpen(GameFunction::hero_souls) ? "" : "HERO_SOUL_TIPS_1";
}
std::vector<int32_t> Counts(int32_t) {
    return {crystal, lock_stone};
}
constexpr HeroPageRow page{.page = HeroPages::souls,
                           .button = "hero_soul_button",
                           .name = "HERO_PAGE_SOULS",
                           .view = &engine::WidgetClass::Of<HeroSoulUI>,
                           .is_there = HasSouls,
                           .is_marked = IsWorthALook,
                           .why_closed = WhyClosed,
                           .counts = Counts,
                           .lies_on_hero = true};

// ---- what the server tells

void TakeSlots(const S2C_HeroSoulSlotUnlock& told) {
    Store<HeroCollection>().UpdateHeroSoulInfo(told.hero_id, told.hero_soul);
}
void TakePurified(const S2C_HeroSoulPurify& told) {
    Store<HeroCollection>().UpdateHeroSoulItem(told.hero_id, told.slot, told.pos);
}
void TellOfBonuses() {
    EVENT_DEFINE::REFRESH_HERO_STRENGTHEN_BUFF.Raise();
}
constexpr const auto& changed = EVENT_DEFINE::HERO_SOUL_REFRESH_DATA;
constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::HERO_SOUL_INFO, &HeroCollection::UpdateHeroSoul>(changed),
    On<S2C_MESSAGE_TYPE::HERO_SOUL_REFINE, &HeroCollection::UpdateHeroSoulByHeroId>(changed),
    On<S2C_MESSAGE_TYPE::HERO_SOUL_LOCK, &HeroCollection::UpdateHeroSoulByHeroId>(changed),
    On<S2C_MESSAGE_TYPE::HERO_SOUL_UNLOCK, &HeroCollection::UpdateHeroSoulByHeroId>(changed),
    On<S2C_MESSAGE_TYPE::HERO_SOUL_SLOT_UNLOCK, TakeSlots>(changed),
    On<S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY, TakePurified>(changed),
};
constexpr EventRow events[] = {HeroPageOf<page>(),
                               When<EVENT_DEFINE::HERO_SOUL_REFRESH_DATA, TellOfBonuses>()};

constexpr HallScreenRow screens[] = {
    HallScreen<HeroSoulBuffRefineUI>("mainui/hero_soul_purify", "heroSoulBuffRefineUIRoot"),
    HallScreen<HeroSoulRefineShootTipsUI>("mainui/hero_soul_prop", "heroSoulRefineShootTipsUIRoot"),
    HallScreen<HeroSoulRankUI>("mainui/hero_soul_ranks", "heroSoulRankUIRoot"),
    HallScreen<HeroSoulRankDetailUI>("mainui/hero_soul_of_player", "heroSoulRankDetailUIRoot"),
    HallScreen<HeroSoulBuffUnlockUI>("mainui/hero_soul_price", "heroSoulBuffUnlockUIRoot"),
    HallScreen<HeroSoulItemBuyUI>("mainui/hero_soul_shop", "heroSoulItemBuyUIRoot"),
};

}  // namespace

namespace features {
extern const Feature souls{.screens = screens, .handlers = handlers, .events = events};
}

}  // namespace game
