#include "ui/battle/units/pet_model_manager.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "app/text/quality_colors.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/pets.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Vec3;

namespace {

constexpr float least_step = 0.001f;  // metres; below it stands
constexpr int orbs_to_grow = 3;
constexpr float growth = 0.1f, most_size = 2;
constexpr float hit_seconds = 1;

// How many thresholds of the table the energy has reached.
int ChargeLevel(double energy) {
    int level = 0;
    for (const PvpChargeEffectScore& bound :
         PVPLevelCampaignConfigManager::Instance().GetPVPLevelCampaignConfigVO().charge_effect_score) {
        level += energy >= bound.score ? 1 : 0;
    }
    return level;
}

// Which part of a gap is closed in this time.
float Closing(float seconds, float time) {
    return 1 - std::exp(-2 * seconds / time);
}

}  // namespace

const PetModelManager::PetModel* PetModelManager::GetModel(int32_t session_id) const {
    const auto found = models_.find(session_id);
    return found == models_.end() ? nullptr : &found->second;
}

double PetModelManager::EnergyOf(int32_t session_id) const {
    const auto found = energy_.find(session_id);
    return found == energy_.end() ? 0 : found->second;
}

void PetModelManager::AddScale(int32_t session_id) {
    const auto found = models_.find(session_id);
    if (found == models_.end()) return;
    PetModel& pet = found->second;
    if (++pet.orbs % orbs_to_grow == 0) pet.target_size = std::min(pet.target_size + growth, most_size);
}

void PetModelManager::ResetScale(int32_t session_id) {
    energy_.erase(session_id);
    if (const auto found = models_.find(session_id); found != models_.end()) {
        PetModel& pet = found->second;
        pet.orbs = 0;
        pet.charge_level = 0;
        pet.size = pet.target_size = 1;
    }
    EVENT_DEFINE::SHOW_CHARGING_BAR.Queue(false);
}

void PetModelManager::Charge(int32_t session_id, const engine::BigInt& energy) {
    const double sum = energy_[session_id] += energy.ToDouble();
    const auto found = models_.find(session_id);
    if (found == models_.end()) return;
    PetModel& pet = found->second;
    pet.charge_level = ChargeLevel(sum);
    if (pet.charge_level > 0) pet.hit_seconds = hit_seconds;
}

void PetModelManager::Enter(const StageStart&, engine::SceneObject&) {
    energy_.clear();
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        Listen(EVENT_DEFINE::PVP_CHARGING(session_id),
               engine::Callback<void(engine::BigInt)>(
                   [this, session_id](const engine::BigInt& energy) { Charge(session_id, energy); }));
        Listen(EVENT_DEFINE::PET_SET_LOCALSCALE(session_id),
               engine::Callback<void()>([this, session_id] { AddScale(session_id); }));
        Listen(EVENT_DEFINE::PET_RESET_LOCALSCALE(session_id),
               engine::Callback<void()>([this, session_id] { ResetScale(session_id); }));
    }
}

void PetModelManager::Follow(float seconds) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (!battle.is_pvp() && !battle.is_angle_and_demon()) return;
    const PetManager& pets = PetManager::Instance();
    std::erase_if(models_, [&](const auto& model) { return !pets.GetPet(model.first); });
    for (const int32_t session_id : pets.GetPets()) {
        const engine::Shared<BasicPet> pet = pets.GetPet(session_id);
        if (!pet) continue;
        const engine::FixedVec2 place = pet->pet_pos2d;
        const Vec3 target = BattleField::Instance().ToWorld(engine::FixedVec3{place.x, 0, place.y});
        const auto [found, is_new] = models_.try_emplace(session_id);
        PetModel& model = found->second;
        if (is_new) {
            const std::string& prefab = pet->petConfigData ? pet->petConfigData->prefab : std::string();
            model.figure = UnitFigures::Instance().Find(engine::Concat("pet/", prefab));
            model.place = target;
            model.charge_level = ChargeLevel(EnergyOf(session_id));
            if (const PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(session_id))
                model.owner = QualityColors::ClearColor(owner->name);
        }
        const Vec3 way = target - model.place;
        const bool is_walking = Length(way) > least_step;
        if (is_walking) model.forward = Normalized(way);
        if (is_walking != model.is_walking) model.seconds = 0;
        model.is_walking = is_walking;
        model.place = Lerp(model.place, target, Closing(seconds, 0.1f));
        model.size = engine::Lerp(model.size, model.target_size, Closing(seconds, 0.4f));
    }
}

void PetModelManager::Draw(const StageFrame& frame) {
    for (auto& [session_id, pet] : models_) {
        pet.seconds += frame.seconds;
        UnitFigures::Instance().Show({.figure = pet.figure,
                                      .place = pet.place,
                                      .forward = pet.forward,
                                      .size = pet.size,
                                      .shadow_size = pet.size,
                                      .clip = pet.is_walking ? Clip::Move : Clip::Idle,
                                      .seconds = pet.seconds,
                                      .is_somebody = true});
        if (pet.charge_level > 0) DrawCharge(frame, pet);
        DrawOwner(frame, pet);
    }
}

// A pet glows with its energy, in another colour at each level, and flashes when some is added.
void PetModelManager::DrawCharge(const StageFrame& frame, PetModel& pet) {
    const auto& colors = engine::look::quality;
    const engine::Color color =
        colors[std::min(static_cast<size_t>(pet.charge_level - 1), colors.size() - 1)].WithAlpha(0.6f);
    pet.hit_seconds = std::max(pet.hit_seconds - frame.seconds, 0.0f);
    const float flash = pet.hit_seconds / hit_seconds;
    const float size = pet.size * (2 + 0.3f * static_cast<float>(pet.charge_level) + flash);
    const Vec3 middle = pet.place + Vec3(0, UnitFigures::Instance().Height(pet.figure) * pet.size / 2, 0);
    frame.world.DrawSprite(middle, {size, size}, {.color = color, .glow = 0.4f + 0.6f * flash});
}

void PetModelManager::DrawOwner(const StageFrame& frame, const PetModel& pet) {
    const float height = UnitFigures::Instance().Height(pet.figure) * pet.size;
    const std::optional<engine::Vec2> head = frame.ToScreen(pet.place + Vec3(0, height, 0));
    if (!head) return;
    const float size = 14 * frame.point;
    frame.Write(pet.owner, {head->x - 4 * size, head->y, 8 * size, 1.3f * size},
                {.size = size, .color = engine::look::note, .outline = 1.5f * frame.point},
                engine::AlignX::Center);
}

}  // namespace game

INSTANCE(game::PetModelManager)
