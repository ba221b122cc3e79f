#pragma once

#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// All rooms fight the king of dragons. After each of his lives but the last one, clones protect him.
class RaidLevel4Phase1UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void InitData() override;
    int32_t EndFrame() const override;

    Widget<DragonBossHpUI> bossHpUI;
    Widget<SceneObject> kill_boss_gob;  // while there are clones
    Widget<Text> kill_boss_title, kill_boss_progress_text;
    Widget<Button> btn_team_buff;  // where the own room has something of its own
    Widget<SceneObject> buff_content_gob;
    Widget<Text> team_buff_desc_text;

  private:
    void CreateBossHp(const engine::BigInt& total_hp);
    void UpdateBossHp(const engine::BigInt& hp);
    void ShowBoss(bool is_there);
    void UpdateBossState(bool is_invincible);
    void UpdateKillBossProgress(int32_t kill_count, int32_t total);

    bool is_invincible_ = false;
};

}  // namespace game
