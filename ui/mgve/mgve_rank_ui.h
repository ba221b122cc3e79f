#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/big_int.h"
#include "net/messages/mgve_records.h"
#include "ui/ranks/rank_board.h"
#include "ui/ranks/rank_prizes_ui.h"
#include "ui/rewards/reward_item.h"

namespace game {

// A wave, and the reward for reaching it the first time.
struct MGVEWaveReward {
    int32_t index = 0;
    bool is_boss = false;  // the last one
    int32_t current_wave = 0;
    bool is_received = false;
};

class MGVEWaveRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const MGVEWaveReward& reward);

    Widget<RewardItem> rewardItem;
    Widget<Text> progress_text;
    Widget<ProgressBar> progress_bar;
    Widget<SceneObject> can_receive_gob, received_gob;
    Widget<Button> btn_click;

  private:
    void ReceiveBtnClick();

    int32_t wave_ = 0;
};
struct MGveWaveRewardListAdapter : GridOf<MGVEWaveReward, MGVEWaveRewardItem> {};

// Rewards for the waves that the player has reached.
class MGVEWaveRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t wave, const std::vector<int32_t>& received_wave_rewards);

    Widget<Text> wave_text;
    Widget<MGveWaveRewardListAdapter> waveRewardListAdapter;

  private:
    void Fill();

    std::vector<MGVEWaveReward> rewards_;
    int target_ = 0;  // the one that can be taken
};

// Who holds out longest against the bosses, on this server and on all. A part of the lobby, which asks the
// server for all of it.
class MGVERankUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Init(const S2C_MGVEEntrance& data);
    void UpdateWaveReward(int32_t max_wave, const std::vector<int32_t>& received_wave_rewards) {
        waveRewardUI->SetData(max_wave, received_wave_rewards);
    }
    enum Page : int32_t { nothing = -1, current_server, full_server };
    void SetPage(int32_t page);

    // Some scores are a damage in short form: the last four digits are its beginning, those before tell how
    // many zeros follow.
    static engine::BigInt GetDamage(const engine::BigInt& score);

    Widget<Button> btn_current_server, btn_full_server, btn_reward;
    Widget<RankBoard> board;
    Widget<MGVEWaveRewardUI> waveRewardUI;

  private:
    void SetRankList(const S2C_MGVERankListInfo& info);
    static RankLine LineOf(const S2C_MGVERankPlayerInfo& player, int32_t rank);

    int32_t current_page_ = nothing;
    S2C_MGVERankListInfo current_rank_list_info_;  // of this server
};
using MGVERankItem = RankFace;
using MGveRankListAdapter = RankPlaces;

// The rewards for the places on both boards.
struct MGVERankRewardUI {
    static void Open();
};
using MGveRankRewardListAdapter = RankPrizeListAdapter;

}  // namespace game
