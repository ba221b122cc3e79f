#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/singleton.h"
#include "engine/math/big_int.h"
#include "ui/battle/stage_part.h"

namespace game {

// The pets of the players. They are only seen where players fight each other.
class PetModelManager final : public StagePart, public tolvi::WorldSingleton<PetModelManager> {
  public:
    // A pet of this player, as it is seen.
    struct PetModel {
        std::string owner;  // name of the player
        int figure = 0;
        engine::Vec3 place;
        engine::Vec3 forward = {0, 0, -1};
        bool is_walking = false;
        float seconds = 0;  // since it began to walk or to stand
        int orbs = 0;       // orbs of energy that have reached the pet
        float size = 1;
        float target_size = 1;
        int charge_level = 0;
        float hit_seconds = 0;  // for how long the pet still flashes
    };
    // Null without a pet. Valid until the end of the frame.
    const PetModel* GetModel(int32_t session_id) const;
    // What the pet of this player has beaten out of bosses, also while nobody watched.
    double EnergyOf(int32_t session_id) const;

    // An orb of energy has reached the pet of this player: every third one makes it grow, up to twice its
    // size.
    void AddScale(int32_t session_id);
    // The pet has given its energy away, and is as small as at first.
    void ResetScale(int32_t session_id);

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { models_.clear(); }

  private:
    static void DrawCharge(const StageFrame& frame, PetModel& pet);
    static void DrawOwner(const StageFrame& frame, const PetModel& pet);
    void Charge(int32_t session_id, const engine::BigInt& energy);

    std::map<int32_t, PetModel> models_;  // by session id
    std::map<int32_t, double> energy_;    // by session id
};

}  // namespace game
