#include "ui/battle/battle_stage.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "battle/loop/show.h"
#include "engine/core/guard.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/crystals.h"
#include "ui/battle/effects/damage_tips_system.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/effects/fallen_cities.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/effects/hp_bar_layer.h"
#include "ui/battle/effects/pad_countdowns.h"
#include "ui/battle/effects/portals.h"
#include "ui/battle/effects/unit_marks.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/field/path_effect.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/notices/battle_tips_manager.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/dialog_manager.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/pet_model_manager.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Bind;
using engine::Display;

namespace {

constexpr int below_all_screens = -2;

template <class Part>
StagePart& The() {
    return Part::Instance();
}

// In this order; they leave in the opposite one.
constexpr StagePart& (*parts[])() = {
    The<BattleField>,        // turns the battle's places into metres
    The<RangeMarkers>,       // on its ground
    The<PathEffect>,         // the same
    The<PlacingView>,        // the same, while a hero is dragged
    The<BattleUnits>,        // enemies and summons
    The<HeroModeManager>,    // heroes
    The<PetModelManager>,    // and their players' pets
    The<Flights>,            // know where all of them are now
    The<BattleEffects>,      // also where a flight ends
    The<FallenCities>,       // break with effects
    The<Portals>,            // close with effects
    The<Crystals>,           // strike with flights
    The<UnitFigures>,        // draws whom the others have shown
    The<UnitMarks>,          // on them
    The<PadCountdowns>,      // above the world
    The<HpBarLayer>,         // above them
    The<Drops>,              // fly up to the screens
    The<DamageTipsSystem>,   // above the bars
    The<DialogManager>,      // above all
    The<BattleTipsManager>,  // only tells others
};

template <class Call>
void ForAll(const Call& call) {
    for (const auto part : parts) engine::Guard("battle stage", [&] { call(part()); });
}
template <class Call>
void ForAllBackwards(const Call& call) {
    std::for_each(std::rbegin(parts), std::rend(parts),
                  [&](const auto part) { engine::Guard("battle stage", [&] { call(part()); }); });
}

}  // namespace

class StageDrawer final : public engine::Component {
  public:
    // The frame in which a field comes has enough to do: all screens of the battle are made, too. Who goes on
    // where he is must not see it go.
    explicit StageDrawer(bool at_once) : draws_(at_once) {}

    void OnShow() override {
        if (Display::Exists())
            Display::Current().AddOverlay(below_all_screens, Bind<&StageDrawer::Paint>(this));
    }
    void OnLateStep() override {
        if (std::exchange(draws_, true)) BattleStage::Instance().Draw();
    }
    void OnHide() override {
        if (Display::Exists()) Display::Current().RemoveOverlay(Bind<&StageDrawer::Paint>(this));
    }

  private:
    void Paint(engine::Painter& painter) { painter.Draw(BattleStage::Instance().above_); }

    bool draws_;
};

void BattleStage::Enter(const StageStart& start) {
    Clear();
    is_entered_ = true;
    has_missed_some_ = false;
    engine::SceneObject& root = engine::SceneObject::Make("battle stage");
    root_ = root;
    ForAll([&](StagePart& part) { part.Enter(start, root); });
    engine::SceneObject::Make("battle camera", root).Add<CameraMove>(start.cameras, start.goes_on);
    root.Add<StageDrawer>(start.goes_on);
}

void BattleStage::Update() {
    if (!is_entered_) return;
    if (!IsShownLive()) {
        has_missed_some_ = true;
        return;
    }
    if (std::exchange(has_missed_some_, false)) ForAllBackwards([](StagePart& part) { part.Clear(); });
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    ForAll([&](StagePart& part) { part.Follow(seconds); });
}

void BattleStage::Draw() {
    above_.Clear();
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !Display::Exists()) return;
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    texts_.BeginFrame();
    const StageFrame frame(Display::Current().World(), above_, texts_, *camera, seconds);
    ForAll([&](StagePart& part) { part.Draw(frame); });
}

void BattleStage::Exit() {
    if (!std::exchange(is_entered_, false)) return;
    ForAllBackwards([](StagePart& part) { part.Exit(); });
}

void BattleStage::Clear() {
    Exit();
    ForAllBackwards([](StagePart& part) { part.Clear(); });
    above_.Clear();
    if (root_) root_->Destroy();
}

}  // namespace game

INSTANCE(game::BattleStage)
