#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/level_4/raid_level4_task_ui.h"
#include "ui/battle/raid/level_4/raid_level4_vote_ui.h"
#include "ui/battle/raid/raid_hp_items.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// Tasks and clones, then votes and the king. Beside the faces of the own room stands what players have before
// them: their clones, later their crystals, one room at a time.
class RaidLevel4Phase3UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;
    void InitData() override;
    int32_t EndFrame() const override;
    float BesideNames() const override { return 238; }
    bool MayStandAtTheRight() const override { return false; }  // each bar belongs to a face

    Widget<DragonBossHpUI> bossHpUI;
    Widget<Text> countdown_title_text;  // what the countdown is for
    Widget<ProgressBar> countdown_bar;
    std::array<Widget<Button>, 2> team_buttons;
    Widget<SceneObject> hp_title_gob;
    Widget<Text> hp_title_text;  // whose health is shown
    std::array<Widget<RaidEnemyHpItem>, 4> hpItems;
    Widget<Button> task_button;
    Widget<Picture> task_red_gob;  // the player can take another task
    Widget<Button> open_vote_button;
    Widget<RaidLevel4TaskMainUI> taskMainUI;
    Widget<RaidLevel4VoteUI> voteUI;
    Widget<RaidLevel4TaskResultUI> taskResultUI;
    Widget<SceneObject> vote_result_gob;
    Widget<Text> vote_result_text;

  private:
    void OnClickTaskButton();
    enum Step : int32_t { READY, TASKS, VOTES };

    void TellStep(std::string_view key, int32_t length);
    void ChangeStep(int32_t step);
    void Step2End();
    void ChooseRoomIndex(int32_t room_index);
    void DrawBars(bool is_new);
    void ShowFaces(bool has_bars) const;
    void DrawClone(RaidEnemyHpItem& bar, int32_t session_id, bool is_new) const;
    void DrawCrystal(RaidEnemyHpItem& bar, int32_t session_id, bool is_new) const;
    void CreateBossHp(const engine::BigInt& total_hp);
    void UpdateBossHp(const engine::BigInt& hp);
    void ShowKing(bool is_there);
    void OnVoteStart(int32_t exit_time_index, int32_t vote_type);
    void OnVoteResult();

    int32_t current_step_ = READY;
    int32_t length_ = 0;  // of the step, in frames
    int32_t choose_room_index_ = 0;
    int32_t vote_end_ = -1;  // frame
    double next_look_ = 0;   // seconds of the runtime
};

}  // namespace game
