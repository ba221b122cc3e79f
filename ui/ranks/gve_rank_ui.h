#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "engine/templates/fields.h"
#include "net/messages/gve_records.h"
#include "ui/base/row_pool.h"
#include "ui/ranks/rank_board.h"

namespace game {

enum class GVE_Rank_Type : int32_t { Nothing = -1, SMALL = 0, BIG = 1 };

namespace EVENT_DEFINE {
EVENT(GVE_RANK_OPEN_TYPE, GVE_Rank_Type)  // how much of a level's ranks is shown
EVENT(RANK_SET_LOADING_STATE, bool)       // whether ranks are on their way
}  // namespace EVENT_DEFINE

// The leaderboard of a level for battles side by side.
class GveRankUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }
    void GetedRankList(const S2C_GVERankListInfo& ranks);

    Widget<Text> levelname_txt;
    Widget<SceneObject> loading_gob;
    Widget<RankBoard> board;
    Widget<Button> btn_close;

  private:
    void OnClose();
    static void RecommendBtnOnClick(int32_t player, int32_t level);
    static RankLine LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank);
};
using GveRankItem = RankFace;
using GveRankListAdapter = RankPlaces;

// A row of the small board: one of the first players, or the own one.
class GveRankSmallItem : public BasicUIScreen {
  public:
    static constexpr int32_t unranked = -1;

    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_GVERankFourPlayerInfo& info, int32_t rank) { ShowPlace(CardOf(info), rank); }
    void ShowPlace(const PlayerCard& player, int32_t rank);

    Widget<PlayerIconItem> player_icon;
    Widget<Picture> medal;
    Widget<Text> rank_text, player_name;
};
using GveRankSmallListAdapter = RowPool<GveRankSmallItem>;

// The first players of a level, and the player's own place. A touch opens the whole board.
class GveRankSmallUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<Button> open_button;
    Widget<Text> no_rank_text;
    engine::Template<GveRankSmallItem> rank_item;

  private:
    void GetedRankList(const S2C_GVERankFourListInfo& ranks);

    RowPool<GveRankSmallItem> rank_list_;
    Question question_;
};

// The players of one of these battles, sorted by damage. For a player without any damage to the last boss,
// the outcome is shown instead.
class GveRankPlayersPop : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Takes the members from the records of any mode.
    template <class Info>
    void Open(const std::vector<Info>& members, int32_t wave_index) {
        std::vector<Member> all;
        for (const Info& member : members) all.push_back({CardOf(member), engine::BigInt(member.damage)});
        Show(std::move(all), wave_index);
    }
    void Close() { Object().SetActive(false); }

    Widget<RankListAdapter> m_playerIconItemList;
    Widget<Button> m_closeButton;

  private:
    struct Member {
        PlayerCard player;
        engine::BigInt damage;
    };
    void Show(std::vector<Member> members, int32_t wave_index);
};
using RankGvePlayersPop = GveRankPlayersPop;

}  // namespace game
