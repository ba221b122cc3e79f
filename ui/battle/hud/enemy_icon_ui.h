#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The kind of a wave, as the strip shows it.
enum class WaveKind : int32_t {
    Usual = 0,
    Gold = 3,
    Boss = 4,
    FinalBoss = 5,
    Attack = 8888,  // behind a round of angels and demons: a side strikes the other one's crystal
    Perks = 9999,
};

// One wave of the strip: over, under way or still to come.
class EnemyIconItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    enum class State { Over, Current, Coming };
    void SetData(WaveKind kind, State state);

    Widget<SceneObject> over_gob, current_gob, no_active_gob;  // behind the icon
    Widget<Picture> icon;
};

// The strip of waves: which one it is, when the next one comes, and what they bring. Five at a time stand on
// a line, which fills until the next one comes. Angels and demons see a round of theirs.
class EnemyIconUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Text> wave_text, boss_text, next_wave_time_text;
    Widget<SceneObject> boss_gob, time_gob;
    Widget<Text> battle_duration_text;  // of a duel
    Widget<Text> txt_ready_countdown;   // in place of the waves
    Widget<ProgressBar> wave_bar;
    std::array<Widget<EnemyIconItem>, 6> icon_items;

  private:
    struct Wave {
        WaveKind kind;
        bool has_boss;  // also where perks are told
        bool may_have_gold_boss;
    };
    struct Page {
        int32_t begin = 0, end = 0;  // waves from 0
    };
    Page PageOf(int32_t wave) const;
    int32_t IconCount() const;
    void SetGoldBossWave();
    void ShowFinalDamage();
    void WaveInfo(int32_t wave);
    void ShowBoss(int32_t wave);
    // Whether a duel ends with this wave: whoever beats its boss first wins, whatever is left of the
    // crystals.
    bool IsRace(int32_t wave) const;
    void FollowBoss();
    void SetWaveState();
    void ShowProgress(float share_of_wave);
    // Announces the first enemies, once and shortly before they come.
    void AnnounceFirst(int32_t frames);

    std::vector<Wave> waves_;
    std::array<int32_t, 2> boss_types_{};
    int32_t round_ = 0;      // waves in each; 0: no rounds
    Page page_;              // as last shown
    int32_t wave_ = -1;      // as last shown, from 1
    int32_t second_ = -1;    // as last shown, of the battle
    bool is_ready_ = false;  // between two rounds
    bool is_announced_ = false;
    int32_t boss_ = 0;       // the id of the latest one
    int32_t boss_wave_ = 0;  // in which he came
    bool is_boss_there_ = false;
    bool has_to_hurry_ = false;  // the battle is lost unless the last boss falls in time
};
// The same in one line, where bars of bosses take its place.
class RaidBattleEnemyIconUI : public EnemyIconUI {};
using AngleAndDemonEnemyIconUI = EnemyIconUI;
using PvpEnemyIconUI = EnemyIconUI;
using MGveEnemyIconUI = EnemyIconUI;

}  // namespace game
