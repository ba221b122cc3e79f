#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/level_1/cannon_vote_ui.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// How far the cannon of a room has been loaded.
class RaidCannonIconItem : public BasicUIScreen {
  public:
    enum class State : int8_t { Idle = -1, Loading = 0, Loaded = 1 };

    void ListFields(engine::FieldList& list) override;

    void SetRoomIndex(int32_t room_index);
    void Init();
    void SetState(State state);
    void SetHp(const engine::BigInt& hp, const engine::BigInt& total_hp);

    Widget<Text> name_text;
    Widget<ProgressBar> progress_img;
    Widget<SceneObject> active_gob;  // seen when it's loaded

  private:
    State state_ = State::Idle;
};

// All cannons together, where there are several, with a dot for each room that hasn't loaded its own.
class RaidCannonBigIcon : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Init(size_t rooms);
    void SetIconActive(size_t place);  // of a room that has loaded
    void CannonFinishScucess() { line_gob.SetActive(false); }

    std::array<Widget<Picture>, 3> items;
    Widget<SceneObject> line_gob;  // until all have
};

// The cannons of all rooms against a dragon. Each room votes on loading its own, and beats the enemy who
// guards it. With the last one loaded, all cannons fire.
class RaidPhaseTowUI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnStep() override;
    void InitData() override;
    int32_t EndFrame() const override;
    bool TellsHours() const override { return true; }

    std::array<Widget<Picture>, 5> hp_gobs;  // hits that the dragon still bears
    Widget<Picture> boss_icon;
    Widget<Text> name_text;
    Widget<CannonBossHpUI> cannonBossHpUI;
    Widget<CannonVoteUI> cannonVoteUI;
    Widget<SceneObject> cannoning_gob, connon_finish_gob;  // in place of the vote's button: how far it is
    std::array<Widget<RaidCannonIconItem>, 3> cannon_icon_items;  // of the rooms that take part
    Widget<RaidCannonBigIcon> tow_team_icon, three_team_icon;
    Widget<SceneObject> cannon_finish_tip_gob;
    Widget<Text> cannon_finish_tip_text;

  private:
    // Null for a room that takes no part.
    RaidCannonIconItem* IconOf(int32_t room_index) const;
    void UpdateHp(int32_t hp);
    void StartChongneng(int32_t room_index);
    void UpdateChongnengProgress(int32_t room_index, const engine::BigInt& hp,
                                 const engine::BigInt& total_hp);
    void CreateCannonHp(int32_t smid, const engine::BigInt& total_hp);
    void CannonFinish(int32_t room_index);
    void CannonReset();
    void SetReadyCount(int32_t rooms) { current_cannon_ready_count_ = rooms; }
    void SetFailTimeIndex(int32_t frame) { current_cannon_ready_fail_time_index_ = frame; }
    void ShowWindow();
    const Widget<RaidCannonBigIcon>& CannonIcon() const {
        return room_index_list_.size() == 2 ? tow_team_icon : three_team_icon;
    }

    std::vector<int32_t> room_index_list_;
    int32_t current_cannon_ready_count_ = 0;             // a bit for each room
    int32_t current_cannon_ready_fail_time_index_ = -1;  // frame in which the others are too late
    int32_t cannon_finish_room_index_ = -1;              // the first one that had loaded its cannon
    int32_t cannon_start_room_index_ = -1;               // another one that has begun
};

}  // namespace game
