#pragma once

#include <array>
#include <cstdint>

#include "base/fixed_array.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

class HykesSelectUI;

// A perk on offer.
class HykesSelectItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hykes_id);

    Widget<HykesSelectUI> selectUI;  // around it
    Widget<Button> choose_button;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;

  private:
    void Choose();

    int32_t hykes_id_ = -1;
};

// After some waves the player chooses a perk: first he looks at them, then he takes one. He may close it and
// come back as long as the battle waits.
class HykesSelectUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const tolvi::FixedArray<int32_t>& hykes_list);
    void Close() { Object().SetActive(false); }
    void OnSelectHykes(int32_t hykes_id);

    Widget<SceneObject> bg_gob;
    Widget<Text> time_text;
    Widget<Button> close_button, choose_button;
    std::array<Widget<HykesSelectItem>, 4> hykes_items;

  private:
    void Choose();
    void Draw();

    tolvi::FixedArray<int32_t> offer_;
    int32_t chosen_ = -1;
};

// Shows each offer, also one that came while the battle caught up, and leads back to it until somebody has
// chosen.
class HykesSelectButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> open_button;
    Widget<Text> time_text;

  private:
    void OpenOffer();

    tolvi::FixedArray<int32_t> offer_;
};

}  // namespace game
