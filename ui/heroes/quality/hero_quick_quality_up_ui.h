#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "config/records/shared.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/currency_item.h"

namespace game {

using HeroQualityLevelItem = HeroQualityItem;

// A hero who can get a better quality for a single item.
class HeroQualityUpHeroItem : public HeroFace {
  public:
    struct Shown {
        int32_t hero = 0;
        bool is_chosen = false;
        Callback<void(int32_t hero)> choose;
    };
    void SetData(const Shown& shown);
    void OnClickAction() override { shown_.choose(shown_.hero); }

  private:
    Shown shown_;
};
struct HeroQualityUpHeroGridAdapter : GridOf<HeroQualityUpHeroItem::Shown, HeroQualityUpHeroItem> {};

class HeroQualityUpAddHeroUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id);
    void Close() { Object().SetActive(false); }
    void UpdateHeroList(Then then);
    void ChooseHero(int32_t id);  // chosen again, nobody is

    // All such heroes, the best first.
    static std::vector<int32_t> Heroes();

    Callback<void(int32_t hero)> chosen;

    Widget<Button> close_button, add_button;
    Widget<HeroQualityUpHeroGridAdapter> heroGridAdapter;

  private:
    void AddClick();

    int32_t choose_hero_id_ = -1;
};

// Asks whether the player wants to spend the item on this hero.
class HeroQualityTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowTips(const ItemRewardConfigVO& cost, const Callback<void()>& on_confirm);

    Widget<CurrencyItem> cost_item;
    Widget<Button> btn_cancel, btn_confirm;

  private:
    void OnButtonConfirm();

    Callback<void()> callback_confirm_;
};

// Gives a rare hero a better quality for a single item, without his cards.
class HeroQuickQualityUpUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int32_t nobody = -1;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id);
    void Close() { Object().SetActive(false); }
    void ChooseHero(int32_t hero_id);

    // The item that it costs; null when it can't be done.
    static const ItemRewardConfigVO* CostOf(int32_t hero_id);

    Widget<SceneObject> hero_preview_parent;
    Widget<SceneObject> add_gob;
    Widget<Button> add_button;
    Widget<SceneObject> quality_up_gob;
    Widget<Text> name_text, level_text;
    Widget<HeroQualityItem> quality_item, next_quality_item;
    Widget<Text> current_quality_text, next_quality_text;
    Widget<CurrencyItem> cost_item, cost_item_own;
    Widget<Button> change_button;
    Widget<Button> qualiy_up_button;
    Widget<Button> close_button;
    Widget<HeroQualityUpAddHeroUI> addHeroUI;
    Widget<HeroQualityTipsUI> tipsUI;

  private:
    void AddHeroClick() { addHeroUI->Open(choose_hero_id_); }
    void Update() { ChooseHero(choose_hero_id_); }
    void QualityUpClick();
    void Raise();
    void LvUpFinish(int32_t hero_id);

    int32_t choose_hero_id_ = nobody;
    Question raised_{Question::IfLost::Forget};
};

}  // namespace game
