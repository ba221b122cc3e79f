#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/players/player_row.h"

namespace game {

// A place of a leaderboard, as every mode shows it.
struct RankLine {
    static constexpr int32_t unranked = 0;

    int32_t rank = unranked;  // from 1
    PlayerCard player;
    std::string facts;  // how, and when
    std::string score;
    Callback<void()> recommend = {};  // leads to how he has done it
};

// The first three have a medal.
void ShowRank(const Widget<Picture>& medal, const Widget<Text>& rank_text, int32_t rank);

// A player with his rank.
class RankFace : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RankLine& line);

    Widget<Picture> medal;
    Widget<Text> rank_text;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, facts_text, score_text;
    Widget<Button> recommend_button;

  private:
    Callback<void()> recommend_;
};
struct RankListAdapter : ListOf<RankLine, RankFace> {};

// A leaderboard with the player's own place below it. The modes ask for theirs, and make lines of the answer.
// Several boards may hear the same message: each takes one answer for each time that it has asked.
//
//     board->Wait();
//     Server::Send(C2S_MESSAGE_TYPE::TOWER_RANK_LIST, {.int_value = 1});
//
//     void TowerHomeRankUI::Take(const S2C_TowerRankListInfo& ranks) {
//         if (board->TakesAnswer()) board->Show(LinesOf(ranks), OwnLine(ranks));
//     }
class RankBoard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Wait() { is_waiting_ = true; }
    bool TakesAnswer() { return std::exchange(is_waiting_, false); }
    // Who isn't ranked is shown as he is known here.
    void Show(std::vector<RankLine> lines, RankLine own);

    Widget<RankListAdapter> rankListAdapter;
    Widget<SceneObject> no_rank_gob;
    Widget<RankFace> self_rank_item;

  private:
    void Fill() { rankListAdapter->SetData(lines_); }

    std::vector<RankLine> lines_;
    bool is_waiting_ = false;
};

}  // namespace game
