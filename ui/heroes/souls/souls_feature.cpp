#include "app/feature.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/constants/game_function.h"
#include "config/managers/heroes/card_config_manager.h"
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

// ---- to look at

constexpr int32_t dragon = 602000;

S2C_HeroSoulInfo Sample() {
    return {.pos_map = {{0,
                         {.unlock = 0b111,
                          .lock_info = 0b001,
                          .buffs = {{105, 59'300, 986}, {112, 50'000, 300}, {203, 26'000, 412}}}},
                        {1, {.unlock = 0b001, .buffs = {{123, 52'000, 560}}}}}};
}
void Prepare() {
    HeroCollection& heroes = Store<HeroCollection>();
    heroes.gve_card_package[dragon].level = 22;
    heroes.UpdateHeroSoulInfo(dragon, Sample());
}
void ShowSouls(HeroSoulUI& souls) {
    Prepare();
    souls.Open(dragon);
}
void ShowWindow(HeroHandbookUI& handbook) {
    Prepare();
    Store<FunctionOpening>().function_off.emplace();
    handbook.Open(dragon);
    handbook.OnOpenHeroInfo(dragon, HeroPages::souls);
}
// The first buff has just become better.
void ShowPurifying(HeroSoulBuffRefineUI& window) {
    Prepare();
    window.Open(dragon, 0);
    S2C_HeroSoulInfo souls = Sample();
    souls.pos_map[0].buffs[0].score += 8;
    Store<HeroCollection>().UpdateHeroSoulInfo(dragon, souls);
    EVENT_DEFINE::HERO_SOUL_REFRESH_DATA.Raise();
}
void ShowPrice(HeroSoulBuffUnlockUI& price) {
    price.Open(CardConfigManager::Instance().GetHeroSoulVO(6041002)->unlock_item_cost, {});
}
void ShowShop(HeroSoulItemBuyUI& shop) {
    constexpr int32_t soul_crystal = 100419;
    shop.Open({{soul_crystal, 7}});
}
void ShowQuestion(HeroSoulRefineShootTipsUI& tips) {
    tips.ShowConfirm(TextOf("HERO_SOUL_TIPS_2", {"紫魂引"}), {});
}
void ShowRanks(HeroSoulRankUI& ranks) {
    ranks.Open(dragon);
    S2C_HeroSoulRankListInfo told;
    for (const char* name : {"孤城不夜", "一壶浊酒", "一位名字很长很长很长的老玩家", "听风的猫"}) {
        const auto place = static_cast<int32_t>(told.rank_list.size());
        told.rank_list.push_back({.session_id = 90001 + place,
                                  .name = name,
                                  .gender = place % 2,
                                  .score = 4000 - place * 310,
                                  .level = 58 - place});
    }
    Hear(S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_RANK, told);
}
constexpr TrialRow trials[] = {
    Trial<HeroHandbookUI, ShowWindow>("test/souls"),
    Trial<HeroSoulUI, ShowSouls>("test/soul_page"),
    Trial<HeroSoulBuffRefineUI, ShowPurifying>("test/soul_purify"),
    Trial<HeroSoulBuffUnlockUI, ShowPrice>("test/soul_price"),
    Trial<HeroSoulItemBuyUI, ShowShop>("test/soul_shop"),
    Trial<HeroSoulRefineShootTipsUI, ShowQuestion>("test/soul_prop"),
    Trial<HeroSoulRankUI, ShowRanks>("test/soul_ranks"),
};

}  // namespace

namespace features {
extern const Feature souls{.screens = screens, .handlers = handlers, .trials = trials, .events = events};
}

}  // namespace game
