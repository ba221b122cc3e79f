#pragma once

#include <array>
#include <cstdint>

#include "base/ordered_map.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A perk that a player had. A touch describes it.
class SettlementPerk : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hykes_id, int32_t active_buff_id);

    Widget<Picture> icon;
    Widget<Button> btn_tips;

  private:
    void TipsBtnClick() const;

    int32_t hykes_id_ = 0;
    int32_t active_buff_id_ = -1;
};

// All perks of a player.
class SettlementHykesItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const tolvi::OrderedMap<int32_t, int32_t>& hykes_dict);  // buff by perk

    Widget<SceneObject> hykes_parent;
    engine::Template<SettlementPerk> hykes_icon;

  private:
    RowPool<SettlementPerk> icons_;
};

// A number by which the players are compared, with a column for each of them.
class SettlementDataItem : public BasicUIScreen {
  public:
    static constexpr size_t columns = 4;
    using Players = std::array<int32_t, columns>;  // session ids, 0 where nobody is

    void ListFields(engine::FieldList& list) override;

    // A free seat keeps its column, or with `shows_free_seats` false the others stand in the middle.
    void SetData(PlayerStatisType type, const Players& session_ids, bool shows_free_seats);

    Widget<Text> name_text;
    std::array<Widget<Text>, columns> value_text;
    std::array<Widget<SettlementHykesItem>, columns> hykes_items;
    Widget<class SharesBar> shares_bar;  // of two sides that have fought each other
};

struct DetailDataHeroItemModel {
    PlayerStatisType by = PlayerStatisType::DAMAGE;
    SettlementDataItem::Players session_ids;
    bool shows_free_seats = false;
};
struct SettlementDataListAdapter
    : ListOf<DetailDataHeroItemModel, SettlementDataItem, &DetailDataHeroItemModel::by,
             &DetailDataHeroItemModel::session_ids, &DetailDataHeroItemModel::shows_free_seats> {};
using PvpPlaybackSettlementListBasicGridAdapter = SettlementDataListAdapter;

}  // namespace game
