#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle.h"
#include "ui/base/ui_drop_down.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {

// As large as they come into a battle.
class TeamHeroItem final : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(int32_t hero);

    Widget<SceneObject> portrait_gob;  // where that is seen
    Widget<SceneObject> hero_portrait;
};
struct PrepareForWarMyTeamListAdapter : GridOf<int32_t, TeamHeroItem> {};

// Which of the saved teams a preset takes along. There are some of two kinds on each side: for waves and for
// the abyss, for usual and for fair duels.
class PrepareForWarMyTeamUI : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // For whoever sees the room's presets before this page.
    void AskForTeamsOf(GameMode room);
    void Take(const S2C_RecommondBattleArrays& teams);

    // Sorted: whom the player owns, the rarest, and then by their numbers.
    static std::vector<int32_t> InOrder(std::vector<int32_t> heroes);

    Widget<Text> team_name, count_text;
    Widget<Button> edit_button, recommend_button;
    Widget<PrepareForWarMyTeamListAdapter> myTeamListAdapter;
    Widget<SceneObject> no_gob;      // nobody is in the team
    Widget<SceneObject> no_use_gob;  // there is no team
    Widget<UIDropDown> mode_dropdown;

    int32_t choose_team_index = -1;
    int32_t choose_mode = -1;  // 1 or 2

  private:
    bool IsRefreshList() const;
    void ModeChange(int32_t value);
    void AskForTeams();
    void PreloadBattleMap();
    void UpdateInfo() override;
    void Edit();
    void Recommend();

    std::vector<D2D_BattleArray> teams_;  // of this kind
};

}  // namespace game
