#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/hud/enemy_icon_ui.h"

namespace game {

// Base of the screen of a raid's phase, which lies over the field. A row of its feature tells for which phase
// it is:
//
//     constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidLevel2Phase2UI>(2, 1)};
//
// The screen hears events of the phase from its creation on, also while it's hidden (ListenForLife). A player
// who joins late gets the present state by the same events, so the screen must bear each of them twice. The
// line that tells beginners what the phase is about stands in raid_config.json.
class RaidPhaseUI : public BasicUIScreen {
  public:
    // Called once, as the phase begins. The data of the own player is there.
    virtual void InitData() = 0;
    // The frame in which the phase is lost; 0 when no time is set.
    virtual int32_t EndFrame() const { return 0; }
    // Whether the time until then reads as hours, minutes and seconds; else as "12s".
    virtual bool TellsHours() const { return false; }
    // Whether the waves have their usual place; if not, a boss has his bar there, and they stand below it.
    virtual bool ShowsWaves() const { return false; }
    // The width of what it shows beside the players' names, behind which they speak.
    virtual float BesideNames() const { return 0; }
    // Whether that may as well stand at the right edge, where it hides less of the field for some players.
    virtual bool MayStandAtTheRight() const { return BesideNames() > 0; }

  protected:
    static constexpr float bars_beside_names = 232;  // of each room's enemies
};

// The frame around a phase's screen: which phase it is, what is to be done, and how long there is time.
class RaidBattlePhaseUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // The screen of the present phase; null without one.
    RaidPhaseUI* Phase() const { return phase_.Get(); }

    Widget<SceneObject> phase_gob;  // the phase's own
    Widget<Button> phase_button;    // tells again what is to be done
    Widget<Text> phase_text;        // name of the phase, and the time that is left
    Widget<RaidBattleEnemyIconUI> raidBattleEnemyIconUI;
    Widget<SceneObject> begin_gob;
    Widget<Text> begin_title, begin_text;
    Widget<Button> begin_button;  // puts it away

  private:
    void InitData();
    void Explain();
    void ShowTime(int32_t end);

    engine::Ref<RaidPhaseUI> phase_;
    std::string name_;
    bool is_placed_ = false;     // where it hides least of the field
    int32_t seconds_ = -1;       // as last shown
    double explains_until_ = 0;  // seconds of the runtime
};

}  // namespace game
