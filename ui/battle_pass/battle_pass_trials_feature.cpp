// For --screen: the battle pass, and what opens over it.
#include "app/feature.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "ui/battle_pass/battle_pass_ui.h"
#include "ui/battle_pass/unfilled_popups.h"

namespace game {

namespace {

// The middle of a season, with something of everything.
template <bool is_senior>
void ShowPass(BattlePassUI& screen) {
    Store<UserCurrentDBVO>().resources[1] = 2310;
    Store<Offers>().user_battle_pass_info.simple_info.SetData(
        {.is_senior = is_senior,
         .exp = 1240,
         .receive_states = {is_senior ? 0x3ffff : 0x55555},
         .every_day_exp = 60,
         .self_selected_hero = is_senior ? 1 : -1});
    screen.Open();
}
// As scripts fill these two.
void ShowSeason(BattlePassSeasonChallengeUI& pop_up) {
    pop_up.Open();
    pop_up.txt_season_num->SetValue(TextOf("PASS_SEASON", {"霜"}));
    pop_up.season_progress->SetValue(0.4f);
    pop_up.battle_pass_level->SetValue(TextOf("SETTLEMENT_LEVEL", {"12"}));
    pop_up.current_exp->SetValue("40 / 100");
    pop_up.exp_bar->SetValue(0.4f);
}
void ShowGifts(BattlePassGiftInfoUI& pop_up) {
    pop_up.Open();
    for (const ItemAnyInfo& info : {ItemAnyInfo::OfResource(1, 60), ItemAnyInfo::OfItem(100'001, 3)})
        pop_up.reward_template.Copy().SetData(info);
}
void ShowShop(BattlePassUI& screen) {
    ShowPass<false>(screen);
    screen.rewardUI->battlePassShopUI->Open();
}
void ShowCrowns(BattlePassUI& screen) {
    ShowPass<false>(screen);
    screen.rewardUI->goldCrownTipUI->Open(60);
}
void ShowHeroes(BattlePassUI& screen) {
    ShowPass<false>(screen);
    screen.rewardUI->selectHeroUI->Open();
}

constexpr TrialRow trials[] = {
    Trial<BattlePassUI, ShowPass<false>>("test/battle_pass"),
    Trial<BattlePassUI, ShowPass<true>>("test/battle_pass_senior"),
    Trial<BattlePassUI, ShowShop>("test/battle_pass_shop"),
    Trial<BattlePassUI, ShowCrowns>("test/battle_pass_crowns"),
    Trial<BattlePassUI, ShowHeroes>("test/battle_pass_heroes"),
    Trial<BattlePassSeasonChallengeUI, ShowSeason>("test/battle_pass_season"),
    Trial<BattlePassGiftInfoUI, ShowGifts>("test/battle_pass_gift"),
};

}  // namespace

namespace features {
extern const Feature battle_pass_trials{.trials = trials};
}

}  // namespace game
