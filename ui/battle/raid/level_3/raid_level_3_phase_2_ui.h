#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "engine/math/big_int.h"
#include "ui/battle/raid/challenge_vote.h"
#include "ui/battle/raid/level_3/brief_notice.h"
#include "ui/battle/raid/level_3/compass_wheel.h"
#include "ui/battle/raid/raid_hp_items.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// The compass, and what the own room can do now to win with it.
class RaidCompassUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void Open(int32_t step);
    // In round 1 the clones of the first room decide how large the arc is, in round 2 those of the second
    // room where it lies.
    void SetState(int32_t round);
    void Close() { Object().SetActive(false); }

    Widget<CompassWheel> wheel;
    Widget<Text> tip_text, cd_text;
    Widget<ProgressBar> change_bar;

  private:
    void Explain();
    CompassArc Arc(int32_t end) const;
    std::string_view TipOfPointer(const CompassArc& arc, int32_t pointer, int32_t end) const;
    int32_t LengthOfRound() const;

    int32_t current_step_ = 0;
    int32_t round_ = 0;
    std::string_view pointer_tip_;  // key
};

// A vote, then clones, then the pointer: again and again until the power is enough.
class RaidLevel3Phase2UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void InitData() override;
    int32_t EndFrame() const override;
    bool ShowsWaves() const override { return true; }

    Widget<ChallengeVote> challengeVote;
    Widget<SceneObject> power_gob;
    Widget<Text> power_text;
    Widget<ProgressBar> power_bar;
    Widget<RaidCompassUI> compassUI;
    std::array<Widget<RaidEnemyHpItem>, 2> enemy_hp_items;  // clones, by room
    Widget<Button> attack_button, stop_attack_button;       // whether the own damage turns the pointer
    Widget<BriefNotice> getExpUI;

  private:
    void UpdatePhase3Index(int32_t step) { current_step_ = step; }
    void ChangeStep();
    void UpdateWheel(int32_t round);
    void UpdateEnemyHp(int32_t room, const engine::BigInt& hp, const engine::BigInt& total_hp);
    void UpdateHp(int32_t missing);
    void UpdateDamageType(bool is_effective);
    void CloseEnemies();

    int32_t current_step_ = 0, shown_step_ = 0;
    bool has_gained_ = false;  // power, since the step began
    int32_t total_hp_ = 0;     // power that is needed
    int32_t current_hp_ = -1;  // power that there is; -1 before it's known
};

}  // namespace game
