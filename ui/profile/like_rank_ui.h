#pragma once

#include "net/messages/profile_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"
#include "ui/players/player_row.h"

namespace game {

struct LikeRankRow {
    S2C_LikeUserInfo player;
    int32_t rank = 0;  // from 1
};

// A player who likes another one, and how often he has done so.
class LikeRankItem : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const LikeRankRow& row);

    Widget<Picture> medal;
    Widget<Text> sort, like_num;
};
struct LikeRankGridAdapter : ListOf<LikeRankRow, LikeRankItem> {};

// The players who like this one most, this week or in all.
class LikeRankUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open(int32_t player);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close, btn_week, btn_total;
    Widget<Text> like_num;
    Widget<LikeRankGridAdapter> likeRankGridAdapter;

  private:
    void SetPage(int page);
    void GetLikeRank(int64_t page);
    void Take(const S2C_LikeRankInfo& ranks);

    PagedItems<S2C_LikeUserInfo> rank_info_list_;
    int32_t session_id_ = PlayerCard::nobody;
    int32_t current_page_ = 0;  // 0 this week, 1 in all
};

}  // namespace game
