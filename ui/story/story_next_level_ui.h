#pragma once

#include <vector>

#include "base/singleton_component.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/battle/field/field_view.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct StoryLevelInfo;

// The rewards of a story level: items first, and behind them equipment.
class StoryLevelRewards : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    static std::vector<ItemAnyInfo> Of(const StoryLevelInfo& level);
    void SetNextAdapter(const StoryLevelInfo& level) { rewardListAdapter->SetListed(Of(level)); }

    Widget<RewardIcons> rewardListAdapter;
};
using StoryNextLevelRewardListAdapter = RewardIcons;
using StoryNextRewardGridAdapter = RewardIcons;
using StoryNextRewardItem = RewardItem;
using StoryNextEquipItem = RewardItem;
using StoryNextHeroItem = BattleHeroFace;  // where heroes are won
using StoryNextLevelEquipListAdapter = RewardIcons;
using StoryNextLevelHeroListAdapter = RowPool<StoryNextHeroItem>;

// Opens after a victory in the story: the rewards of the level, and the next one with its boss.
class StoryNextLevelUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t won_level);
    // Whether there is such a level, and its chapter is released.
    static bool IsOpenNextLevel(int32_t level);
    // How strong those should be who go there.
    static std::string HeroesFor(int32_t level);

    Widget<FieldView> land;  // of the next level
    // The settlement of story battles listens to these.
    Widget<Button> button_close, button_next;
    Widget<Button> button_sweep;  // wins the same level once more, without a battle
    Widget<Text> level_name;
    Widget<StoryLevelRewards> rewards;
    Widget<SceneObject> next_gob, last_gob;  // the next level, or a notice that there is none yet
    Widget<Picture> next_portrait;
    Widget<Text> next_note, next_name, next_desc;
    Widget<StoryLevelRewards> next_rewards;
    Widget<Picture> powerIcon;
    Widget<Text> power_num;      // stamina that the next level costs
    Widget<Text> sub_power_num;  // stamina that the player has

  private:
    void OnSweep();
    void ShowNext(const StoryLevelInfo& level);
    void ShowLand(const StoryLevelInfo& next);
    void ShowStamina();

    int32_t curLevel = 0;
};

// Tells that a level costs more stamina than the player has.
class StoryPowerTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(std::string_view why);  // the key of a text
    void Close() { Object().SetActive(false); }

    Widget<Text> tips_text, power_num;
    Widget<Button> button_close;
};

// The rewards of the level that is being fought.
class StoryNextRewardUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Text> level_name;
    Widget<StoryLevelRewards> rewards;
    Widget<Button> button_close;
};

// Hides the field while the next level is built.
class StoryVeil final : public engine::View {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Close(const Callback<void()>& then);
    void Part();

  private:
    void FadeTo(float opacity, const Callback<void()>& then);
};

class StoryBattleSceneCanvasUI : public tolvi::SingletonOnHierarchy<StoryBattleSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    // Opens once the veil hides the field.
    void OpenNextLevel(int32_t won_level);

    Widget<StoryVeil> bg_animation;
    Widget<StoryNextLevelUI> storyNextLevelUI;
    Widget<StoryNextRewardUI> storyNextRewardUI;
    Widget<StoryPowerTipsUI> storyPowerUI;
};

}  // namespace game
