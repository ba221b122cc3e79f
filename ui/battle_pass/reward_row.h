#pragma once

#include <cstdint>

#include "config/records/player.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_item.h"

namespace game {

// A frame around a reward that the player can take.
class WaitingFrame final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The piece of the way for one level, with the level's number in the middle.
class PassWay final : public engine::Graphic {
  public:
    void Show(float fill, bool is_reached);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float fill_ = 0;
    bool is_reached_ = false;
};

// One of the two rewards of a level.
class PassReward : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Shown {
        bool is_taken = false;
        bool can_take = false;
        bool is_locked = false;
    };
    void SetData(const ItemAnyInfo& reward);
    void SetState(const Shown& shown);

    Widget<WaitingFrame> waiting;
    Widget<RewardItem> reward;
    Widget<Picture> taken_icon;
    Widget<SceneObject> lock;
    Widget<Button> take_button;  // in front of all that
};

// A level of the battle pass: its rewards for everybody and for those who have paid, the crowns that it
// needs, and the player if he has just reached it.
class BattlePassRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpadteData(const BattlePassInfo& level);
    // Draws the row anew, as the player's pass has changed.
    void UpdateBattlePassInfo();

    Widget<PassWay> jinduBar;
    Widget<Text> battle_pass_level;  // the crowns that it takes
    Widget<PassReward> free, senior;
    Widget<Button> btn_addhero;
    Widget<SceneObject> lock_senior;  // on that button
    Widget<SceneObject> CurGoldCrownObj;
    Widget<Text> CurGoldNum;

  private:
    void SetExp();
    void SetRewardInfo();
    void SetReceiveAndLock();
    void ReceiveRewardFree();
    void ReceiveRewardSenior();
    bool Receive(bool is_senior);

    BattlePassInfo level_ = {.index = -1};
    ItemAnyInfo free_reward_, senior_reward_;
};

struct BattlePassRewardBasicListAdapter : ListAdapter<BattlePassInfo, BattlePassRewardItem> {
  protected:
    void Draw(BattlePassRewardItem& row, const BattlePassInfo& level, int) override { row.UpadteData(level); }
};

}  // namespace game
