#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "ui/tower/tower_screen.h"

namespace game {

// What the climb has gained since a lower level: stars for its heroes, and room for more of them.
struct TowerLevelUp {
    explicit TowerLevelUp(int32_t level_before);

    std::string what, population;
};

// How a relic or a piece of equipment is called and looks; nothing for anything else.
struct TowerFind {
    explicit TowerFind(const TowerItemInfo& info);

    std::string name, icon;
};

// Shows the name of a chapter when it begins.
class TowerChapterChangeUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t chapter);
    void Close() { Object().SetActive(false); }

    Widget<Text> num_text, name_text, desc_text;
    Widget<Button> close_button;
};

// Shows what the climb has just won or lost, one change after the other.
class TowerItemChangeUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void ChangeTip(const TowerItemInfo& info);

    Widget<SceneObject> show_gob;
    Widget<Picture> icon;
    Widget<Text> desc_text;

  private:
    void DoMoveing();
    void CompleteDoRoll();

    std::deque<TowerItemInfo> items_;
    bool is_move_ = false;
};

// Shows a relic that was just found.
class TowerCollectRewardUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const TowerItemInfo& info);
    void Close() { Object().SetActive(false); }

    Widget<Button> bg_button;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text, story_text;
    Widget<Button> close_button;
};

}  // namespace game
