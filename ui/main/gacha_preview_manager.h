#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/light.h"

namespace game {

enum class GachaSceneType : int32_t { None, Hero, Pet, Ornament, AllHero, Element };

// The stage for draws, behind the screens that sell them: a model for each kind of draw, the effects of one
// and of ten draws, and the furnace.
class GachaPreviewManager : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    // Empty, so that tutorials hear nothing of this screen.
    void OnShow() override {}
    void OnHide() override {}

    void ShowGachaModel(bool show) { gacha_model.SetActive(show); }
    void ShowFurnaceModel(bool show) { gob_luzi_model.SetActive(show); }
    void ShowGachaTai(bool show) { gacha_model_tai.SetActive(show); }
    void ShowCachaCamera(bool show) { gacha_model_camera.SetActive(show); }
    void ShowNormalBg(bool show) { gacha_normal_model_bg.SetActive(show); }
    void SetGachaCameraState(bool is_draw);

    const Widget<SceneObject>& GetFurnaceDaijiAni() const { return tr_luzi_daiji; }
    const Widget<SceneObject>& GetFurnaceXuliAni() const { return tr_luzi_xuli; }
    const Widget<SceneObject>& GetFurnaceBaoKaiAni() const { return tr_luzi_baokai; }
    Widget<SceneObject> GetFurnaceKaiJiangAni(int32_t color) const;

    // Shows the stage during a draw; with `ishow` false, the stage while nothing is drawn.
    void ShowGachaEffect(bool ishow, GachaSceneType type, bool isTen, int32_t show_type, bool is_gold_time);

    Widget<SceneObject> gacha_model, gacha_model_tai, gacha_model_camera;
    Widget<SceneObject> gacha_all_model_bg, gacha_normal_model_bg;
    Widget<SceneObject> gacha_new_model;
    Widget<GlowingRing> gacha_ring;
    Widget<SceneObject> gacha_model_idle_sg, gacha_model_idle_sh, gacha_model_idle_yj;
    Widget<SceneObject> gacha_model_pet_idle, gacha_model_ornament_idle, gacha_model_element_idle,
        gacha_all_model_idle;
    Widget<SceneObject> gacha_model_pet_effect_one, gacha_model_pet_effect_ten;
    Widget<SceneObject> gacha_camera, furnace_camera;
    Widget<SceneObject> gob_luzi_model, tr_luzi_daiji, tr_luzi_xuli, tr_luzi_baokai, tr_luzi_kaijiang;

  private:
    struct Piece;
};

}  // namespace game
