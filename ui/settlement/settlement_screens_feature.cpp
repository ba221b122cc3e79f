#include <array>
#include <memory>

#include "app/feature.h"
#include "ui/settlement/settlement_report_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

namespace {

// ---- results to look at

BattleEnd SomeBattle(ExitGameType exit) {
    struct Deed {
        int32_t skin, star;
        int64_t damage, kill;
    };
    constexpr std::array deeds = {Deed{601700, 4, 486'200, 94}, Deed{601900, 3, 392'750, 71},
                                  Deed{602800, 2, 248'900, 58}, Deed{601400, 1, 156'450, 40},
                                  Deed{604100, 0, 12'300, 6}};
    const auto all = std::make_shared<HeroInBattleStaisVO>();
    BattleEnd end{.mode = GameMode::single_prologue,
                  .level = 1,
                  .level_name = "雾岭关",
                  .exit = exit,
                  .wave = exit == ExitGameType::Win ? 15 : 14,
                  .frames = 15'660,
                  .all_heroes = all};
    for (const Deed& deed : deeds) {
        const auto hero = std::make_shared<HeroInBattleStaisVO>();
        hero->skin_id = deed.skin;
        hero->star = deed.star;
        hero->damage = deed.damage;
        hero->kill = deed.kill;
        all->damage += deed.damage;
        all->kill += deed.kill;
        end.heroes.push_back(hero);
    }
    return end;
}

void ShowVictory(BattleCleanUI& panel) {
    BattleEnd end = SomeBattle(ExitGameType::Win);
    end.hp = 18;
    end.hp_total = 20;
    panel.Open(end, true);
    panel.UpdateReward({.rewards = {ItemAnyInfo::OfResource(0, 2400), ItemAnyInfo::OfResource(1, 60),
                                    ItemAnyInfo::OfItem(602300, 1, {1}), ItemAnyInfo::OfItem(100001, 3),
                                    ItemAnyInfo::OfItem(100002, 1), ItemAnyInfo::OfItem(100003, 2)},
                        .exp = 100});
    panel.OfferAgain("");
    panel.data_button.SetActive(true);
    panel.SetContinue(true);
}
void ShowDefeat(BattleCleanUI& panel) {
    panel.Open(SomeBattle(ExitGameType::Lose), true);
    panel.UpdateReward({});
    panel.OfferAgain("三张同样的卡合成五星");
    panel.SetContinue(true);
}

constexpr HallScreenRow screens[] = {
    HallScreen<SettlementUI>("mainui/settlement", "gve_settlementUIRoot"),
    HallScreen<SettlementReportUI>("mainui/settlement_report", "settlementReportUI"),
};
constexpr TrialRow trials[] = {
    Trial<BattleCleanUI, ShowVictory>("test/end_panel"),
    Trial<BattleCleanUI, ShowDefeat>("test/end_panel_lost"),
};

}  // namespace

namespace features {
extern const Feature settlement_screens{.screens = screens, .trials = trials};
}

}  // namespace game
