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

struct BattleEnemyInfoVO;
class TowerWarHeroUI;

// Who waits there, or what the week has changed, in the detail of a battle.
class TowerMapNodeSkillItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& address, const std::string& text);

    Widget<Picture> icon;
    Widget<Text> desc_text;
};

// What a kind of node means.
class TowerNodeLegendItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(TowerLevelType type);

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
};

// The node that the player has touched, and the way there.
class TowerMapNodeDetailUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t node);
    void Close();

    Widget<Picture> icon;
    Widget<Text> name_text, gain_text, desc_text;
    Widget<SceneObject> skill_parent;
    engine::Template<TowerMapNodeSkillItem> skill_template;
    Widget<Button> into_button, close_button;
    Widget<TowerMapUI> mapUI;

  private:
    const BattleEnemyInfoVO* FoesOn(int32_t node) const;
    void IntoClick();
    void Go();

    RowPool<TowerMapNodeSkillItem> skill_items_;
    int32_t choose_id_ = 0;
    TowerLevelType choose_type_ = TowerLevelType::events;
};

// A chapter of the tower, from its lowest floor up. The climb may have gone on into the next chapter while
// the last node of this one is still being played: the map follows when it is left.
class TowerMapUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(bool draws_lines);
    void Close() { Object().SetActive(false); }
    // Home, or to the activity that this tower belongs to.
    void Leave();

    void ChooseNode(int32_t node);
    // Opens what the current node needs.
    void ChoosePathFinish();
    // What waited on the node is over.
    void LeaveNode();
    // Whoever waits to be recruited; nothing when nobody does.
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
    Widget<SceneObject> hint_gob;  // what there is on a map, as long as no node is touched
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
