#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "ui/battle/effects/effect_look.h"
#include "ui/battle/stage_part.h"

namespace game {

// An effect that flashes, bursts or glows somewhere on the field for a while.
struct PlayedEffect {
    std::string_view address;  // of its art; "empty": none
    engine::Vec3 place;
    float seconds = 1;
    // An enemy, a summon or a hero; it stays where that one was last seen.
    std::optional<int32_t> follows = {};
    float size = 1;
    // Goes on and on, to the end of its time or until the one that it follows has gone.
    bool lasts = false;
    std::string_view ends_with = {};  // of one that lasts
    // A lasting effect that waits where it is until PassOn gives it to a unit of this player.
    std::optional<int32_t> waits_for = {};
    // Tells the player something, and so is also seen with effects off.
    bool tells = false;
};

//     BattleEffects::Instance().Play({.address = "fx/hit/arrow.prefab", .place = place, .seconds = 0.5f});
class BattleEffects final : public StagePart, public tolvi::WorldSingleton<BattleEffects> {
  public:
    static constexpr float for_ever = 1e9f;  // seconds
    // Converts a time of the battle, which counts in frames.
    static float SecondsOf(int32_t frames);

    void Play(const PlayedEffect& effect);
    // Ends all lasting effects with this art.
    void End(std::string_view address);
    // Plays an effect on a unit that is hit. Of many at a time only a few are shown.
    void PlayHit(std::string_view address, engine::Vec3 place, int32_t target);
    // Replaces the lasting effect of a pad; "empty" ends it.
    void PlayOnPad(std::string_view address, int32_t pad);
    bool IsOnPad(int32_t pad) const;
    // Gives effects that wait for this player to the unit, which they follow from now on.
    void PassOn(int32_t session_id, int32_t smid);

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Exit() override;
    void Clear() override;

  private:
    struct Playing {
        const EffectLook* look;
        const EffectLook* ends_with;  // null: nothing
        engine::Vec3 place;
        engine::Vec3 offset;  // from whom it follows
        std::optional<int32_t> follows;
        std::optional<int32_t> hits;
        std::optional<int32_t> pad;
        std::optional<int32_t> waits_for;
        float size;
        float turn;
        float seconds;
        float played;
        bool lasts;
    };
    Playing* Add(const PlayedEffect& effect);
    // False when the effect is over.
    static bool GoOn(Playing& effect, const StageFrame& frame);

    std::vector<Playing> playing_;
};

}  // namespace game
