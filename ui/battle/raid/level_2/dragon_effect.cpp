#include "ui/battle/raid/level_2/dragon_effect.h"

#include <algorithm>

#include "app/text/number_texts.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "engine/core/text.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/raid/level_2/token_color.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::BigInt;
using engine::Vec3;

void RaidLevel2DraonEffect::Enter(const StageStart&, engine::SceneObject&) {
    Clear();
    using namespace EVENT_DEFINE;
    using Part = RaidLevel2DraonEffect;
    Listen(RAID_L2_P3_DRAGON_CHAGNE_STATE, engine::Bind<&Part::SetState>(this));
    Listen(RAID_L2_P3_3_ADD_ENEMY_EFFECT, engine::Bind<&Part::AddEliteEnemyEffect>(this));
    Listen(RAID_L2_P3_3_REMOVE_ENEMY_EFFECT, engine::Bind<&Part::RemoveEliteEnemy>(this));
    Listen(RAID_L2_P3_3_ADD_HP_EFFECT, engine::Bind<&Part::AddHpEffect>(this));
    Listen(RAID_L2_P3_3_BOSS_ADD_HP_EFFECT, engine::Bind<&Part::AddHpByBossSkill>(this));
}

void RaidLevel2DraonEffect::Clear() {
    guards_.clear();
    heals_.clear();
}

void RaidLevel2DraonEffect::SetState(int32_t color, int32_t state) {
    if (color < 1 || color > static_cast<int32_t>(RaidDragons::most)) return;
    const auto place = static_cast<size_t>(color - 1);
    RaidDragons& dragons = RaidDragons::Instance();
    const auto now = static_cast<DragonState>(state);
    if (now == DragonState::ENTRY) {
        dragon_ = place;
        dragons.Show(place, color == 1 ? RaidDragons::black : RaidDragons::white);
    }
    dragons[place].SetState(now);
}

void RaidLevel2DraonEffect::AddHpEffect(const BigInt& healed) {
    BattleEffects::Instance().Play({.address = "fx/bullet/fuben_boss_jiaxue.prefab",
                                    .place = RaidDragons::Instance().ChestOf(dragon_),
                                    .size = 3});
    if (healed > 0) heals_.push_back({engine::Concat('+', NumberTexts::GetSimpleValue(healed))});
}

void RaidLevel2DraonEffect::AddHpByBossSkill(const BigInt& healed) {
    BattleEffects::Instance().Play({.address = "fx/bullet/fuben_boss_paoxiao.prefab",
                                    .place = RaidDragons::Instance().ChestOf(dragon_),
                                    .size = 5});
    AddHpEffect(healed);
}

void RaidLevel2DraonEffect::Draw(const StageFrame& frame) {
    constexpr float stays = 1, rises = 2;
    const Vec3 chest = RaidDragons::Instance().ChestOf(dragon_);
    for (const int32_t smid : guards_) {
        const std::optional<Vec3> head = BattleUnits::Instance().HeadOf(smid);
        if (head) frame.world.DrawLine(*head, chest, 0.35f, {.color = engine::Hex(0x9be07a), .glow = 0.8f});
    }
    for (Heal& heal : heals_) {
        heal.seconds += frame.seconds;
        const std::optional<engine::Vec2> at = frame.ToScreen(chest + Vec3(0, rises * heal.seconds, 0));
        if (!at) continue;
        const float wide = 200 * frame.point, high = 32 * frame.point;
        frame.Write(heal.text, {at->x - wide / 2, at->y - high / 2, wide, high},
                    {.size = 22 * frame.point, .color = engine::look::good}, engine::AlignX::Center);
    }
    std::erase_if(heals_, [](const Heal& heal) { return heal.seconds >= stays; });
    DrawTokens(frame);
}

// Over the crystal of each player of this room.
void RaidLevel2DraonEffect::DrawTokens(const StageFrame& frame) const {
    constexpr float above = 3.2f;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (battle.level != 2 || battle.phase != 2 || !battle.is_raid()) return;
    for (const int32_t session_id : battle.sites) {
        const int32_t color = TokenColor::Of(session_id);
        if (color == 0) continue;
        const CrystalPos crystal = RaidGameDataInBattleManager::Instance().GetOwnerCrystalPos(session_id);
        const Vec3 place = BattleField::Instance().ToWorld(Vec3(crystal.x, 0, crystal.z)) + Vec3(0, above, 0);
        frame.world.DrawSprite(place, {1.5f, 1.5f}, {.color = engine::look::gold, .glow = 0.3f});
        frame.world.DrawSprite(place, {1.1f, 1.1f},
                               {.color = color == 1 ? engine::Hex(0x2a2140) : engine::Hex(0xf4f8ff)});
    }
}

}  // namespace game

INSTANCE(game::RaidLevel2DraonEffect)
