#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/area.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct HostedEnemy {
    std::string picture, name;
};

// A row of a HostedScreenUI: a level, a boss, or anything else that the player can begin.
struct HostedRow {
    enum class State { Done, Open, Locked };

    State state = State::Open;
    std::string picture;     // an address, whose /icon and /portrait are shown
    std::string name, note;  // a note is a few words
    std::string desc;
    std::vector<HostedEnemy> enemies;
    std::vector<ItemAnyInfo> rewards;
    std::string start_text;
    int32_t cost = 0;  // of what runs out, see HostedPage
    std::function<void()> start;
    // A second button for the row; null without one.
    std::string other_text;
    std::function<void()> other;
};

struct HostedPage {
    std::string title;
    std::string backdrop = "backdrop/tower";
    std::string purse;             // how much the player has of what runs out: "94/100"
    std::function<void()> refill;  // sells him more of it
    std::vector<HostedRow> rows;
    int chosen = 0;  // at first
    // Up to three pages like this one, such as harder levels, and which of them is open.
    struct Option {
        std::string name;
        std::function<void()> open;
    };
    std::vector<Option> options;
    int option = 0;
};

class HostedItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HostedRow& row, bool is_chosen, const std::function<void()>& choose);

    Widget<Button> row_button;
    Widget<Picture> row_icon, done_icon, lock_icon;
    Widget<Text> row_name, row_note;

  private:
    void Choose() { choose_(); }

    std::function<void()> choose_;
};

struct HostedItemModel {
    HostedRow row;
    bool is_chosen = false;
    std::function<void()> choose;
};
struct HostedListAdapter : GridOf<HostedItemModel, HostedItem, &HostedItemModel::row,
                                  &HostedItemModel::is_chosen, &HostedItemModel::choose> {
    void SetData(const std::vector<HostedRow>& rows, int chosen, const std::function<void(int)>& choose) {
        int next = 0;
        Fill(rows, [&](const HostedRow& row) {
            const int place = next++;
            return HostedItemModel{row, place == chosen, [choose, place] { choose(place); }};
        });
    }
};

class HostedEnemyItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const HostedEnemy& enemy);

    Widget<Picture> enemy_icon;
    Widget<Text> enemy_name;
};

// Stands in for a screen that scripts may bring: a list, the description of the chosen row, and a button that
// begins it.
class HostedScreenUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open(HostedPage page);
    // The same page with new data: a row that the player has chosen stays so.
    void Refresh(HostedPage page);
    void Choose(int row);

    Widget<engine::PaintedPicture> landscape;
    Widget<Button> hosted_back_button;  // the screen's state listens to it
    Widget<Text> title_text;
    Widget<SceneObject> purse_gob;
    Widget<Text> purse_text;
    Widget<Button> refill_button;
    std::array<Widget<Button>, 3> option_buttons;
    Widget<HostedListAdapter> hosted_list;
    Widget<Picture> large_portrait;  // in place of a list of one
    Widget<Picture> portrait;
    Widget<SceneObject> tall_gob;  // the picture where no enemies are told
    Widget<Picture> tall_portrait;
    Widget<Text> name_text, note_text, desc_text;
    Widget<SceneObject> enemies_gob, rewards_gob;
    engine::Template<HostedEnemyItem> enemy_template;
    Widget<RewardIcons> reward_icons;
    Widget<Button> start_button;  // gold
    Widget<Button> other_button;  // takes the left half of its place
    Widget<SceneObject> cost_gob;
    Widget<Text> cost_text;

  private:
    void Start();
    void PlaceDescription(bool is_wide);
    void ShowButtons(const HostedRow& row);

    HostedPage page_;
    bool is_new_ = false;                  // scrolls to the chosen row
    bool has_chosen_ = false;              // the player himself, and not the page
    std::function<void()> start_, other_;  // of the chosen row
    engine::AreaLayout desc_place_, start_place_;
    RowPool<HostedEnemyItem> enemies_;
};

// Answers for any page that only scripts have: it's still to come.
class PlainPageUI : public HostedScreenUI {
  public:
    void OnShow() override;
};

}  // namespace game
