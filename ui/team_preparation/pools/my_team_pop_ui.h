#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "ui/heroes/team_fetters.h"
#include "ui/heroes/team_info_pop.h"
#include "ui/team_preparation/team_editor.h"

namespace game::EVENT_DEFINE {

EVENT(TEAM_CHOOSE_HERO, int32_t)  // of the team that is being made

}  // namespace game::EVENT_DEFINE

namespace game {

class MyTeamPopUI;

// A hero of the team. A touch shows his bonds and a button that removes him.
class HeroRightItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hero);

    Widget<FetterNameItem> face;
    Widget<Button> hero_item_button, cancel_button;
    Widget<MyTeamPopUI> myTeamUI;

  private:
    int32_t skin_id_ = -1;
};

// Edits a team for duels.
class MyTeamPopUI : public TeamEditor {
  public:
    static constexpr int32_t population_limit = 21;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens a team. `pvp_mode` 1 is for fair duels, in which everybody has the same heroes. Heroes of the ban
    // pool can't join; -1 for no pool.
    void Open(int32_t pool_index, int32_t pvp_mode, int32_t ban_card_index);
    void Save() override;

    void GoToCardPool(int32_t hero) override;
    // Removes a hero. If his bonds were shown, those of the hero before him are shown next.
    void CancelBanPool(int32_t hero) override;
    static int32_t GetPopulationLimit() { return population_limit; }

    int32_t cur_choose_hero_id = -1;

    std::array<Widget<Button>, 3> colour_buttons;  // blue, purple, gold
    Widget<Text> ban_count;                        // population of the whole team
    struct HeroList : GridOf<int32_t, TeamHeroCard> {
      protected:
        void Draw(TeamHeroCard& card, const int32_t& hero, int) override {
            card.shows_skin_name = true;
            card.SetData(hero);
        }
    };
    Widget<HeroList> hero_list;
    struct TeamList : GridOf<int32_t, HeroRightItem> {};
    Widget<TeamList> team_list;
    Widget<TeamRightDownInfo> teamRightDownInfo;
    Widget<Button> fetter_button;
    Widget<TeamInfoPop> teamInfoPopUI;

  protected:
    bool IsChanged() const override;
    void Cancel() override;

  private:
    void GetBanCardInfo(const S2C_BanCardPoolList& pools);
    void SetTeam(const S2C_RecommondBattleArrays& teams);
    void TakeTeams(const S2C_RecommondBattleArrays& teams);
    void RefreshChooseTeam(const D2D_BattleArray& team);
    void RefreshCurChooseHero(int32_t hero);
    void Refresh();
    void RefreshLeftList();
    void RefreshRightList();
    void Screen(int32_t colour);

    std::vector<int32_t> current_card_pool_map_;  // as the server has stored it
    int32_t pvp_mode_ = 0;
    int32_t choose_color_ = -1;
    Question teams_;
};
using MyTeamBasicGridAdapter = MyTeamPopUI::HeroList;

}  // namespace game
