#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/team_fetters.h"
#include "ui/heroes/team_info_pop.h"
#include "ui/tower/heroes/tower_recruit_hero_ui.h"

namespace game {

class TowerWarHeroTeamUI;
using BanPoolSavePopUI = MainConfirmUI;

// A hero of the line-up. A touch shows his bonds and a button that removes him.
class TowerWarHeroRightItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hero, bool is_current);

    Widget<SceneObject> choose;
    Widget<FetterNameItem> face;
    Widget<Button> hero_item_button, cancel_button;
    Widget<TowerWarHeroTeamUI> heroTeamUI;

  private:
    void ChooseClick();
    void CancelClick();

    int32_t skin_id_ = -1;
};

using TowerTeamRightDownUI = TeamRightDownInfo;
using TowerTeamFetterItem = TeamFetterItem;
using TowerTeamFetterHeroItem = FetterNameItem;

// The player chooses which heroes of the climb fight. The server is only told when he saves.
class TowerWarHeroTeamUI : public TowerScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    bool IsChoose(int32_t hero) const;
    void ChooseHero(int32_t hero);
    void CancelChooseHero(int32_t hero);
    void Toggle(int32_t hero);
    void ChooseRightHero(int32_t hero);

    int32_t GetAllPopulation() const;
    static int32_t GetPopulationLimit();

    std::array<Widget<Button>, 3> colour_buttons;  // blue, purple, orange
    Widget<Text> ban_count;                        // population and its limit
    Widget<TowerHeroGridAdapter> warHeroGridAdapter;
    engine::Template<TowerWarHeroRightItem> chosen_template;
    Widget<TowerTeamRightDownUI> teamRightDownInfoUI;
    Widget<Button> cancel_button, fetter_button, save_button, close_button;
    Widget<TeamInfoPop> teamInfoPopUI;
    Widget<BanPoolSavePopUI> poolSavePopUI;

  private:
    static constexpr int32_t all = -1, nobody = -1;

    void Refresh();
    void RefreshLeftList();
    void FillLeft();
    void RefreshRightList();
    void Screen(int32_t colour);
    void Cancel();
    void Save();
    void CheckSave();
    void OpenFetterUI();

    int32_t choose_color_ = all;
    int32_t cur_choose_hero_id_ = nobody;
    std::vector<int32_t> choose_hero_list_;
    RowPool<TowerWarHeroRightItem> chosen_;
};

}  // namespace game
