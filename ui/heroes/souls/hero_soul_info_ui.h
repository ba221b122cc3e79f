#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "engine/templates/fields.h"
#include "net/messages/heroes_records.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/souls/hero_soul_buff_item.h"
#include "ui/heroes/souls/hero_soul_refine_shoot_ui.h"
#include "ui/rewards/currency_item.h"

namespace game {

// A soul of one of the player's heroes: the buffs in its places, which of them are kept, and the fire that
// changes the others.
class HeroSoulInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void SetData(int32_t soul_id, int32_t index);
    void LockBuff(bool is_lock, int32_t index);
    bool IsLock(int32_t index) const;
    void OpenBuffUnlock(int32_t index);

    Widget<Text> name_text, base_buff_text, score_text;
    Widget<ProgressBar> score_bar;
    engine::Template<HeroSoulBuffItem> item_gob;
    Widget<HeroSoulRefineShootUI> shootUI;
    Widget<SceneObject> keeps_gob;  // the price of keeping places
    Widget<CurrencyItem> lock_cost_item;
    Widget<Button> btn_buff_refine;
    Widget<Button> btn_refine;
    Widget<CurrencyItem> refine_cost_item;
    Widget<Button> btn_disrefine;  // lies over it while something is missing
    Widget<Button> btn_unlock_soul;
    Widget<CurrencyItem> unlock_soul_cost_1_item, unlock_soul_cost_2_item;

  private:
    void Refill() { SetData(soul_id_, soul_index_); }
    void ShowPlaces();
    void ShowSlot();
    void UpdateCostInfo();
    bool IsOpen(int32_t index) const;  // a place
    bool IsSlotOpen(int32_t index) const;
    bool HasUnkeptRedBuff() const;

    void RefineBtnClick();
    void AskAboutProp();
    void Refine();
    void RefineDisBtnClick();
    void UnlockSoulBtnClick();
    void OpenBuffRefine();
    void TakeRefined(const S2C_HeroSoulRefine& refined);
    void TakeRefusal(const S2C_Lobby_Error& error);

    int32_t soul_id_ = 0, soul_index_ = -1;
    int32_t hero_id_ = 0;  // the hero whose soul it is
    SoulState state_;
    bool is_known_ = false;  // the player has done something with it
    std::vector<int32_t> lock_buff_list_;
    Question locks_{Question::IfLost::Forget};
    RowPool<HeroSoulBuffItem> item_list_;
};

}  // namespace game
