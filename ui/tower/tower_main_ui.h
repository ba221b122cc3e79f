#pragma once

#include <cstdint>

#include "ui/battle/perks/hykes_tips_ui.h"
#include "ui/tower/heroes/tower_war_hero_ui.h"
#include "ui/tower/home/tower_home_ui.h"
#include "ui/tower/run/tower_battle_result_ui.h"
#include "ui/tower/run/tower_map_ui.h"
#include "ui/tower/run/tower_prepare_ui.h"

namespace game {

// The page with which the tower opens.
enum class TowerUI : int32_t { None, HOME, PREPARE, MAP, BATTLE_RESULT, BATTLE_FINISH };

// All screens of the tower except its battles. When the server sends a climb, this opens the screen where it
// goes on.
class TowerMainUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(TowerUI page);
    void OpenActivity() { Object().SetActive(true); }
    void Close();
    // Between two battles, or before the first.
    bool IsClimbing() const;
    // Asks for a saved climb: with -1 the player's own, else that of a team.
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
    Widget<Button> close_button;  // its state listens to it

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
