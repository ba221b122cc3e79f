#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "base/singleton.h"
#include "battle/raid/raid_records.h"
#include "ui/battle/stage_part.h"

namespace game {

// The movement of one dragon above the field: what it does now, and for how long it has done it.
class DragonAnimator {
  public:
    // The dragon comes down.
    void Init() { SetState(DragonState::ENTRY); }
    void SetState(DragonState state);
    void Hit();
    void Die();

    bool IsShown() const { return act_ != Act::None; }
    bool IsDead() const { return act_ == Act::Falls; }
    DragonState State() const { return state_; }

    // How the dragon is drawn at this moment. Places are metres from where it hovers.
    struct Pose {
        engine::Vec3 offset;
        float size = 1;
        float glow = 0;  // of what protects it
        bool falls = false;
        float seconds = 0;  // since that began
        float flash = 0;    // when it was hit
    };
    void Step(float seconds);
    Pose Now() const;

  private:
    enum class Act : uint8_t { None, Comes, Stands, Leaves, Roars, Falls };
    void Begin(Act act);

    Act act_ = Act::None;
    DragonState state_ = DragonState::NONE;
    bool is_safe_ = false;
    float seconds_ = 0;  // of the act
    float flash_ = 0;
};

// The dragons of a raid, larger than all others, beside that end of the field which is nearer to the player's
// own part. Screens say who is there, and events of the battle what they do. They stay for what follows its
// end.
//
//     RaidDragons::Instance().Show(0, "hero/601100");
//     RaidDragons::Instance()[0].SetState(DragonState::ROAR);
class RaidDragons final : public StagePart, public tolvi::WorldSingleton<RaidDragons> {
  public:
    static constexpr size_t most = 2;
    static constexpr std::string_view black = "raid/black_dragon", white = "raid/white_dragon",
                                      red = "raid/red_dragon";

    // Shows the dragon with this figure at this place; it comes down if it isn't there yet. A dragon that
    // helps the players stays when the others fall.
    enum class Side : uint8_t { Enemy, Helps };
    void Show(size_t place, std::string_view figure, Side side = Side::Enemy);
    DragonAnimator& operator[](size_t place) { return dragons_[place % most].animator; }
    // Sets the state of all dragons.
    void SetState(DragonState state);
    // All enemies among the dragons fall, as the last thing that is seen of them. If none is there, the red
    // one appears to fall.
    void Fall();
    engine::Vec3 PlaceOf(size_t place) const;
    // The middle of the player's own part of the field.
    engine::Vec3 OwnField() const;
    // Where shots hit the dragon.
    engine::Vec3 ChestOf(size_t place) const;

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;

  private:
    struct Dragon {
        int figure = -1;
        DragonAnimator animator;
        engine::Vec3 place;
        bool has_landed = false;  // once it has fallen
        Side side = Side::Enemy;
    };
    size_t Count() const;
    engine::Vec3 Right() const;     // of the player
    engine::Vec3 Outwards() const;  // from the middle, to the nearer end
    void SetStateOf(int32_t place, int32_t state);
    void DrawOne(const StageFrame& frame, Dragon& dragon);

    void DragonHit(bool is_dead);

    std::array<Dragon, most> dragons_;
    engine::Vec3 forward_ = {0, 0, 1};  // away from the player
};

}  // namespace game
