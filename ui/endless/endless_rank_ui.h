#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "engine/ui/drop_down.h"
#include "net/messages/gve_records.h"
#include "ui/base/row_pool.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

using EndlessRankItem = RankFace;
using EndlessRankListAdapter = RankPlaces;
using EndlessRankPlayersPop = GveRankPlayersPop;

// The pages of a level's board.
enum EndlessRankPage : int32_t { runs_alone = 0, runs_together = 1 };

// The board of a level of the abyss. When it closes, the small board takes its place.
class EndlessRankUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level, int32_t page);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page);

    int32_t current_page = -1, current_level = -1;

    Widget<engine::DropDown> level_dropdown;
    Widget<Button> btn_one, btn_more, btn_help, btn_close;
    Widget<RankBoard> board;
    Widget<SceneObject> loading_gob;

  private:
    void Ask();
    void OnClose();
    void ChooseLevel(int index);
    void Take(const S2C_GVERankListInfo& ranks);
    static RankLine LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank);

    std::vector<int32_t> levelIDList_;
};

// A row of the small board: one of the first players, or the own one.
using EndlessRankSmallItem = GveRankSmallItem;
using EndlessRankSmallItem1 = GveRankSmallItem;
using EndlessRankSmallItem4 = GveRankSmallItem;
using EndlessRankSmallListAdapter = GveRankSmallListAdapter;

// The first players of a level, and the player's own place. A touch opens the whole board.
class EndlessRankSmallUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level, int32_t page);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page);

    // Called with the players of the board, and the player's own place: 0 for none.
    Callback<void(const std::vector<S2C_GVERankPlayerInfo>& runs, int32_t own_rank)> told;

    int32_t current_page = -1, current_level = -1;

    Widget<Button> btn_close;          // leads to the whole board
    Widget<Button> btn_change_server;  // to the other page
    Widget<Text> serverName;
    Widget<Text> no_rank_text;
    engine::Template<EndlessRankSmallItem> rank_item;

  private:
    void Ask();
    void OnClose();
    void Take(const S2C_GVERankListInfo& ranks);

    RowPool<EndlessRankSmallItem> ranks_;
    Question question_;
};

}  // namespace game
