#pragma once

#include <cstdint>

#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"
#include "ui/tower/tower_screen.h"

namespace game {

struct TowerScoreRewardVO;

// An award, and the points that it needs.
class TowerHomeAwardItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const TowerScoreRewardVO* award);

    Widget<Text> sorce_txt;
    Widget<RewardIcons> rewardIcons;
    Widget<SceneObject> received_gob;
    Widget<Button> receive_button;

  private:
    void Receive();

    int32_t choose_id_ = 0;
};
struct MPveHomeAwardListAdapter : ListOf<const TowerScoreRewardVO*, TowerHomeAwardItem> {};

// The awards for the sum of all points. Each can be taken once.
class TowerHomeAwardPageUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    enum State { received, below_threshold, receivable };
    static State GetState(const TowerScoreRewardVO& award);
    static bool IsHaveReceive();

    Widget<Text> my_score_txt;
    Widget<MPveHomeAwardListAdapter> gridAdapter;
    Widget<Button> close_button;

  private:
    void Draw();
    void Fill();
    void TakeAward();
};

// The next award, and how many points are missing.
class TowerNextAwardUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void UpdateInfo();

    Widget<Button> open_button;  // all awards
    Widget<Text> award_text;
    Widget<ProgressBar> award_bar;
    Widget<RewardIcons> rewardIcons;
};

}  // namespace game
