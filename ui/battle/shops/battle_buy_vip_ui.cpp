#include "ui/battle/shops/battle_buy_vip_ui.h"

#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(BattleBuyVipUI, btn_close, card, gold_card);

void BattleBuyVipUI::Open() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return Close();
    Object().SetActive(true);
    card->SetData(2, *me);
    gold_card->SetData(6, *me);
}

}  // namespace game
