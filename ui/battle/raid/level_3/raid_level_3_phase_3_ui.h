#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "engine/math/big_int.h"
#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/level_3/brief_notice.h"
#include "ui/battle/raid/level_3/heart_row.h"
#include "ui/battle/raid/level_3/shield_panels.h"
#include "ui/battle/raid/raid_hp_items.h"
#include "ui/battle/raid/raid_phase_ui.h"
#include "ui/battle/raid/vote_panel.h"

namespace game {

// A room whose turn comes: its shields, and how far its boss is beaten.
class RaidShieldRoomItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetRoom(int32_t room);
    void SetShields(int32_t count);
    // The room's turn lasts until the frame `end`; 0: it's not its turn.
    void SetTurn(int32_t end, int32_t length);
    void SetStruck(bool is_next) { strike_icon.SetActive(is_next); }
    void SetHp(const engine::BigInt& hp, const engine::BigInt& total_hp);

    Widget<SceneObject> turn_gob;
    Widget<Text> name_text, state_text, wait_text;
    std::array<Widget<Picture>, 3> shield_icons;
    Widget<Picture> strike_icon;  // the black dragon comes here next
    Widget<ProgressBar> damage_bar;
    Widget<Text> damage_text;
};

// Three rooms against the black dragon: first for shields and charges, then in rounds against itself.
class RaidLevel3Phase3UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void InitData() override;
    int32_t EndFrame() const override;
    float BesideNames() const override { return bars_beside_names; }
    bool ShowsWaves() const override { return true; }

    Widget<SceneObject> dragon_gob;  // of the step with shields
    Widget<HeartRow> black_hp_gobs, white_hp_gobs;
    std::array<Widget<Picture>, 4> white_power_bars;  // charges
    Widget<Text> black_cd_text;                       // until it strikes
    Widget<ProgressBar> black_cd_bar;
    std::array<Widget<RaidShieldRoomItem>, 3> rooms;
    Widget<Button> trans_shield_button;
    Widget<Text> trans_cd_left_text;
    Widget<ProgressBar> trans_cd_img;

    Widget<DragonBossHpUI> bossHpUI;  // of the finale
    std::array<Widget<RaidEnemyHpItem>, 2> enemy_hp_items;
    Widget<Button> dispel_button;
    Widget<SceneObject> disple_effect_gob;  // the player holds a scale

    Widget<SceneObject> black_attack_tip_gob;
    Widget<Text> black_attack_tip_text;
    Widget<Button> open_challenge_vote_button;
    Widget<VotePanel> votingUI;
    Widget<RaidShieldTransVotingUI> transVotingUI;
    Widget<RaidDispelUI> dispelUI;
    Widget<BriefNotice> illustrationUI;

  private:
    using Number = engine::BigInt;

    // ---- steps
    void UpdatePhase3Index(int32_t step) { current_step_ = step; }
    void ChangeStep();

    // ---- shields
    void UpdateBlackHp(int32_t hearts, bool is_hit);
    void UpdateWhiteHp(int32_t hearts);
    void UpdateWhitePower(int32_t charge, bool has_hit);
    void ShowCharge(int32_t charge);
    void UpdateShield(int32_t room, int32_t count);
    void UpdateAttackTimeIndex(int32_t room, int32_t frame);
    void BlackAttackTips(int32_t room, int32_t strength);
    void CreateCannonHp(int32_t room, const Number& total_hp);
    void SetCannonHp(int32_t room, const Number& hp);
    void UpdateRoomState(int32_t room, int32_t end);
    void OpenIllustrationUI(int32_t outcome);
    Widget<RaidShieldRoomItem> RoomOf(int32_t room) const;

    // ---- votes
    void StartVote(int32_t end, bool can_vote);
    void UpdateVote(int32_t session_id);
    void UpdateVoteList();
    RaidVote Vote() const;
    static bool AskForShield();
    static void CloseQuestion();
    void OpenShieldVoteUI();
    void StartShieldVote(int32_t end);
    void UpdateShieldVote(const std::map<int32_t, int32_t>& votes);
    void ShieldVoteResult(int32_t next);

    // ---- the finale
    void CreateBossHp(const Number& total_hp);
    void UpdateBossHp(const Number& hp, const Number& total_hp);
    void UpdateStep3Phase(const std::vector<int32_t>& roles);
    void UpdateNextPhaseTimeIndex(int32_t frame);
    void UpdateEnemyHp(int32_t room, const Number& hp, const Number& total_hp);
    void UpdateDispel(int32_t count);
    void ShowScales();
    void UpdateDispleItem() { UpdateDispel(dispel_item_count_); }
    void ShowDispleEnemy();
    void UpdateDragonState(int32_t room, int32_t state);

    void ShowTip(const std::string& text);
    void ShowTip(const std::string& text, float seconds);

    int32_t current_step_ = 0;
    int32_t vote_end_time_index_ = -1;  // frame
    bool is_can_vote_ = false;
    std::vector<int32_t> vote_list_;
    std::map<int32_t, int32_t> shield_num_dict_;  // by room
    std::array<Number, 3> total_dragons_;         // health of the rooms' bosses
    std::vector<int32_t> roles_;                  // rooms: of the dragon, and of the clones
    int32_t dispel_item_count_ = 0;
    uint32_t tip_ = 0;
};

}  // namespace game
