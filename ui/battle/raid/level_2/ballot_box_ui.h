#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

class RaidPhaseTwoBallotBoxUI;

// A place of the equation; a gap also tells whose it is.
class RaidPhaseTwoBallotBoxQuestionItemUI : public BasicUIScreen {
  public:
    static constexpr int32_t undecided = -999;  // the room had no majority
    static constexpr int32_t nobody = -1;

    void ListFields(engine::FieldList& list) override;

    void RefreshData(int32_t value, int32_t room);
    void RefreshResult(bool is_right);

    Widget<SceneObject> gap_gob, own_gap_gob;
    Widget<Text> contentValueText, teamNameText;
};

// A value that the own room may put into its gap, and the players who are for it.
class RaidPhaseTwoBallotBoxOptionItemUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // The players who are for it are only shown to somebody who has voted.
    void RefreshData(int32_t value, const std::set<int32_t>& voters, bool has_voted);
    void SetChoose(bool is_chosen);

    Widget<Button> clickButton;
    Widget<Text> voteNumText;
    engine::Template<PlayerIconItem> voters_template;

  private:
    RowPool<PlayerIconItem> voters_;
};

// The riddle: an equation with a gap for each room. The players of a room vote on its own; all see what the
// others may choose from, and have chosen.
//
//     ballotBoxUI->Open();
//     ballotBoxUI->OpenResult(true);  // it was right, and the cannon fires
class RaidPhaseTwoBallotBoxUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void OpenResult(bool is_success);
    void Close() { Object().SetActive(false); }
    bool ShowsResult() const { return Object().Active() && is_result_; }

    int32_t limit = 0;  // frames of a riddle

    Widget<SceneObject> window_gob;
    Widget<Text> titleText, timerText;
    Widget<ProgressBar> timerBar;
    Widget<Button> hide_button;
    std::array<Widget<RaidPhaseTwoBallotBoxQuestionItemUI>, 7> questions;
    std::array<Widget<RaidPhaseTwoBallotBoxOptionItemUI>, 3> options;
    Widget<Text> other_teams_text;  // the values from which they choose
    Widget<Text> note_text;
    Widget<Button> choose_button;

  private:
    void UpdateSymbol();
    void DrawQuestions(const std::vector<int32_t>& values);
    void DrawOptions();
    void DrawOtherRooms();
    void UpdateResult();
    void CountDownUpdate();
    void ChooseOption(size_t option);
    void Vote();
    bool HasVoted() const;

    size_t choose_option_index_ = 0;
    bool is_result_ = false, is_success_ = false, is_late_ = false;
    int32_t close_time_index_ = -1;  // frame
    bool was_locked_ = false;        // when it was drawn
};

}  // namespace game
