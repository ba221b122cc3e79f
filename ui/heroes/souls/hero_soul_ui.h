#pragma once

#include <array>
#include <cstdint>

#include "ui/base/light.h"
#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/souls/hero_soul_info_ui.h"

namespace game {

// One of the souls that float in front of their hero.
class HeroSoulItem : public SoulRow {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t soul_id, int32_t index, bool is_unlock);
    void Mark(bool is_chosen) { glow.SetActive(is_chosen); }

    Widget<GlowingRing> glow;

  private:
    using SoulRow::SetData;
};

// The page about a hero's souls, and what the player has done with the chosen one.
class HeroSoulUI : public HeroPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void UpdateInfo(int32_t skin) override;
    void ChooseSoul(int32_t soul_id, int32_t soul_index);
    int32_t GetCurrentSoulIndex() const { return current_soul_index_; }
    void UpdateSoulList();
    void OpenBuffUI();
    // Closes the soul's panel, and shows the sum of all souls in its place.
    void CloseBuffUI();
    void OpenRankUI();

    std::array<Widget<HeroSoulItem>, 4> items;
    Widget<Text> name_text, sum_text;
    Widget<Button> rank_button;
    Widget<SceneObject> buff_list_gob;
    Widget<HeroSoulInfoUI> soulInfoUI;
    Widget<HeroSoulBuffDetailUI> soulBuffDetailUI;
    Widget<Button> close_buff_button, open_buff_button;

  private:
    static constexpr int32_t none = -1;

    void Mark();
    void ShowBonuses();

    int32_t hero_id_ = 0;
    int32_t current_soul_index_ = none;
    bool is_hand_close_ = false;
};

}  // namespace game
