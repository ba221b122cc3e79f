#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/singleton.h"
#include "engine/math/big_int.h"
#include "ui/battle/stage_part.h"

namespace game {

// The pets of the players, where players fight each other; elsewhere nobody sees them.
class PetModelManager final : public StagePart, public tolvi::WorldSingleton<PetModelManager> {
  public:
    // A pet of this player, as it is seen.
    struct PetModel {
        std::string owner;  // his name
        int figure = 0;
        engine::Vec3 place;
        engine::Vec3 forward = {0, 0, -1};
        bool is_walking = false;
        float seconds = 0;  // since it began to walk or to stand
        int orbs = 0;       // that have reached it
        float size = 1;
        float target_size = 1;
        double energy = 0;  // that its side has beaten out of bosses
        int charge_level = 0;
        float hit_seconds = 0;  // that it still flashes
    };
    // Null without one. Good to the end of the frame.
    const PetModel* GetModel(int32_t session_id) const;

    // An orb of its owner's energy has reached it: every third makes it grow, up to twice its size.
    void AddScale(int32_t session_id);
    // It has given all that it got.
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
};

}  // namespace game
