#pragma once

#include "ui/battle/raid/challenge_vote.h"
#include "ui/battle/raid/level_4/raid_level4_map_ui.h"
#include "ui/battle/raid/raid_hp_items.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// Players vote for a hunt, beat their clones, and solve a treasure map together.
class RaidLevel4Phase2UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void InitData() override;
    int32_t EndFrame() const override;
    bool ShowsWaves() const override { return true; }

    Widget<ChallengeVote> challengeVotingUI;
    Widget<RaidEnemyHpItem> bossHpUI;  // the own clone
    Widget<Text> progress_text;        // maps that are solved
    Widget<engine::ProgressBar> progress_bar;
    Widget<Button> open_map_button;
    Widget<RaidLevel4MapUI> mapUI;

  private:
    void InitVote(int32_t wait);
    void UpdateHp(int32_t current) { current_hp_ = current; }
    void UpdateBossHp(const engine::BigInt& hp, const engine::BigInt& total_hp);
    void RefreshKillBoss(int32_t session_id);
    void ChangeState(int32_t step);
    void ShowMapUI();

    int32_t total_hp_ = 0, current_hp_ = 0, shown_hp_ = -1;
    int32_t hunted_hp_ = -1;  // before the hunt; -1 without one
};

}  // namespace game
