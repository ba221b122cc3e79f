#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/battle_records.h"
#include "ui/base/ui_drop_down.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {

// A hero of the team, with the look that he has in battles.
class TeamHeroItem final : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(int32_t hero);

    Widget<SceneObject> portrait_gob;  // where that is seen
    Widget<SceneObject> hero_portrait;
};
struct PrepareForWarMyTeamListAdapter : GridOf<int32_t, TeamHeroItem> {};

// Shows which saved team a preset uses. There are two kinds for each family of modes: teams for waves and for
// the abyss, or for usual and for fair duels.
class PrepareForWarMyTeamUI : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The next time, the page begins with the first kind of teams again.
    void ForgetKind() { choose_mode = -1; }
    // The screen around this page calls these when its presets need the teams before the page is shown.
    void AskForTeamsOf(GameMode room);
    void AskForTeams();
    void Take(const S2C_RecommondBattleArrays& teams);

    // Sorted: the player's own first, then by rarity, then by id.
    static std::vector<int32_t> InOrder(std::vector<int32_t> heroes);

    Widget<Text> team_name, count_text;
    Widget<Button> edit_button;
    ScriptButton recommend_button{"OpenRecommendBattle"};
    Widget<PrepareForWarMyTeamListAdapter> myTeamListAdapter;
    Widget<SceneObject> no_gob;      // nobody is in the team
    Widget<SceneObject> no_use_gob;  // the preset has no team
    Widget<UIDropDown> mode_dropdown;

    int32_t choose_team_index = -1;
    int32_t choose_mode = -1;  // 1 or 2

  private:
    Question asked_;
    void ModeChange(int32_t value);
    void PreloadBattleMap();
    void UpdateInfo() override;
    void Edit();
    void Recommend();

    std::vector<D2D_BattleArray> teams_;  // of this kind
};

}  // namespace game
