#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "net/messages/battle.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/settlement/level_up_bar.h"

namespace game {

class SettlementHeroLevelUpUI;

// What a hero has learned in a battle: his level rises before the player's eyes, once.
class SettlementHeroLevelUpItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void SetData(const S2C_HeroLevelUpInfo& info);

    Widget<Text> add_exp_text;
    Widget<SceneObject> add_gob, full_gob;  // he can still rise; or not
    Widget<ProgressBar> lvup_bar;
    Widget<SettlementHeroLevelUpUI> settlementHeroLevelUpUI;

  private:
    void ShowLevel(int32_t level);

    LevelUpBar bar_;
    int32_t quality_ = 0;
};

struct SettlementHeroLevelUpGridAdapter : GridOf<S2C_HeroLevelUpInfo, SettlementHeroLevelUpItem> {};

// The heroes that a battle has brought experience.
class SettlementHeroLevelUpUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetHeroData(std::vector<S2C_HeroLevelUpInfo> heroes);
    void Open();
    bool IsShowEffect(int32_t hero_id) const { return shown_.contains(hero_id); }
    void ShowEffect(int32_t hero_id) { shown_.insert(hero_id); }

    Widget<SettlementHeroLevelUpGridAdapter> heroLevelUpGridAdapter;
    Widget<Button> close_button, confirm_button;

  private:
    void Close() { Object().SetActive(false); }

    std::vector<S2C_HeroLevelUpInfo> heroes_;  // the best first
    std::set<int32_t> shown_;                  // those who have risen already
};

}  // namespace game
