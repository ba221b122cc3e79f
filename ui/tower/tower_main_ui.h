#pragma once

#include <cstdint>

#include "ui/battle/perks/hykes_tips_ui.h"
#include "ui/tower/heroes/tower_war_hero_ui.h"
#include "ui/tower/home/tower_home_ui.h"
#include "ui/tower/run/tower_battle_result_ui.h"
#include "ui/tower/run/tower_map_ui.h"
#include "ui/tower/run/tower_prepare_ui.h"

namespace game {

// What the tower opens with.
enum class TowerUI : int32_t { None, HOME, PREPARE, MAP, BATTLE_RESULT, BATTLE_FINISH };

// All of the tower but its battles. It decides, whenever the server has told of a climb, where that goes on.
class TowerMainUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(TowerUI page);
    void OpenActivity() { Object().SetActive(true); }
    void Close();
    // Asks for a climb to go on with: the player's own, or with an index that of a team.
    void GetBattleContinueArchive(int32_t archive_index);
    void RefreshTeamTowerInfo(const S2C_TeamTowerInfo& info);

    Widget<TowerHomeUI> homeUI;
    Widget<TowerPrepareUI> prepareUI;
    Widget<TowerMapUI> mapUI;
    Widget<TowerWarHeroUI> warHeroUI;
    Widget<TowerCollectUI> collectUI;
    Widget<TowerBattleResultUI> battleResultUI;
    Widget<TowerBattleFinishUI> battleFinishUI;
    Widget<TowerItemChangeUI> itemChangeUI;
    Widget<HykesTipsUI> hykesTipsUI;
    Widget<Button> close_button;  // its state leads back

  private:
    void TakeClimb();
    void TakeRewards(const S2C_TowerBattleRewards& rewards);
    void ShowClimb();
    void Begin();
    void ContinueAfterBattle();
    void LeaveEnd();
    void AskAgain();
    void ShowPerk();
    void ShowRelics();

    bool is_battle_continue_ = false;
};

}  // namespace game
