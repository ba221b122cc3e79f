#include "ui/battle/battle_stage.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/show.h"
#include "battle/modes/wave_events.h"
#include "engine/core/guard.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/camera_move.h"

namespace game {

using engine::Bind;
using engine::Display;

namespace {

constexpr int below_all_screens = -2;

// In the order of their layers, from the lowest; parts leave in the opposite order.
const std::vector<StageRow>& Parts() {
    static const std::vector<StageRow> parts = [] {
        std::vector<StageRow> all;
        for (const Feature* feature : Features()) {
            all.insert(all.end(), feature->stage.begin(), feature->stage.end());
        }
        std::ranges::stable_sort(all, {}, &StageRow::layer);
        return all;
    }();
    return parts;
}

template <class Call>
void ForAll(const Call& call) {
    for (const StageRow& row : Parts()) engine::Guard("battle stage", [&] { call(row.part()); });
}
template <class Call>
void ForAllBackwards(const Call& call) {
    std::for_each(Parts().rbegin(), Parts().rend(),
                  [&](const StageRow& row) { engine::Guard("battle stage", [&] { call(row.part()); }); });
}

}  // namespace

class StageDrawer final : public engine::Component {
  public:
    // Usually the field is first drawn a frame later: the one in which it comes is busy enough with making
    // all screens of the battle. `at_once` is for a player who comes back to a field that he sees already: it
    // must not flicker.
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
    has_missed_some_ = true;  // it may go on for long
    // A short gap is over before the next frame of the screen.
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Listen(Bind<&BattleStage::TakeGap>(this));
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
    if (std::exchange(has_missed_some_, false)) {
        ForAllBackwards([](StagePart& part) { part.Clear(); });
        RunInBattle([] { LastingNews::Instance().TellAgain(); });
    }
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    ForAll([&](StagePart& part) { part.Follow(seconds); });
}

void BattleStage::Draw() {
    above_.Clear();
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !Display::Exists()) return;
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    texts_.BeginFrame();
    const StageFrame frame(Display::Current().World(), above_, texts_, camera->Sight(), seconds);
    ForAll([&](StagePart& part) { part.Draw(frame); });
}

void BattleStage::Exit() {
    if (!std::exchange(is_entered_, false)) return;
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Ignore(Bind<&BattleStage::TakeGap>(this));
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
