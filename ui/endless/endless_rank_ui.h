#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "engine/ui/drop_down.h"
#include "net/messages/gve.h"
#include "ui/base/row_pool.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

using EndlessRankItem = RankFace;
using EndlessRankListAdapter = RankPlaces;
using EndlessRankPlayersPop = GveRankPlayersPop;

// Whose runs stand on the board of a level.
enum EndlessRankPage : int32_t { this_server = 0, all_servers = 1 };

// Who has gone deepest on a level of the abyss. Closed, it leaves its place to the small one.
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

// One of the first, or the player.
using EndlessRankSmallItem = GveRankSmallItem;
using EndlessRankSmallItem1 = GveRankSmallItem;
using EndlessRankSmallItem4 = GveRankSmallItem;
using EndlessRankSmallListAdapter = GveRankSmallListAdapter;

// The first ones of a level, and the player's own place. Touched, it opens the whole board.
class EndlessRankSmallUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level, int32_t page);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page);

    // Who stands on the board, and the player's own place there: 0 for none.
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
    int waits_for_ = 0;  // answers: the last one is what was asked for last
};

}  // namespace game
