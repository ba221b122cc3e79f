#include "ui/battle/raid/level_2/raid_torch_effect.h"

#include <algorithm>
#include <cmath>

#include "battle/raid/raid_events.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {

using engine::Vec3;

void RaidTorchEffect::Enter(const StageStart&, engine::SceneObject&) {
    burning_ = 0;
    heat_ = {};
    Listen(EVENT_DEFINE::RAID_SHOW_TORCH_EFFECT, engine::Bind<&RaidTorchEffect::Light>(this));
}

void RaidTorchEffect::Draw(const StageFrame& frame) {
    constexpr float away = 9, aside = 5, height = 2.4f, width = 0.25f, catches_fire = 0.6f;
    if (burning_ == 0) return;
    seconds_ += frame.seconds;
    const Vec3 forward = Normalized(Vec3(frame.forward.x, 0, frame.forward.z));
    const Vec3 right = {forward.z, 0, -forward.x};
    const Vec3 middle = RaidDragons::Instance().OwnField() + forward * away;
    for (size_t i = 0; i < most; ++i) {
        const Vec3 foot = middle + right * (aside * (static_cast<float>(i) - 1));
        const Vec3 top = foot + Vec3(0, height, 0);
        frame.world.DrawLine(foot, top, width, {.color = engine::Hex(0x6a4a30)});
        if (static_cast<int32_t>(i) >= burning_) continue;
        heat_[i] = std::min(heat_[i] + frame.seconds / catches_fire, 1.0f);
        const float flicker = heat_[i] * (1 + 0.12f * std::sin(seconds_ * 11 + static_cast<float>(i) * 2));
        frame.world.DrawSprite(top + Vec3(0, 0.5f, 0), {5 * flicker, 5 * flicker},
                               {.color = engine::Hex(0xff9a3c).WithAlpha(0.35f), .glow = 1});
        frame.world.DrawSprite(top + Vec3(0, 0.4f, 0), {0.9f * flicker, 1.5f * flicker},
                               {.color = engine::Hex(0xffd97a), .glow = 0.8f});
    }
}

}  // namespace game

INSTANCE(game::RaidTorchEffect)
