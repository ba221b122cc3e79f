#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Base of what a phase of a raid shows over the field. A row of its feature puts it there:
//
//     constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidLevel2Phase2UI>(2, 1)};
//
// Whatever happens in the phase, it hears from its creation on, also while it's hidden (ListenForLife). Who
// comes late gets the present state by the same events, so it bears each of them twice.
// What the phase is about, in one line for who begins it, stands in raid_config.json.
class RaidPhaseUI : public BasicUIScreen {
  public:
    // Once, as the phase begins. The own player is there.
    virtual void InitData() = 0;
    // The frame in which the phase is lost; 0 when no time is set.
    virtual int32_t EndFrame() const { return 0; }
    // Whether the waves are told above the field; else a boss has his bar there.
    virtual bool ShowsWaves() const { return false; }
};

// The frame around it: which phase it is, what is to be done, and how long there is time.
class RaidBattlePhaseUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Null while none is there.
    RaidPhaseUI* Phase() const { return phase_.Get(); }

    Widget<SceneObject> phase_gob;  // the phase's own
    Widget<Button> phase_button;    // tells again what is to be done
    Widget<Text> phase_text;        // its name, and the time that is left
    Widget<SceneObject> begin_gob;
    Widget<Text> begin_title, begin_text;
    Widget<Button> begin_button;  // puts it away

  private:
    void InitData();
    void Explain();
    void ShowTime(int32_t end);

    engine::Ref<RaidPhaseUI> phase_;
    std::string name_;
    int32_t seconds_ = -1;       // as shown
    double explains_until_ = 0;  // seconds of the runtime
};

}  // namespace game
