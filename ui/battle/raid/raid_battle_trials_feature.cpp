// For --screen: what all raids have on their screen.
#include "app/battles/battle_end.h"
#include "app/feature.h"
#include "app/settlement/raid_finale.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/raid/dragon_boss_detail_ui.h"
#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/raid_battle_canvas.h"
#include "ui/battle/raid/raid_battle_tips_ui.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_phase_one_ui.h"
#include "ui/battle/raid/raid_trial.h"
#include "ui/battle/raid/room_enemies.h"

namespace game {

namespace {

void LoseCrystals(RaidPhaseUI& screen) {
    int32_t room = 0;
    for (const auto& bar : static_cast<RaidPhaseOneUI&>(screen).hpItems) bar->InitData(room++, 100, 100);
    EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP.Raise(0, 92);
    EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP.Raise(1, 55);
    EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP.Raise(2, 18);
}

void ShowHud(BattleUI&) {
    RaidTrial::Begin(1, 0);
}
void ShowVote(VotePanel& panel) {
    RaidTrial::Begin(2, 1);
    panel.Open(RaidTrial::Vote());
}
void ShowDragons(DragonBossHpUI& bar) {
    RaidTrial::Begin(1, 2);
    RaidDragons::Instance().Show(0, RaidDragons::red);
    RaidDragons::Instance().Show(1, RaidDragons::white);
    bar.Open(90'000'000);
    bar.UpdateBossHp(58'100'000);
    bar.SetBoss("赤霆", "hero/601100");
    bar.SetState("在我方");
}
void ShowEnemies(RoomEnemies& enemies) {
    RaidTrial::Begin(2, 1);
    for (int32_t smid = 1; smid <= 4; ++smid) {
        enemies.UpdateEnemyHp(0, smid, 1'000'000, 1'000'000);
        enemies.UpdateEnemyHp(0, smid, 230'000 * smid, 1'000'000);
        enemies.UpdateEnemyHp(1, 10 + smid, 800'000, 1'000'000);
    }
    enemies.UpdateKillEnemy(0, 2);
}
void ShowRoles(DragonBossDetailUI& screen) {
    RaidTrial::Begin(1, 2);
    screen.Init();
    screen.Open(0, 1, 3'216'000, 8'402'000);
}
void ShowFall(RaidBattleSceneCanvasUI&) {
    RaidTrial::Begin(1, 2);
    RaidDragons::Instance().Show(0, RaidDragons::red);
    RaidDragons::Instance().Show(1, RaidDragons::white);
    PlayRaidFinale({.exit = ExitGameType::Win});
}
void ShowTip(RaidBattleTipsUI& screen) {
    screen.ShowTips(9);
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<1, 0, LoseCrystals>>("raid/1.0", RaidTrial::battle),
    Trial<BattleUI, ShowHud>("raid/battleUI", RaidTrial::battle),
    Trial<VotePanel, ShowVote>("raid/vote", RaidTrial::battle),
    Trial<DragonBossHpUI, ShowDragons>("raid/dragons", RaidTrial::battle),
    Trial<RoomEnemies, ShowEnemies>("raid/enemies", RaidTrial::battle),
    Trial<DragonBossDetailUI, ShowRoles>("raid/roles", RaidTrial::battle),
    Trial<RaidBattleSceneCanvasUI, ShowFall>("raid/finale", RaidTrial::battle),
    Trial<RaidBattleTipsUI, ShowTip>("raid/tip", RaidTrial::battle),
};

}  // namespace

namespace features {
extern const Feature raid_battle_trials{.trials = trials};
}

}  // namespace game
