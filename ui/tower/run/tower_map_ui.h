#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/scroll_view.h"
#include "ui/tower/heroes/tower_recruit_hero_ui.h"
#include "ui/tower/run/tower_bars.h"
#include "ui/tower/run/tower_event_ui.h"
#include "ui/tower/run/tower_map_node.h"
#include "ui/tower/run/tower_shop_ui.h"
#include "ui/tower/run/tower_tips.h"

namespace game {

struct TowerNextStepPathVO;
class TowerWarHeroUI;

// A line in the details of a battle: an effect of the week.
class TowerMapNodeSkillItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& address, const std::string& text);

    Widget<Picture> icon;
    Widget<Text> desc_text;
};

// A line of the legend, which explains a kind of node.
class TowerNodeLegendItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(TowerLevelType type);

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
};

// The details of the node that the player has touched, with the button that leads there.
class TowerMapNodeDetailUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t node);
    void Close();

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<SceneObject> skill_parent;
    engine::Template<TowerMapNodeSkillItem> skill_template;
    Widget<Button> into_button, close_button;
    Widget<TowerMapUI> mapUI;

  private:
    void IntoClick();
    void Go();

    RowPool<TowerMapNodeSkillItem> skill_items_;
    int32_t choose_id_ = 0;
    TowerLevelType choose_type_ = TowerLevelType::events;
};

// A chapter of the tower, from the lowest floor up. If the last node of a chapter is still being played when
// the climb has already gone on, the map only shows the next chapter after that.
class TowerMapUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(bool draws_lines);
    void Close() { Object().SetActive(false); }
    // Leads back to the home, or to the activity that this tower belongs to.
    void Leave();

    void ChooseNode(int32_t node);
    // Opens the screen for the event of the current node.
    void ChoosePathFinish();
    // Called when the event of the current node is over.
    void LeaveNode();
    // Opens the list of heroes who can join, if there are any.
    void OpenRecruits();
    void UpdateInfo();

    int32_t GetChooseId() const { return choose_id_; }
    void ForgetChosen();
    Widget<TowerMapNodeItem> GetMapNodeItem(int32_t id) const;
    int32_t ShownChapter() const { return shown_chapter_; }
    int32_t ShownLevel() const { return shown_level_; }  // floors of it that were climbed

    Widget<Text> floor_text;
    Widget<engine::ScrollView> scrollView;
    engine::Template<TowerMapFloorItem> floor_template;
    Widget<TowerTeammateItem> pre_teammate_item, next_teammate_item;
    Widget<TowerTopUI> topUI;
    Widget<TowerButtomUI> buttomUI;
    Widget<SceneObject> hint_gob;  // explains the signs of the map until a node is touched
    std::array<Widget<TowerNodeLegendItem>, 8> legend;  // in the place of the detail
    Widget<Button> close_button;
    Widget<TowerMapNodeDetailUI> nodeDetailUI;
    Widget<TowerWarHeroUI> warHeroUI;
    Widget<TowerShopUI> shopUI;
    Widget<TowerEventUI> eventUI;
    Widget<TowerRecruitHeroUI> recruitHeroUI;
    Widget<TowerCollectRewardUI> collectRewardUI;
    Widget<TowerChapterChangeUI> chapterChangeUI;

  private:
    bool IsHeldBack() const { return shown_chapter_ != Climb().chapter; }
    static std::vector<const TowerNextStepPathVO*> PathsIn(int32_t chapter);
    void InitMapNode(int32_t chapter);
    engine::Routine DrawLines(bool is_animated);
    void UpdateFloorList();
    void FollowClimb();
    void TakePath();
    void MapMove();
    void ShowTeammate();

    RowPool<TowerMapFloorItem> floors_;
    int32_t floor_count_ = 0;
    int32_t shown_chapter_ = 0, shown_level_ = 0;
    int32_t choose_id_ = 0;
    bool is_battle_continue_ = false;
};

}  // namespace game
