#include "ui/battle/heroes/change_pos_hero_item.h"

#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bench/placing.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/frame_countdown.h"

namespace game {

FIELDS(ChangePosHeroItem, In(face_gob, btn_change_pos, cost, txt_change_pos_cd));

namespace {

bool MayMove(int32_t hero_smid, const BattleField::Pad& pad) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return me && players && players->IsCanChangePos(me->session_id, hero_smid, pad.index);
}

}  // namespace

void ChangePosHeroItem::OnShow() {
    BasicUIScreen::OnShow();
    const Widget<DragItem> drag = DragItem::On(face_gob);
    drag->OnOver = Bind<&ChangePosHeroItem::Over>(this);
    drag->OnDrop = Bind<&ChangePosHeroItem::Drop>(this);
    drag->OnEnd = Bind<&ChangePosHeroItem::EndDrag>(this);
    Listen(btn_change_pos, [] { UIUtils::ShowTip("HERO_MOVES_BY_PULLING"); });
}

void ChangePosHeroItem::SetData(int32_t hero_smid, int32_t skin_id) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    const int32_t price = FieldOf(level, &BattleConfigVO::hero_transmit_cost);
    const GameMode mode = me ? me->game_mode : GameMode::no_in_game;
    const bool is_training = mode == GameMode::train || mode == GameMode::endless_train;
    const bool is_sold = mode == GameMode::gve || mode == GameMode::endless || mode == GameMode::raid;
    Object().SetActive((price > 0 && is_sold) || is_training);
    if (!Object().Active()) return;
    if (hero_smid != hero_smid_) DragItem::On(face_gob)->Cancel();
    hero_smid_ = hero_smid;
    skin_id_ = skin_id;
    cost.SetActive(price > 0);  // taken in training, too
    cost->Set(
        {static_cast<BattleCurrencyType>(FieldOf(level, &BattleConfigVO::hero_transmit_cost_type)), price});
    UpdateBtnChangePosState(*me);
}

void ChangePosHeroItem::UpdateBtnChangePosState(const PlayerInGameVO& me) {
    btn_change_pos->SetInteractable(me.CanUseChangePos());
    const Widget<FrameCountdown> rest = FrameCountdown::On(txt_change_pos_cd);
    rest->text = [](int64_t seconds) { return engine::Concat('(', seconds, "s)"); };
    rest->Until(me.next_change_pos_time_index);
}

void ChangePosHeroItem::Over(engine::Vec2 point) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !me->CanUseChangePos() || !btn_change_pos->Interactable())
        return DragItem::On(face_gob)->Cancel();
    PlacedHero::ClearWay();
    PlacedHero placed(skin_id_, [&](const BattleField::Pad& pad) { return MayMove(hero_smid_, pad); });
    placed.is_card = false;
    engine::Area::Of(*face_gob)->SetOpacity(placed.Show(BattleBoard::OnField(point)) ? 0.0f : 1.0f);
}

void ChangePosHeroItem::Drop(engine::Vec2 point) {
    const BattleField::Pad* pad = BattleBoard::OnField(point).pad;
    if (pad && MayMove(hero_smid_, *pad))
        SendCommand(command::change_hero_position_from_battle, hero_smid_, pad->index);
}

void ChangePosHeroItem::EndDrag() {
    engine::Area::Of(*face_gob)->SetOpacity(1);
    PlacedHero::Hide();
}

}  // namespace game
