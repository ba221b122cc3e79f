#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "ui/lists/list_adapter.h"
#include "ui/profile/achievements.h"
#include "ui/rewards/reward_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(SHOW_SELF_ACHIEVE, AchieveListItemModel)  // the player looks at one of his trophies
}

// A trophy in the colour of its tier.
class GameUserAchieveItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const AchieveListItemModel& model);

    Widget<Picture> disc, achieve_icon;
    Widget<Text> lvText;
    Widget<SceneObject> noGetTagMask;
    std::array<Widget<Picture>, 3> rankAry;  // one for each tier, of which the highest is seen
    Widget<Button> infoButton;

  private:
    AchieveListItemModel model_;
};
struct GameUserAchieveAdapter : GridOf<AchieveListItemModel, GameUserAchieveItem> {};

// A tier of a trophy: its condition and its reward.
class GameUserSelfAchieveItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `index` is the tier, from 0. Returns whether its reward can be taken.
    bool SetData(int32_t index, const AchieveListItemModel& model);

    Widget<Text> lvText, desc, curNum, jifenText, timeText;
    std::array<Widget<Picture>, 3> rankAry;  // one for each tier
    Widget<ProgressBar> bar;
    std::array<Widget<RewardItem>, 2> rewards;
    Widget<Button> getButton;

  private:
    int32_t honor_id_ = 0, index_ = 0;
};

// Lists all tiers of a trophy.
class GameUserAchievePopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const AchieveListItemModel& model);
    void Close() { Object().SetActive(false); }

    Widget<Text> titleText;
    std::array<Widget<GameUserSelfAchieveItem>, 3> achieveItems;
    Widget<Button> wear_button, closeButton;  // to be worn on the player's page, beside his others

    int32_t honor_id = 0;
};

// All trophies of a player, and those that he hasn't got yet.
class GameUserAchieveUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t player);
    void Close() { Object().SetActive(false); }

    Widget<Text> points_text;
    Widget<GameUserAchieveAdapter> achieveAdapter;
    Widget<Button> closeButton;
    Widget<GameUserAchievePopUI> achievePopUI;

  private:
    void Ask();
    void Take(const S2C_HonorInfos& honours);
    void TakeReward(const S2C_HonorInfo& changed);
    void Show();

    int32_t session_id_ = 0;
    Question trophies_;
    S2C_HonorInfos honours_;
};

// A reward for a level of achievement, and whether the player has it.
struct AchieveRewardItemModel {
    enum State : int32_t { unreached, claimable, claimed };
    int32_t level = 0;
    State state = unreached;
};
class GameUserAchieveRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const AchieveRewardItemModel& model);

    Widget<Text> lvText;
    Widget<SceneObject> weidacheng, getend;  // not reached yet, taken
    Widget<Button> getButton;
};
struct AchieveRewardListAdapter : ListOf<AchieveRewardItemModel, GameUserAchieveRewardItem> {};

// Rewards for levels of achievement. Nothing opens it, as the game has no such levels.
class GameUserAchieveRewardUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<int32_t>& levels, int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<AchieveRewardListAdapter> achieveAdapter;
    Widget<Button> closeButton;
};

}  // namespace game
