#pragma once

#include "base/singleton_component.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/field/field_view.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct StoryLevelInfo;

// What a level of the story brings: things for the hall, and behind them equipment.
class StoryLevelRewards : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // What a victory brings now: the first one brings more.
    static std::vector<ItemAnyInfo> Of(const StoryLevelInfo& level);

    void SetNextAdapter(const StoryLevelInfo& level);
    void ShowGained(const std::vector<ItemAnyInfo>& gained);

    Widget<RewardIcons> rewardListAdapter;
    engine::Template<EquipmentFace> equip_template;

  private:
    RowPool<EquipmentFace> equips_;
};
using StoryNextLevelRewardListAdapter = RewardIcons;
using StoryNextRewardGridAdapter = RewardIcons;
using StoryNextRewardItem = RewardItem;
using StoryNextEquipItem = EquipmentFace;
using StoryNextHeroItem = BattleHeroFace;  // where heroes are won
using StoryNextLevelEquipListAdapter = RowPool<StoryNextEquipItem>;
using StoryNextLevelHeroListAdapter = RowPool<StoryNextHeroItem>;

// After a victory: what the level has brought, and the way on to the next one, with those who wait there.
class StoryNextLevelUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t won_level, const std::vector<ItemAnyInfo>& gained = {});
    // Its chapter may still be to come.
    static bool IsOpenNextLevel(int32_t level);
    // When there's too little for a level.
    static void OfferStamina();
    // How strong those should be who go there.
    static std::string HeroesFor(int32_t level);

    Widget<FieldView> land;  // of the next level
    // Whoever opens it goes on with these.
    Widget<Button> button_close, button_next;
    Widget<Button> button_sweep;  // wins the same level once more, without a battle
    Widget<Text> level_name;
    Widget<StoryLevelRewards> rewards;
    Widget<SceneObject> next_gob, last_gob;  // what comes, or that nothing comes yet
    Widget<Picture> next_portrait;
    Widget<Text> next_note, next_name, next_desc;
    Widget<StoryLevelRewards> next_rewards;
    Widget<Text> power_num;      // what the next one costs
    Widget<Text> sub_power_num;  // what the player has

  private:
    void Sweep();
    void ShowNext(const StoryLevelInfo& level);
    void ShowLand(const StoryLevelInfo& next);
    void ShowStamina();

    int32_t curLevel = 0;
};
using StoryPowerTipsUI = BuyEnergyUI;  // opens when a level costs more than there is

// What the level brings that is being fought for.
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

// Hides the field while its next level is made.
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

    // When the field is hidden.
    void OpenNextLevel(int32_t won_level, const std::vector<ItemAnyInfo>& gained);

    Widget<StoryVeil> bg_animation;
    Widget<StoryNextLevelUI> storyNextLevelUI;
    Widget<StoryNextRewardUI> storyNextRewardUI;
};

}  // namespace game
