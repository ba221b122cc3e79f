#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/raid/challenge_vote.h"
#include "ui/battle/raid/level_2/ballot_box_ui.h"
#include "ui/battle/raid/raid_phase_ui.h"
#include "ui/battle/raid/room_enemies.h"

namespace game {

// A piece of the map has been found: the map as far as it's there, until the player puts it away.
class RaidGetMapPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t found);

    Widget<SceneObject> window_gob;
    std::array<Widget<Picture>, 3> map_active_gobs;
    Widget<Text> name_text;
    Widget<Button> close_button;

  private:
    int32_t found_ = 0;  // as last told
};

// The rooms look for the pieces of a map: they vote, beat the guards of a riddle, and solve it.
class RaidLevel2Phase2UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void InitData() override;
    int32_t EndFrame() const override;
    bool TellsHours() const override { return true; }
    bool ShowsWaves() const override { return true; }
    float BesideNames() const override { return bars_beside_names; }

    Widget<SceneObject> find_map_num_gob;
    Widget<Text> find_map_num_text;
    Widget<ChallengeVote> challengeVote;
    Widget<RoomEnemies> roomEnemies;
    Widget<SceneObject> limit_gob;  // until when they have to fall, and the rooms to answer
    Widget<ProgressBar> limit_time_cd_img;
    Widget<Text> limit_cd_left_text;
    Widget<Button> open_ballot_box_button;
    Widget<RaidPhaseTwoBallotBoxUI> ballotBoxUI;
    Widget<RaidGetMapPopUI> getMapPopUI;

  private:
    void UpdateHp(int32_t left);
    void ShowGetMap(int32_t left);
    void UpdateEnemyHp(int32_t room, int32_t smid, const engine::BigInt& hp, const engine::BigInt& total_hp);
    void UpdateKillEnemy(int32_t room, int32_t count) { roomEnemies->SetKilled(room, count); }
    void OpenBallotSymbol();
    void BallotSymbolResult(bool is_right);

    int32_t total_hp_ = 0;      // pieces
    int32_t open_riddle_ = -1;  // the last frame of the one that the player may answer
};

}  // namespace game
