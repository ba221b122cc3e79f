#pragma once

#include <array>
#include <cstdint>

#include "ui/players/player_icon_item.h"
#include "ui/settlement/settlement_data_item.h"

namespace game {

// A player of the battle: how strong his heroes on the field are, his perks, and whether he has left.
class PlayerInfoItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void InitData(int32_t session_id);

    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name, power;
    Widget<SceneObject> off_line;
    Widget<SettlementHykesItem> settlementHykesItem;

  private:
    void Refresh();
    void TakeQuit(int32_t) { Refresh(); }

    int32_t session_id_ = -1;
};

// All players of the battle. Where two sides fight, each has two rows.
class PlayerInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Button> close_button;
    Widget<Text> blue_text, red_text;
    std::array<Widget<PlayerInfoItem>, 4> playerInfoItems;
};

}  // namespace game
