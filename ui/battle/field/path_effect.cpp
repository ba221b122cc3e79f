#include "ui/battle/field/path_effect.h"

#include <algorithm>

#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/field/battle_field.h"

namespace game {

using engine::Bind;
using engine::Matrix;
using engine::Quaternion;
using engine::Vec3;

namespace {

constexpr float speed = 7;  // lengths of the battle a second
constexpr int passes = 2;
constexpr float between_prints = 1, beside_the_way = 0.5f;  // metres
constexpr float print_height = 0.09f;
constexpr float seconds_seen = 2.5f;

}  // namespace

void PathEffect::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::ENMEY_PATH_EFFECT, Bind<&PathEffect::EnemyPathEffect>(this));
    Listen(EVENT_DEFINE::SINGLE_PROLOGUE_ENMEY_PATH_EFFECT, Bind<&PathEffect::ProloguePathEffect>(this));
    Listen(EVENT_DEFINE::PVE_ENEMY_PATH_EFFECT_SHOW, Bind<&PathEffect::EnemyPathEffectShow>(this));
}

void PathEffect::Clear() {
    shown_.clear();
    prints_.clear();
    path_ = -1;
}

void PathEffect::EnemyPathEffect(std::string_view, std::string_view path) {
    if (!shown_.emplace(path).second) return;
    path_ = BattleField::Instance().Map().paths.GetCustomPathKey(path);
    goes_on_ = true;
    walked_ = 0;
    passes_left_ = passes;
    last_ = {};
}

// Shows the way from the player's own first door.
void PathEffect::ProloguePathEffect(int32_t is_wanted) {
    if (is_wanted != 1) return EnemyPathEffectShow(false);
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const int32_t own = battle.current_session_id;
    const auto seat = std::ranges::find(battle.userDB.sites, own) - battle.userDB.sites.begin();
    const DoorGroupData* group = BattleField::Instance().Map().door_group.Find(static_cast<size_t>(seat));
    const MakeEnemyDoorData* door = group ? group->doors.Find(0) : nullptr;
    if (door) EnemyPathEffect(door->level_name, door->oncePath_name);
}

void PathEffect::Follow(float seconds) {
    if (path_ < 0 || !goes_on_) return;
    const BattleField& field = BattleField::Instance();
    const MapPaths& paths = field.Map().paths;
    walked_ += speed * seconds;
    const auto centimetres = static_cast<int32_t>(walked_ * 100);
    Tread(field.ToWorld(paths.GetPathPoints(path_, engine::Fixed(centimetres) / 100)));
    if (walked_ < paths.GetWalkLength(path_).ToFloat()) return;
    walked_ = 0;
    if (--passes_left_ == 0) path_ = -1;
}

// Leaves a footprint, left and right in turn.
void PathEffect::Tread(Vec3 place) {
    if (Distance(place, last_) < between_prints) return;
    const Vec3 forward = Normalized(place - last_);
    const bool goes_on = Distance(place, last_) < 2 * between_prints;  // else it has begun anew
    last_ = place;
    if (!goes_on) return;
    const Vec3 right = {forward.z, 0, -forward.x};
    prints_.push_back({.place = place + right * (beside_the_way * side_), .forward = forward});
    side_ = -side_;
}

void PathEffect::Draw(const StageFrame& frame) {
    static const engine::PropertyId color_id = engine::PropertyIdOf("_Color");
    static const Quaternion flat = Quaternion::AngleAxis(90, {1, 0, 0});
    for (Print& print : prints_) {
        print.seconds += frame.seconds;
        properties_.Set(color_id,
                        engine::Color{0, 0, 0, 0.8f * std::max(0.0f, 1 - print.seconds / seconds_seen)});
        const Quaternion lying = Quaternion::Look(print.forward) * flat;
        const auto draw = [&](float ahead, float width, float length) {
            frame.world.Draw(*square_, print_,
                             Matrix::Placement(print.place + print.forward * ahead + Vec3(0, print_height, 0),
                                               lying, {width, length, 1}),
                             properties_);
        };
        draw(0.12f, 0.46f, 0.66f);  // the ball of the foot,
        draw(-0.26f, 0.36f, 0.4f);  // and its heel
    }
    std::erase_if(prints_, [](const Print& print) { return print.seconds >= seconds_seen; });
}

}  // namespace game

INSTANCE(game::PathEffect)
