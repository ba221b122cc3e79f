#pragma once

#include <array>
#include <cstdint>

#include "base/fixed_array.h"
#include "engine/animation/tween.h"
#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

class HykesSelectUI;
struct OfferKind;

// One of the things that are offered.
class HykesSelectItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const OfferKind& kind, int32_t id, int32_t place);

    Widget<HykesSelectUI> selectUI;  // around it
    Widget<Button> choose_button;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;

  private:
    void Choose();

    int32_t place_ = -1;
};
using PvpFinalRewardChooseItem = HykesSelectItem;

// The battle offers several things, and the player takes one: a perk after some waves, a reward near the end
// of a duel. He may close the panel and come back as long as the battle waits.
class HykesSelectUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(const tolvi::FixedArray<int32_t>& hykes_list);  // perks
    void Open(const OfferKind& kind, const tolvi::FixedArray<int32_t>& offer);
    void Close() { Object().SetActive(false); }
    void OnSelectHykes(int32_t place);

    Widget<SceneObject> bg_gob;
    Widget<Text> title_text, time_text;
    Widget<Button> close_button, choose_button;
    Widget<engine::ScrollView> scroll;  // some perks bring more to choose from
    Widget<SceneObject> items_gob;
    std::array<Widget<HykesSelectItem>, 10> hykes_items;

  private:
    void OnChooseBtnClick();
    void Take();
    void ForgetTaking();
    void Draw();
    bool IsTaking() const { return engine::IsTweenPlaying(taking_); }

    const OfferKind* kind_ = nullptr;
    tolvi::FixedArray<int32_t> offer_;
    int32_t chosen_ = -1;  // place of the chosen offer
    int64_t taking_ = 0;   // the chosen one swells, and only then it's taken
};
using PvpFinalRewardChooseUI = HykesSelectUI;

// Opens each offer by itself, also one that came while the battle caught up, and leads back to it until the
// player has chosen. Further offers wait for that.
class HykesSelectButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> open_button;
    Widget<Text> time_text;

  private:
    void HykesSelectBtnClick();

    const OfferKind* kind_ = nullptr;  // null: nothing is on offer
    tolvi::FixedArray<int32_t> offer_;
};

}  // namespace game
