#include "ui/main/gacha_preview_manager.h"

#include <algorithm>
#include <initializer_list>

#include "engine/animation/animation_controller.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(GachaPreviewManager, gacha_all_model_bg, gacha_normal_model_bg, gacha_model_tai, gacha_model_camera,
       gacha_camera, furnace_camera,
       In(gacha_model, gacha_ring, gacha_new_model, gacha_model_idle_sg, gacha_model_idle_sh,
          gacha_model_idle_yj, gacha_model_pet_idle, gacha_model_ornament_idle, gacha_model_element_idle,
          gacha_all_model_idle, gacha_model_pet_effect_one, gacha_model_pet_effect_ten),
       In(gob_luzi_model, tr_luzi_daiji, tr_luzi_xuli, tr_luzi_baokai, tr_luzi_kaijiang));

// For each object of the stage, when it's seen. Conditions that a row leaves out don't matter.
struct GachaPreviewManager::Piece {
    enum class Draws : uint8_t { None, One, Ten };  // are going on
    static constexpr int32_t any = -1;

    Widget<SceneObject> GachaPreviewManager::*object;
    std::initializer_list<GachaSceneType> kinds;
    Draws draws = Draws::None;
    int32_t show_type = any;
};

void GachaPreviewManager::SetGachaCameraState(bool is_draw) {
    gacha_camera.SetActive(is_draw);
    furnace_camera.SetActive(!is_draw);
}

Widget<SceneObject> GachaPreviewManager::GetFurnaceKaiJiangAni(int32_t color) const {
    const bool is_there = tr_luzi_kaijiang && color >= 0 && color < tr_luzi_kaijiang->ChildCount();
    return is_there ? &tr_luzi_kaijiang->Child(color) : nullptr;
}

void GachaPreviewManager::ShowGachaEffect(bool ishow, GachaSceneType type, bool isTen, int32_t show_type,
                                          bool is_gold_time) {
    using enum GachaSceneType;
    using Draws = Piece::Draws;
    static constexpr auto things = {Pet, Ornament, Element};
    static const Piece pieces[] = {
        {&GachaPreviewManager::gacha_model_idle_sg, {Hero}, Draws::None, 5},
        {&GachaPreviewManager::gacha_model_idle_sh, {Hero}, Draws::None, 6},
        {&GachaPreviewManager::gacha_model_idle_yj, {Hero}, Draws::None, 7},
        {&GachaPreviewManager::gacha_model_pet_idle, {Pet}},
        {&GachaPreviewManager::gacha_model_ornament_idle, {Ornament}},
        {&GachaPreviewManager::gacha_model_element_idle, {Element}},
        {&GachaPreviewManager::gacha_all_model_idle, {AllHero}},
        {&GachaPreviewManager::gacha_model_pet_effect_one, things, Draws::One},
        {&GachaPreviewManager::gacha_model_pet_effect_ten, things, Draws::Ten},
    };
    const Draws draws = !ishow ? Draws::None : isTen ? Draws::Ten : Draws::One;
    for (const Piece& piece : pieces) {
        const bool is_kind = std::find(piece.kinds.begin(), piece.kinds.end(), type) != piece.kinds.end();
        const bool is_type = piece.show_type == Piece::any || piece.show_type == show_type;
        (this->*piece.object).SetActive(is_kind && is_type && piece.draws == draws);
    }
    gacha_all_model_bg.SetActive(type == AllHero);
    gacha_normal_model_bg.SetActive(type != AllHero);

    gacha_new_model.SetActive(type == Hero);
    auto* model = gacha_new_model ? &gacha_new_model->GetOrAdd<engine::AnimationController>() : nullptr;
    if (!model) return;
    if (ishow && (type == Hero || type == AllHero)) {
        model->Play("ui_chou_ka_1");
    } else if (gacha_new_model->Visible()) {
        model->Play(is_gold_time ? "ui_chou_ka_1_daiji_shuangjin" : "ui_chou_ka_1_daiji");
    }
}

}  // namespace game
