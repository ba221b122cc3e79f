#include "ui/main/hero_preview_manager.h"

#include <charconv>
#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/records/play_with.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/flat_figure.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(HeroPreviewManager, hero_parent, pet_parent);

void HeroPreviewManager::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::OPEN_SINGLE_CAMERA, Bind<&HeroPreviewManager::OnOpenPetCamera>(this));
}

// A pet that breathes has the whole hall drawn in each frame.
void HeroPreviewManager::OnStep() {
    const bool rests = !IsLookedAt();
    if (std::exchange(rests_, rests) != rests && pet_animator_)
        pet_animator_->SetStateSpeed("idle", rests ? 0 : 1);
}

bool HeroPreviewManager::IsLookedAt() {
    constexpr double patience = 30;  // seconds
    const engine::Input& input = engine::Display::Current().CurrentInput();
    const double now = engine::Runtime::Current().Clock().real_total;
    const bool has_moved = std::exchange(pointer_, input.pointer) != input.pointer;
    if (has_moved || input.held || !input.keys.empty()) last_input_ = now;
    return now - last_input_ < patience;
}

void HeroPreviewManager::ShowPet(bool is_frist_time_show, Callback<void()> load_finish_cb) {
    const int64_t request = ++request_;
    const int32_t pet_id = Store<PetCollection>().current_pet_id;
    const auto present = [this, is_frist_time_show, load_finish_cb] {
        Present(is_frist_time_show);
        if (load_finish_cb) load_finish_cb();
    };
    const PetConfigManager& pets = PetConfigManager::Instance();
    const PetDataVO* pet = pets.GetPet(pet_id);
    // The usual pet stands in for one that this client doesn't know.
    if (!pet) pet = pets.GetPet(PlayerConfigManager::Instance().GetDefaultPetId());
    if (pet_id == current_pet_id || !pet) return present();
    AddressablesAssetUtils::UnsafeLoadResourceAndInstantiate(
        GameUtils::GetPetPrefabPath(pet->prefab_ui_preview, pet->pet_org_id),
        [self = engine::Ref<HeroPreviewManager>(this), request, pet_id, present](const Pet& loaded) {
            if (!self || self->request_ != request) return loaded->Release();
            self->TakePet(pet_id, loaded);
            present();
        });
}

void HeroPreviewManager::TakePet(int32_t pet_id, const Pet& pet) {
    if (pet_) pet_->Release();
    pet_ = pet;
    current_pet_id = pet_id;
    SceneObject* const body = pet->Result().Get();
    pet_animator_ = body ? body->Get<engine::AnimationController>() : nullptr;
    if (body && pet_parent) UIUtils::Put(*body, *pet_parent);
}

void HeroPreviewManager::Present(bool is_frist_time_show) {
    pet_parent.SetActive(true);
    OnOpenPetCamera(PetCameraType::MainScene);
    if (pet_animator_) {
        // After another login the pet comes in again.
        if (is_frist_time_show) pet_animator_->SetInteger("play_enter_animation", 0);
        pet_animator_->SetInteger("play_enter_animation", is_frist_time_show ? 1 : 2);
    } else if (is_frist_time_show) {
        // Without a pet the hall opens at once, instead of after its entrance.
        EVENT_DEFINE::SHOW_MAIN_UI.Raise();
    }
}

void HeroPreviewManager::ShowPetGotoBattleScene(int32_t state, bool is_play_sound) {
    if (pet_animator_) pet_animator_->SetInteger("state", state);
    if (state == 1 && is_play_sound) SoundPlayManager::Instance().PlayFunctionSound(279);
}

void HeroPreviewManager::ShowHero(int32_t skin_id) {
    using engine::PaintedPicture;
    hero_parent.SetActive(skin_id != 0);
    if (hero_parent) {
        PaintedPicture::On(*hero_parent, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin_id, "/portrait"));
    }
}

void HeroPreviewManager::SetMainLight(const PlayWithOrnament& sky) {
    using engine::PaintedPicture;
    SceneObject* const landscape = Object().Find("sky");
    if (!landscape || std::exchange(current_sky_id, sky.id) == sky.id) return;
    PaintedPicture& picture = PaintedPicture::On(*landscape, PaintedPicture::Style::Landscape);
    picture.SetAddress(engine::Concat("backdrop/", sky.effect));
    uint32_t light = 0xffffff;
    std::from_chars(sky.color_number.data(), sky.color_number.data() + sky.color_number.size(), light, 16);
    picture.SetTint(engine::Hex(light));
}

void HeroPreviewManager::HidePet() {
    pet_parent.SetActive(false);
}

void HeroPreviewManager::GreetPet() {
    if (pet_animator_) pet_animator_->SetTrigger("greet");
}

void HeroPreviewManager::OnOpenPetCamera(int32_t camera_type) {
    camera_type_ = camera_type;
    if (pet_animator_) pet_animator_->Object().SetActive(camera_type == PetCameraType::MainScene);
}

void HeroPreviewManager::PauseCamera() {
    const int32_t current = camera_type_;
    OnOpenPetCamera(PetCameraType::None);
    camera_type_ = current;
}

// ---- pets without art

namespace {

constexpr std::string_view entrance = "enter", departure = "run";

// Raises the events of the pet's entrance, which opens the hall, and of its leaving.
class MainUIPetAnimationEnterState final : public engine::Component {
  public:
    void OnShow() override { Controller().entered.Add(Bind<&MainUIPetAnimationEnterState::Tell>(this)); }
    void OnHide() override { Controller().entered.Remove(Bind<&MainUIPetAnimationEnterState::Tell>(this)); }

  private:
    engine::AnimationController& Controller() const { return *Object().Get<engine::AnimationController>(); }
    void Tell(const std::string& state) {
        if (state == entrance) EVENT_DEFINE::SHOW_MAIN_UI.Raise();
        if (state == departure) EVENT_DEFINE::SHOW_ROOM_UI.Raise();
    }
};

// While the pet waits, plays another animation now and then.
class MainUIPetAnimationRandomValueState final : public engine::Component {
  public:
    void OnShow() override { Controller().ended.Add(Bind<&MainUIPetAnimationRandomValueState::Draw>(this)); }
    void OnHide() override {
        Controller().ended.Remove(Bind<&MainUIPetAnimationRandomValueState::Draw>(this));
    }

  private:
    engine::AnimationController& Controller() const { return *Object().Get<engine::AnimationController>(); }
    void Draw(const std::string& state) {
        if (state == "idle")
            Controller().SetInteger("random_value_key", GameUtils::GetRandomValue({0, 1}, 0));
    }
};

void BuildPet(SceneObject& root, const std::string& address) {
    root.Add<engine::Area>(engine::AreaLayout::Fill());
    // For example "pet/900001/sheep.prefab": the last part names the figure.
    const std::string file = address.substr(address.rfind('/') + 1);
    auto& body = engine::AddWidget<engine::FlatFigure>(root, "body", engine::AreaLayout::Fill(),
                                                       file.substr(0, file.find('.')));
    auto& controller = root.Add<engine::AnimationController>();
    controller.motion.SetBody(body.Object(), 100, engine::PlainMotion::Room::Flat);
    controller.Define({.name = "idle", .clip = {.length = 6, .wrap = engine::Wrap::Loop}});
    controller.Define({.name = std::string(entrance), .clip = {.length = 0.6f}, .next = "idle"});
    controller.Define({.name = "happy", .clip = {.length = 0.5f}, .next = "idle"});
    controller.Define({.name = std::string(departure), .clip = {.length = 1, .wrap = engine::Wrap::Loop}});
    controller.PlayWhen("play_enter_animation", 1, std::string(entrance));
    controller.PlayWhen("play_enter_animation", 2, "idle");
    controller.PlayWhen("greet", 1, "happy");
    controller.PlayWhen("random_value_key", 1, "happy");
    controller.PlayWhen("state", 1, std::string(departure));
    controller.PlayWhen("state", 0, "idle");
    root.Add<MainUIPetAnimationEnterState>();
    root.Add<MainUIPetAnimationRandomValueState>();
}

}  // namespace

void DefineHallPets() {
    engine::Assets::Current().DefineTemplate("pet/", BuildPet);
}

}  // namespace game
