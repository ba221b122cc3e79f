#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The first gate of a lane, where the player's monsters begin.
std::optional<engine::Vec3> GateOfLane(int32_t lane);
// Where the sign above a gate is.
engine::Vec3 SignOfGate(engine::Vec3 gate);

// Above the gate of a lane: the monsters who wait there until those before them have gone. No other group can
// be sent meanwhile.
class JSKPMakeEmenyDoorItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void SetLane(int32_t lane);

    Widget<SceneObject> icon_parent;
    Widget<Picture> icon;
    Widget<SceneObject> door_effect;  // while the player looks for a gate

  private:
    int32_t lane_ = -1;
    std::string waiting_;  // as last shown
};

}  // namespace game
