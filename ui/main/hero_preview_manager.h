#pragma once

#include <cstdint>
#include <memory>

#include "base/singleton_component.h"
#include "engine/animation/animation_controller.h"
#include "engine/assets/asset_load.h"
#include "engine/math/vector.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct PlayWithOrnament;

// Cameras for the pet's stage.
namespace PetCameraType {
inline constexpr int32_t None = 0;
inline constexpr int32_t MainScene = 1;
inline constexpr int32_t PetShop = 2;
inline constexpr int32_t PetSkin = 3;
inline constexpr int32_t PetEquip = 4;
inline constexpr int32_t PassPort = 5;
inline constexpr int32_t PetRestart = 6;
}  // namespace PetCameraType

// The stage behind the screens of the hall, with the player's pet.
class HeroPreviewManager : public tolvi::SingletonOnHierarchy<HeroPreviewManager, BasicUIScreen> {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Shows the pet. The first time it comes in, which opens the hall at its end; later it just stands there.
    void ShowPet(bool is_frist_time_show, Callback<void()> load_finish_cb = {});
    // 1: the pet sets off for a battle. 0: it's back.
    void ShowPetGotoBattleScene(int32_t state, bool is_play_sound);
    void HidePet();
    // The player has touched the pet.
    void GreetPet();

    // Chooses one of PetCameraType. Also called by the event "OPEN_SINGLE_CAMERA".
    void OnOpenPetCamera(int32_t camera_type);
    void PauseCamera();
    void ResumeCamera() { OnOpenPetCamera(camera_type_); }
    int32_t GetCurrentCameraType() const { return camera_type_; }

    // Sets the landscape behind the stage, and its light.
    void SetMainLight(const PlayWithOrnament& sky);
    // Shows a large hero beside the pet; 0: nobody.
    void ShowHero(int32_t skin_id);

    Widget<SceneObject> hero_parent, pet_parent;
    int32_t current_pet_id = -1;  // of the pet that stands there
    int32_t current_sky_id = -1;

  private:
    using Pet = std::shared_ptr<engine::Loaded<SceneObject>>;

    void TakePet(int32_t pet_id, const Pet& pet);
    void Present(bool is_frist_time_show);
    bool IsLookedAt();

    Pet pet_;
    engine::Ref<engine::AnimationController> pet_animator_;
    engine::Vec2 pointer_;
    double last_input_ = 0;  // seconds
    bool rests_ = false;     // the pet
    int64_t request_ = 0;    // the latest one
    int32_t camera_type_ = PetCameraType::None;
};

// Registers the templates of pets. Without art these are simple figures that come in, stand and set off.
void DefineHallPets();

}  // namespace game
