#include "ui/battle/bench/hero_mover.h"

#include <utility>

#include "app/services/sound_play_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/sound_define.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/pointer.h"
#include "ui/battle/bench/bench_battle_ui.h"
#include "ui/battle/bench/placing.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

namespace {

bool IsPreparing() {
    const BattleData* battle = BattleData::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    return battle && !battle->IsFirstWaveKnown();
}

void TakeBack(int32_t hero_smid) {
    SendCommand(command::sell_hero_from_battle, hero_smid);
}

// Tests the bench's place and not its cards: those are hidden as long as nobody waits.
bool IsOverBench(const BenchBattleUI& hud, engine::Vec2 point) {
    const engine::Ref<engine::SceneObject> bench = hud.bench->bench_gob;
    return bench && engine::Area::Of(*bench)->ContainsScreenPoint(point);
}

}  // namespace

void HeroMover::OnStep() {
    Component::OnStep();
    RestoreArrived();
    if (!engine::Display::Exists()) return;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (input.pressed) {
        End();
        const bool is_meant = !engine::Pointer::Current().IgnoresPress();
        if (!is_meant || !IsPreparing() || !BattleBoard::WidgetsAt(input.pointer).empty()) return;
        const engine::Shared<BasicHero> hero =
            BasicHeroManager::Instance().GetHero(BattleBoard::HeroAt(input.pointer));
        if (!hero) return;
        held_ = hero->SMID();
        skin_ = hero->skin_id;
        pad_ = hero->ditai_index;
        pressed_at_ = input.pointer;
    }
    if (held_ == -1) return;
    if (!IsPreparing() || !BasicHeroManager::Instance().GetHero(held_)) return End();
    if (CameraMove* camera = CameraMove::Current()) camera->LetGo();
    if (input.held) Follow(input.pointer);
    if (!input.released) return;
    if (is_lifted_) Drop(input.pointer);
    End();
}

void HeroMover::Follow(engine::Vec2 point) {
    if (!is_lifted_ && !engine::Pointer::HasStrayed(pressed_at_, point)) return;
    if (!std::exchange(is_lifted_, true)) {
        HeroModeManager::Instance().Lift(held_);
        if (BattleHud* hud = BattleHud::Current()) hud->CloseOpenUI();
    }
    PlacedHero placed(skin_, [this](const BattleField::Pad& pad) { return MayStandOn(pad); });
    placed.is_card = false;
    placed.Show(BattleBoard::At(point));
}

void HeroMover::Drop(engine::Vec2 point) {
    const BoardPoint board = BattleBoard::At(point);
    const auto* hud = dynamic_cast<const BenchBattleUI*>(BattleHud::Current());
    if (board.pad && MayStandOn(*board.pad)) {
        MoveTo(board.pad->index);
    } else if (hud && !board.pad && IsOverBench(*hud, point)) {
        TakeBack(held_);
    }
}

void HeroMover::End() {
    held_ = -1;
    if (!std::exchange(is_lifted_, false)) return;
    HeroModeManager::Instance().Lift(-1);
    PlacedHero::Hide();
}

bool HeroMover::MayStandOn(const BattleField::Pad& pad) const {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!players || !me || pad.index == pad_) return false;
    return players->ThisDitaiCanPut(pad.index) ||
           me->heroInBattleSMID.Contains(players->GetHeroInBattleSMID(pad.index));
}

void HeroMover::MoveTo(int32_t pad) {
    constexpr double patience = 2;
    arriving_.clear();
    const auto lift = [&](int32_t smid, int32_t to) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) return;
        Move& move = arriving_.emplace_back(
            Move{.skin = hero->skin_id, .pad = to, .casts_by_itself = hero->is_auto_use_skill, .worn = {}});
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray())
            move.worn.push_back(item->smid);
        TakeBack(smid);
    };
    const int32_t other = PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad);
    lift(held_, pad);
    lift(other, pad_);
    for (const Move& move : arriving_) SendCommand(command::shangzhen_by_skin, move.skin, move.pad);
    arrive_until_ = engine::Runtime::Current().Clock().total + patience;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_wujiangshangzhen);
}

void HeroMover::RestoreArrived() {
    if (arriving_.empty()) return;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const double now = engine::Runtime::Current().Clock().total;
    if (!players || !me || (now >= arrive_until_ && !OwnPlayer::Current().AwaitsBattle()))
        return arriving_.clear();
    std::erase_if(arriving_, [&](const Move& move) {
        const int32_t smid = players->GetHeroInBattleSMID(move.pad);
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        // Until the battle has carried out the move, another hero still stands there.
        if (!hero || hero->skin_id != move.skin) return false;
        // Some modes dress him anew.
        const bool is_bare = hero->equipment_backpack.Count() == 0;
        for (const int32_t item : is_bare ? move.worn : std::vector<int32_t>()) {
            const bool is_his = me->equipment_backpack.GetReadOnlyArray().Find(
                                    [&](const Equipment& one) { return one->smid == item; }) != nullptr;
            if (is_his) SendCommand(command::equipment_load, smid, item, -1);
        }
        const bool can_choose = CommandsOf(me->game_mode).Find(command::set_use_skill_type);
        if (can_choose && hero->is_auto_use_skill != move.casts_by_itself)
            SendCommand(command::set_use_skill_type, smid, move.casts_by_itself ? 1 : 0);
        return true;
    });
}

}  // namespace game
