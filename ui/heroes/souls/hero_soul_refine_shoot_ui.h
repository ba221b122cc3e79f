#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_card.h"
#include "ui/rewards/reward_item.h"

namespace game {

// An item that steers the fire.
class HeroSoulRefineShootCostItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t id, bool is_chosen, const Callback<void()>& choose);

    Widget<RewardItem> item;
    Widget<ChosenRing> choose_gob;
    Widget<Button> choose_button, tips_button;

  private:
    int32_t item_id_ = 0;
    Callback<void()> choose_;
};

// Items that steer a refinement, and how likely each colour is with them.
class HeroSoulRefineShootUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateItems();
    void ChooseItem(int32_t item_id);  // 0: nothing
    void ClearChoose() { ChooseItem(0); }
    int32_t GetChooseItemId() const { return choose_item_id_; }

    engine::Template<HeroSoulRefineShootCostItem> item_gob;
    Widget<SceneObject> pro_gob;
    std::array<Widget<Text>, 5> pro_texts;  // by colour

  private:
    void UpdateProbability(const std::vector<int32_t>& probs);

    RowPool<HeroSoulRefineShootCostItem> item_list_;
    int32_t choose_item_id_ = 0;
};

// Asks before an item is spent. The player may choose not to be asked again until the game ends.
class HeroSoulRefineShootTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowConfirm(const std::string& desc, const Action& confirm, const Action& cancel = {});
    void Close() { Object().SetActive(false); }

    Widget<Text> txt_content;
    Widget<Button> btn_cancel, btn_confirm;
    Widget<Toggle> toggle;

  private:
    void CheckChange(bool is_check);
    void OnButtonConfirm();
    void OnButtonCancel();

    Action callback_confirm_, callback_cancel_;
};

}  // namespace game
