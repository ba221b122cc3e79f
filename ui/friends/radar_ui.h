#pragma once

#include <array>
#include <cstdint>

#include "engine/ui/graphic.h"
#include "net/messages/friends_records.h"
#include "ui/players/player_icon_item.h"

namespace game {

// The picture of the radar: rings, and a ray that turns.
class RadarSweep final : public engine::Graphic {
  public:
    void OnStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float angle_ = 0;  // degrees
};

class RadarPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_Radar& player);

    int32_t session_id = PlayerCard::nobody;
    Widget<PlayerIconItem> iconItem;
    Widget<Text> name_text, distance;
    Widget<Button> follow_button;
};

// Players nearby who have this screen open, too. The server tells who comes and goes.
class RadarUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<RadarSweep> effect_gob;
    Widget<PlayerIconItem> self_icon_item;
    std::array<Widget<RadarPlayerItem>, 8> item_list;  // the nearest first

  private:
    void RadarFindFriend();
    void UpdateRadarPlayerList(const S2C_Radars& found);
    void RadarCancel(const D2D_SessionIdHolder& gone);
};

}  // namespace game
