#pragma once

#include <vector>

#include "ui/rewards/reward_item.h"

// Only scripts open these screens and fill them in.
namespace game {

struct BattlePassInfo;
struct EquipmentConfigVO;
struct HeroDataVO;

// The progress of the season and of the player.
class BattlePassSeasonChallengeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Text> txt_season_num, battle_pass_level, current_exp;
    Widget<ProgressBar> exp_bar, season_progress;
    Widget<Button> btn_close;
};

// What a level of the pass brings.
class BattlePassGiftInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    void SetData(const BattlePassInfo&) {}

    Widget<SceneObject> reward_parent;
    engine::Template<RewardItem> reward_template;
    std::vector<Widget<RewardItem>> reward_items;
};

// A cell that hides when it has nothing to show.
template <class Record>
class PassIconItem : public BasicUIScreen {
  public:
    void SetData(const Record* record) { Object().SetActive(record != nullptr); }
};
using BattlePassEquipIconItem = PassIconItem<EquipmentConfigVO>;
using BattlePassHeroIconItem = PassIconItem<HeroDataVO>;

}  // namespace game
