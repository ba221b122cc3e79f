#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "net/messages/battle_records.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/settlement/level_up_bar.h"

namespace game {

class SettlementHeroLevelUpUI;

// A hero who has gained experience. His level rises while the player watches, once.
class SettlementHeroLevelUpItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void SetData(const S2C_HeroLevelUpInfo& info);

    Widget<Text> add_exp_text;
    Widget<SceneObject> add_gob, full_gob;  // seen while he can still rise, or when he can't
    Widget<ProgressBar> lvup_bar;
    Widget<SettlementHeroLevelUpUI> settlementHeroLevelUpUI;

  private:
    void ShowLevel(int32_t level);

    LevelUpBar bar_;
    int32_t quality_ = 0;
};

struct SettlementHeroLevelUpGridAdapter : GridOf<S2C_HeroLevelUpInfo, SettlementHeroLevelUpItem> {};

// The heroes who have gained experience in a battle.
class SettlementHeroLevelUpUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true, outlives_pages = true;

    // As the last of the rewards that the player looks at.
    static void OpenAsReward(const std::vector<S2C_HeroLevelUpInfo>& heroes);

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetHeroData(std::vector<S2C_HeroLevelUpInfo> heroes);
    void Open();
    bool IsShowEffect(int32_t hero_id) const { return shown_.contains(hero_id); }
    void ShowEffect(int32_t hero_id) { shown_.insert(hero_id); }

    Widget<SettlementHeroLevelUpGridAdapter> heroLevelUpGridAdapter;
    Widget<Button> close_button, confirm_button;

  private:
    void Close();

    std::vector<S2C_HeroLevelUpInfo> heroes_;  // the best first
    std::set<int32_t> shown_;                  // heroes whose rise was shown
};

}  // namespace game
