#include "ui/battle/raid/raid_dragons.h"

#include <algorithm>
#include <cmath>

#include "app/services/sound_play_manager.h"
#include "base/invoke_delegate_manager.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "config/constants/sound_define.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr float comes = 1.2f, leaves = 1.2f, roars = 1.5f, falls = 0.7f, flashes = 0.4f;
constexpr float size = 3.2f;
constexpr float hovers = 1.4f, above = 16;  // metres

void After(float seconds, engine::Callback<void()> action) {
    tolvi::InvokeDelegateManager::Instance().InvokeDelegate(std::move(action), seconds);
}

}  // namespace

// ---- one of them

void DragonAnimator::Begin(Act act) {
    act_ = act;
    seconds_ = 0;
}

void DragonAnimator::SetState(DragonState state) {
    // A dragon that enters can't be hurt, unless it comes back after having left. It may be told twice.
    const bool is_back =
        state_ == DragonState::LEAVE || (state_ == DragonState::ENTRY && IsShown() && !is_safe_);
    is_safe_ = state == DragonState::INVINCIBLE || (state == DragonState::ENTRY && !is_back);
    state_ = state;
    switch (state) {
        case DragonState::ENTRY:
            return Begin(Act::Comes);
        case DragonState::LEAVE:
            return Begin(IsShown() ? Act::Leaves : Act::None);
        case DragonState::ROAR:
            return Begin(Act::Roars);
        case DragonState::INVINCIBLE:
        case DragonState::STAND:
            return Begin(Act::Stands);
        case DragonState::NONE:
            break;
    }
}

void DragonAnimator::Hit() {
    flash_ = flashes;
}

void DragonAnimator::Die() {
    is_safe_ = false;
    Begin(Act::Falls);
}

void DragonAnimator::Step(float seconds) {
    seconds_ += seconds;
    flash_ = std::max(flash_ - seconds, 0.0f);
    if (act_ == Act::Leaves && seconds_ >= leaves) act_ = Act::None;
    if ((act_ == Act::Comes && seconds_ >= comes) || (act_ == Act::Roars && seconds_ >= roars))
        Begin(Act::Stands);
}

DragonAnimator::Pose DragonAnimator::Now() const {
    Pose pose{.offset = {0, hovers + 0.25f * std::sin(seconds_ * 1.8f), 0},
              .glow = is_safe_ ? 1.0f : 0,
              .seconds = seconds_,
              .flash = flash_ / flashes};
    switch (act_) {
        case Act::Comes: {
            const float left = 1 - std::min(seconds_ / comes, 1.0f);
            pose.offset.y += above * left * left;
            break;
        }
        case Act::Leaves: {
            const float gone = std::min(seconds_ / leaves, 1.0f);
            pose.offset.y += above * gone * gone;
            break;
        }
        case Act::Roars:
            pose.size = 1 + 0.18f * std::sin(std::min(seconds_ / roars, 1.0f) * 3.14159f);
            break;
        case Act::Falls: {
            const float fallen = std::min(seconds_ / falls, 1.0f);
            pose.offset = {0, hovers * (1 - fallen * fallen), 0};
            pose.falls = true;
            break;
        }
        case Act::None:
        case Act::Stands:
            break;
    }
    return pose;
}

// ---- all of them

void RaidDragons::Enter(const StageStart&, engine::SceneObject&) {
    dragons_ = {};
    Listen(EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE, Bind<&RaidDragons::SetState>(this));
    Listen(EVENT_DEFINE::RAID_DRAGON_EFFECT_INIT,
           engine::Callback<void()>([this] { SetState(DragonState::ENTRY); }));
    Listen(EVENT_DEFINE::RAID_PHASE_THREE_3_DRAGON_CHAGNE_STATE, Bind<&RaidDragons::SetStateOf>(this));
    Listen(EVENT_DEFINE::RAID_DRAGON_DEAD_EFFECT, Bind<&RaidDragons::Fall>(this));
    Listen(EVENT_DEFINE::RAID_CANNON_DRAGON_HIT_EFFECT, Bind<&RaidDragons::DragonHit>(this));
}

size_t RaidDragons::Count() const {
    return static_cast<size_t>(
        std::ranges::count_if(dragons_, [](const Dragon& dragon) { return dragon.figure != -1; }));
}

void RaidDragons::Show(size_t place, std::string_view figure, Side side) {
    if (place >= most) return;
    Dragon& dragon = dragons_[place];
    dragon.figure = UnitFigures::Instance().Find(figure);
    dragon.has_landed = false;
    dragon.side = side;
    if (!dragon.animator.IsShown()) dragon.animator.Init();
}

void RaidDragons::SetState(DragonState state) {
    for (Dragon& dragon : dragons_) {
        if (dragon.figure != -1) dragon.animator.SetState(state);
    }
}

void RaidDragons::SetStateOf(int32_t place, int32_t state) {
    if (place >= 0 && place < static_cast<int32_t>(most))
        (*this)[static_cast<size_t>(place)].SetState(static_cast<DragonState>(state));
}

void RaidDragons::Fall() {
    if (Count() == 0) {
        Show(0, red);
        dragons_[0].animator.SetState(DragonState::STAND);
    }
    for (Dragon& dragon : dragons_) {
        const bool can_fall = dragon.figure != -1 && dragon.side == Side::Enemy;
        if (can_fall && !dragon.animator.IsDead()) dragon.animator.Die();
    }
}

Vec3 RaidDragons::OwnField() const {
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const std::vector<int32_t>& sites = battle.userDB.sites;
    const auto seat = std::ranges::find(sites, battle.current_session_id.Get()) - sites.begin();
    const BattleField& field = BattleField::Instance();
    const Vec3 middle = field.Middle();
    const std::optional<BattleField::Gate> gate = field.FindGate(static_cast<int32_t>(seat), 0);
    return gate ? middle + Right() * Dot(gate->place - middle, Right()) : middle;
}

Vec3 RaidDragons::Right() const {
    return {forward_.z, 0, -forward_.x};
}

Vec3 RaidDragons::Outwards() const {
    const bool is_right = Dot(OwnField() - BattleField::Instance().Middle(), Right()) > 0;
    return is_right ? Right() : -Right();
}

// Where a dragon hovers: beside the last pads, so that it hides nobody. Several ones are behind each other.
Vec3 RaidDragons::PlaceOf(size_t place) const {
    constexpr float aside = 5.2f, behind = 3.6f, before = 5;
    const float depth = Count() < 2 ? 0 : place == 0 ? -before : behind;
    const BattleField& field = BattleField::Instance();
    float end = 0;
    for (const BattleField::Pad& pad : field.Pads())
        end = std::max(end, Dot(pad.place - field.Middle(), Outwards()));
    return field.Middle() + Outwards() * (end + aside) + forward_ * depth;
}

Vec3 RaidDragons::ChestOf(size_t place) const {
    return PlaceOf(place) + Vec3(0, hovers + size, 0);
}

void RaidDragons::Draw(const StageFrame& frame) {
    forward_ = Normalized(Vec3(frame.forward.x, 0, frame.forward.z));
    for (size_t place = 0; place < most; ++place) {
        Dragon& dragon = dragons_[place];
        if (dragon.figure == -1) continue;
        dragon.animator.Step(frame.seconds);
        dragon.place = PlaceOf(place);
        if (dragon.animator.IsShown()) DrawOne(frame, dragon);
    }
}

void RaidDragons::DrawOne(const StageFrame& frame, Dragon& dragon) {
    const DragonAnimator::Pose pose = dragon.animator.Now();
    const Vec3 place = dragon.place + pose.offset;
    // Turned aside, so that all of it can be seen, and a little towards the players.
    const engine::Color flash = {1, 1 - 0.6f * pose.flash, 1 - 0.6f * pose.flash, 1};
    UnitFigures::Instance().Show({.figure = dragon.figure,
                                  .place = place,
                                  .forward = Normalized(Outwards() * -0.8f - forward_),
                                  .size = size * pose.size,
                                  .shadow_size = size,
                                  .clip = pose.falls ? Clip::Topple : Clip::Idle,
                                  .seconds = pose.seconds,
                                  .is_somebody = true,
                                  .tint = flash});
    if (pose.glow > 0) {
        const float wide = 2.6f * size;
        frame.world.DrawSprite(place + Vec3(0, size, 0), {wide, wide},
                               {.color = engine::Hex(0x7fd0ff).WithAlpha(0.4f * pose.glow), .glow = 0.7f});
    }
    if (!pose.falls || dragon.has_landed || pose.seconds < falls) return;
    // The fallen dragon reaches the ground, which shakes.
    dragon.has_landed = true;
    BattleEffects::Instance().Play({.address = "fx/battle/death.prefab", .place = dragon.place, .size = 5});
    BattleEffects::Instance().Play({.address = "fx/battle/quake.prefab", .place = dragon.place, .size = 4});
    EVENT_DEFINE::CAMERA_SHAKE.Queue(0.4f, 0.2f);
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_shuijingbaozha);
}

void RaidDragons::DragonHit(bool is_dead) {
    constexpr float looked_at = 3;
    for (Dragon& dragon : dragons_) dragon.animator.Hit();
    if (!is_dead) return;
    After(flashes, Bind<&RaidDragons::Fall>(this));
    After(flashes + looked_at,
          [this] { EVENT_DEFINE::RAID_DRAGON_ATTACK_CAMERA_MOVE.Raise(true, OwnField()); });
}

}  // namespace game

INSTANCE(game::RaidDragons)
