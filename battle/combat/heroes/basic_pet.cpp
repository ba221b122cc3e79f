#include "battle/combat/heroes/basic_pet.h"

#include <memory>
#include <string>

#include "battle/combat/unit_events.h"
#include "battle/loop/time_utils.h"
#include "config/managers/heroes/pet_config_manager.h"

namespace game {

using engine::Fixed;
using engine::FixedVec2;
using tolvi::navmesh::TSPath;

namespace {

constexpr int32_t priority = 100;

class PetStateStand final : public tolvi::LazyBasicState {
  public:
    PetStateStand(std::string_view name, BasicPet& pet) : LazyBasicState(std::string(name), pet, priority) {}
};

class PetStateWalk final : public tolvi::LazyBasicState {
  public:
    explicit PetStateWalk(BasicPet& pet)
        : LazyBasicState(std::string(BasicPet::PET_STATE_WALK), pet, priority), pet_(pet) {}

    void ResetTargetPath(const TSPath& path) { target_path_ = path; }

  private:
    void InitWith(const tolvi::StateData& data) override { target_path_ = data.Get<TSPath>(0); }
    void Enter() override { pet_.PlayAnimation(1); }
    void Exit() override {
        pet_.PlayAnimation(0);
        target_path_ = {};
    }

    void Update() override {
        const Fixed step = TimeUtils::dt * BasicPet::move_speed;
        FixedVec2 pos = pet_.pet_pos2d;
        const FixedVec2 node = target_path_.currentV2();
        if (SquaredDistance(pos, node) < step * step) pos = node;
        if (pos != node || target_path_.MoveToNextNode()) {
            pos += Normalized(target_path_.currentV2() - pos) * step;
        } else {
            pet_.SetState(BasicPet::PET_STATE_IDLE);
        }
        pet_.pet_pos2d = pos;
    }

    BasicPet& pet_;
    TSPath target_path_;
};

}  // namespace

void BasicPet::Construct(int32_t player_session_id, int32_t id, bool is_blue) {
    LazyStateMachine::Construct(player_session_id);
    is_blue_team = is_blue;
    pet_id = id;
    petConfigData = PetConfigManager::Instance().GetPet(id);
    EVENT_DEFINE::SEND_PET_MOVE(SMID()).Listen(engine::Bind<&BasicPet::DoMove>(this));
}

void BasicPet::OnRegister() {
    RegisterState(std::make_unique<PetStateWalk>(*this));
    RegisterState(std::make_unique<PetStateStand>(PET_STATE_INIT, *this));
    RegisterState(std::make_unique<PetStateStand>(PET_STATE_IDLE, *this));
    SetState(PET_STATE_INIT);
}

void BasicPet::Clear() {
    EVENT_DEFINE::SEND_PET_MOVE(SMID()).Ignore(engine::Bind<&BasicPet::DoMove>(this));
    LazyStateMachine::Clear();
}

void BasicPet::DoMove(const TSPath& path) {
    if (!path.valid()) return;
    if (auto* walk = GetCurrentState<PetStateWalk>()) {
        walk->ResetTargetPath(path);
    } else {
        SetState(PET_STATE_WALK, {path});
    }
}

void BasicPet::PlayAnimation(int32_t animation_id) const {
    EVENT_DEFINE::PET_PLAYER_ANIMATION(SMID()).Queue(animation_id, 1);
}

}  // namespace game
