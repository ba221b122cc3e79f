#pragma once

#include <cstdint>

#include "app/states/base_game_state.h"
#include "engine/math/vector.h"
#include "engine/scene/routine.h"
#include "engine/ui/widget.h"

namespace game {

class GuildWarMainUI;
struct S2C_GuildWarfarePlayerTeamInfo;
struct S2C_GuildWarfarePrepareInfo;

// The player looks at the map of the guild war, which is a scene of its own. When the state is asked for from
// the hall, the player stays there until the map is loaded, and then the state is entered once more.
class GameStateGuildWar final : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    void CloseUI() override;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Enter() override;
    void Update() override;
    void Exit() override;

  private:
    void SetOut();
    engine::Routine GoThere();
    void Close();
    engine::Routine GoBack();
    static void Forget();

    // Called again on each new connection, as news was lost meanwhile.
    void AskForWar();
    void GetedPrepareInfo(const S2C_GuildWarfarePrepareInfo& map) const;
    void GetedOperateTeam(const S2C_GuildWarfarePlayerTeamInfo& team) const;
    // A tap on the map is a touch that doesn't begin on a widget, and doesn't pull the map.
    void CheckTap();

    engine::Widget<GuildWarMainUI> panel_;  // goes with the map
    bool comes_from_battle_ = false;
    bool is_on_its_way_ = false;  // the map is being loaded, or the hall
    int64_t asked_on_ = 0;        // a connection's number
    bool began_on_map_ = false;
    engine::Vec2 pressed_at_;  // pixels
};

}  // namespace game
