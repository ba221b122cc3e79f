#pragma once

#include <cstdint>
#include <vector>

#include "ui/heroes/skins/skin_item.h"

namespace game {

// The ways in which a player gets a skin or a hero.
struct SkinWays {
    static SkinWays To(int32_t skin);

    std::vector<int32_t> jumps;  // kinds of JumpInfo
    bool is_sold = false;
    bool is_in_activity = false;
    int32_t days = -1;  // until he can be had at all; -1: he can
};

// The skins of a hero, below him in his window: which one he wears, and how to get the others.
class HeroSkinUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Show(int32_t skin);
    // Only one page of his window has them.
    void ShowSkins(bool is_shown) const { skin_gob.SetActive(is_shown); }
    void SkinChange(int32_t index);  // among those that are shown
    // Called when another skin is chosen.
    Callback<void(int32_t skin)> chosen;

    Widget<SceneObject> skin_gob;
    Widget<HeroSkinBasicListAdapter> skinListAdapter;
    Widget<Text> state_text;    // worn, on trial, in the bag, still to come
    Widget<Picture> skin_icon;  // bonus that the skin gives
    Widget<Text> skin_desc_text;
    Widget<Button> btn_use, btn_get, get_hero_button;
    Widget<Button> video_button, show_hero_button;
    ScriptButton hero_annal_button{"OpenHeroAnnalUI"};
    Widget<Button> hero_stone_button, wing_button;
    Widget<Picture> hero_stone_icon;
    ScriptButton btn_to_recommend{"OpenRecommendBattle"};  // how others have won with him

  private:
    void OnChanged();
    void UpdateSkinList();
    void SetShowInfoButton();
    void ShowScriptButtons() const;
    void Use();
    void Get();
    void ShowWays();
    void ShowFilm();
    void ShowHero();
    void ShowWings();
    void ShowRecommended() const;
    void ShowAnnals() const;
    void ShowStone() const;

    int32_t select_hero_id_ = -1;
    int32_t form_ = -1;  // the latest that was shown, maybe of another skin
};

}  // namespace game
