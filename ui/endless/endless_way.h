#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "net/messages/gve_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/field/field_view.h"
#include "ui/endless/endless_key_ui.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A pad on the way into the abyss: its wave, and another player who has come that far.
class EndlessWayStop : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    enum class Place { Behind, Here, Next, Ahead };  // of the pad, from where the player stands
    void SetData(int32_t wave, int32_t reached, Place place);
    void SetPlayer(const S2C_GVERankPlayerInfo* run);

    Widget<SceneObject> done_gob, next_gob, ahead_gob;
    Widget<Text> done_text, next_text, ahead_text;
    Widget<SceneObject> player_gob;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_text;
};

// The way into a level of the abyss, with a pad for each band of waves that brings something. The player's
// hero stands where he has come to, enemies on the pads ahead, and the strongest one before the gate. Where a
// key opens the gate, it floats over an altar.
class EndlessWay : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void ShowLevel(int32_t level, int32_t key);
    // A way with so many pads, to a gate that faces the player.
    static FieldPlan PlanOf(int stops);
    // Players of the level's board to show on the way. They stay until another level is shown.
    void ShowPlayers(std::vector<S2C_GVERankPlayerInfo> runs);

    Widget<FieldView> field;
    engine::Template<EndlessWayStop> stop_template;
    Widget<SceneObject> own_gob;  // under the pad where the player stands, in place of its wave
    Widget<PlayerIconItem> own_icon;
    Widget<Text> own_text;
    Widget<SceneObject> key_gob;  // above the altar
    Widget<EndlessKeyEffectUI> endlessKeyEffectUI;
    Widget<EndlessKeyUI> endlessKeyUI;

  private:
    void ShowStops(int32_t key);
    void ShowAltar(int32_t key);
    void ShowField(FieldPlan plan, float top, float bottom);
    void PutOwn(size_t pad, int32_t reached);
    void PutPlayers();

    int32_t level_ = 0;
    bool has_altar_ = false;
    std::vector<int32_t> waves_;  // by pad
    std::vector<S2C_GVERankPlayerInfo> runs_;
    std::vector<Widget<EndlessWayStop>> stops_;
};

}  // namespace game
