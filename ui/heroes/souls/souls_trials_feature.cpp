// For --screen: the souls of a hero, and what they cost.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/managers/heroes/card_config_manager.h"
#include "net/messages/heroes.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/souls/hero_soul_buff_refine_ui.h"
#include "ui/heroes/souls/hero_soul_prices.h"
#include "ui/heroes/souls/hero_soul_rank_ui.h"
#include "ui/heroes/souls/hero_soul_ui.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

namespace {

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
extern const Feature souls_trials{.trials = trials};
}

}  // namespace game
