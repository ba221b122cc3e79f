#include "ui/battle/raid/level_2/dragon_effect.h"

#include <algorithm>
#include <utility>

#include "app/text/number_texts.h"
#include "app/text/text_of.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/units/ecs_data_manager.h"
#include "battle/units/unit_records.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/raid/level_2/token_color.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/unit_figures.h"
#include "ui/battle/units/unit_rules.h"

namespace game {

using engine::BigInt;
using engine::Vec3;

namespace {

constexpr float hovers = 1.2f, size = 2;  // metres

// The dragon is only drawn in the last phase of level 2.
bool IsFoughtHere() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    return battle.is_raid() && battle.level == 2 && battle.phase == 2;
}
bool IsBlack(const EnemyConfigComponent& dragon) {
    return dragon.config->drop_args == static_cast<int32_t>(RaidPlayerColor::BLACK);
}

}  // namespace

void RaidLevel2DraonEffect::Enter(const StageStart&, engine::SceneObject&) {
    Clear();
    using namespace EVENT_DEFINE;
    using Part = RaidLevel2DraonEffect;
    Listen(RAID_L2_P3_DRAGON_CHAGNE_STATE, engine::Bind<&Part::SetState>(this));
    Listen(RAID_UPDATE_PHASE_3_INDEX, engine::Bind<&Part::SetStep>(this));
    Listen(RAID_L2_P3_3_ADD_ENEMY_EFFECT, engine::Bind<&Part::AddEliteEnemyEffect>(this));
    Listen(RAID_L2_P3_3_REMOVE_ENEMY_EFFECT, engine::Bind<&Part::RemoveEliteEnemy>(this));
    Listen(RAID_L2_P3_3_ADD_HP_EFFECT, engine::Bind<&Part::AddHpEffect>(this));
    Listen(RAID_L2_P3_3_BOSS_ADD_HP_EFFECT, engine::Bind<&Part::AddHpByBossSkill>(this));
}

void RaidLevel2DraonEffect::Clear() {
    dragon_ = -1;
    guards_.clear();
    heals_.clear();
}

Vec3 RaidLevel2DraonEffect::Head() const {
    return place_ + Vec3(0, hovers + size, 0);
}

void RaidLevel2DraonEffect::Follow(float seconds) {
    if (!IsFoughtHere()) return;
    const UnitStep step = BeginUnitStep(seconds);
    const ECSDataManager& tables = ECSDataManager::Instance();
    const int32_t last = std::exchange(dragon_, -1);
    if (!step.soldiers) return;
    for (const int32_t smid : step.soldiers->GetAllSoilder()) {
        const EnemyConfigComponent* enemy = tables.soliderConfigDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = tables.unitTransformDataDict.TryGetRefValue(smid);
        if (!enemy || !transform || enemy->enemy_type() != EnemyType::PHASE_3_BOSS) continue;
        const Vec3 target = step.field.ToWorld(transform->Position.Get());
        const Vec3 way = target - place_;
        const bool is_new = smid != last;
        is_black_ = IsBlack(*enemy);
        if (is_new)
            figure_ = UnitFigures::Instance().Find(is_black_ ? RaidDragons::black : RaidDragons::white);
        if (!is_new && Length(way) > 0.01f) forward_ = Normalized(way);
        place_ = is_new ? target : place_ + way * step.closing;
        flying_ = is_new ? 0 : flying_ + seconds;
        dragon_ = smid;
    }
}

void RaidLevel2DraonEffect::SetState(int32_t, int32_t state) {
    constexpr int32_t roars = static_cast<int32_t>(DragonState::ROAR);
    if (state == roars) Play("fx/bullet/fuben_boss_paoxiao.prefab", 5);
}

void RaidLevel2DraonEffect::SetStep(int32_t step) {
    constexpr int32_t behind_last = 3;
    if (!IsFoughtHere() || step < behind_last) return;
    RaidDragons::Instance().Show(0, RaidDragons::black);
    RaidDragons::Instance().Show(1, RaidDragons::white);
}

void RaidLevel2DraonEffect::Play(std::string_view address, float size) const {
    BattleEffects::Instance().Play({.address = address, .place = Head(), .size = size});
}

void RaidLevel2DraonEffect::AddHpEffect(const BigInt& healed) {
    Play("fx/bullet/fuben_boss_jiaxue.prefab", 3);
    if (healed > 0) heals_.push_back({engine::Concat('+', NumberTexts::GetSimpleValue(healed))});
}

void RaidLevel2DraonEffect::AddHpByBossSkill(const BigInt& healed) {
    Play("fx/bullet/fuben_boss_paoxiao.prefab", 5);
    AddHpEffect(healed);
}

// The rings are wider than the picture. When the dragon is outside, a sign at the edge tells on which side.
void RaidLevel2DraonEffect::PointOut(const StageFrame& frame) const {
    if (frame.Sees(Head(), size)) return;
    const engine::Host& screen = engine::Display::Current().Screen();
    const auto width = static_cast<float>(screen.Width()), height = static_cast<float>(screen.Height());
    const bool is_right = Dot(place_ - frame.eye, {frame.forward.z, 0, -frame.forward.x}) > 0;
    const std::string name = TextOf(is_black_ ? "RAID_DRAGON_BLACK" : "RAID_DRAGON_WHITE");
    const float border = 16 * frame.point, high = 32 * frame.point;
    frame.Write(is_right ? engine::Concat(name, " →") : engine::Concat("← ", name),
                {border, (height - high) / 2, width - 2 * border, high},
                {.size = 26 * frame.point,
                 .color = engine::look::gold,
                 .outline = 3 * frame.point,
                 .outline_color = engine::look::text_on_gold},
                is_right ? engine::AlignX::Right : engine::AlignX::Left);
}

void RaidLevel2DraonEffect::Draw(const StageFrame& frame) {
    constexpr float stays = 1, rises = 2;
    if (dragon_ != -1) {
        UnitFigures::Instance().Show({.figure = figure_,
                                      .place = place_ + Vec3(0, hovers, 0),
                                      .forward = forward_,
                                      .size = size,
                                      .shadow_size = size,
                                      .seconds = flying_,
                                      .is_somebody = true});
        PointOut(frame);
    }
    for (const int32_t smid : guards_) {
        const std::optional<Vec3> head = BattleUnits::Instance().HeadOf(smid);
        if (head && dragon_ != -1)
            frame.world.DrawLine(*head, Head(), 0.35f, {.color = engine::Hex(0x9be07a), .glow = 0.8f});
    }
    for (Heal& heal : heals_) {
        heal.seconds += frame.seconds;
        const std::optional<engine::Vec2> at = frame.ToScreen(Head() + Vec3(0, rises * heal.seconds, 0));
        if (!at) continue;
        const float wide = 200 * frame.point, high = 32 * frame.point;
        frame.Write(heal.text, {at->x - wide / 2, at->y - high / 2, wide, high},
                    {.size = 22 * frame.point, .color = engine::look::good}, engine::AlignX::Center);
    }
    std::erase_if(heals_, [](const Heal& heal) { return heal.seconds >= stays; });
    DrawTokens(frame);
}

// Draws the scale of each player of this room over his crystal.
void RaidLevel2DraonEffect::DrawTokens(const StageFrame& frame) const {
    constexpr float above = 2;
    if (!IsFoughtHere()) return;
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        const int32_t color = TokenColor::Of(session_id);
        if (color == 0) continue;
        const CrystalPos crystal = RaidGameDataInBattleManager::Instance().GetOwnerCrystalPos(session_id);
        const Vec3 place = BattleField::Instance().ToWorld(Vec3(crystal.x, 0, crystal.z)) + Vec3(0, above, 0);
        frame.world.DrawSprite(place, {1.5f, 1.5f}, {.color = engine::look::gold, .glow = 0.3f});
        frame.world.DrawSprite(place, {1.1f, 1.1f},
                               {.color = color == 1 ? engine::Hex(0x6a4ab8) : engine::Hex(0xf4f8ff)});
    }
}

}  // namespace game

INSTANCE(game::RaidLevel2DraonEffect)
