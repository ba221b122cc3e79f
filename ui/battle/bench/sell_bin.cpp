#include "ui/battle/bench/sell_bin.h"

#include "app/tutorials/tutorial_gates.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(SellBin, sell_gold);

void SellBin::Open(int32_t gold) {
    Object().SetActive(TutorialGates::Instance().isCanShowRubbish);
    sell_gold.SetActive(gold > 0);  // where heroes are free, they are worth nothing
    sell_gold->SetValue(engine::Concat('+', gold));
}

bool SellBin::IsCanSell(const BoardPoint& point) {
    const BattleHud* hud = BattleHud::Current();
    return hud && hud->rubbish_gob && point.IsOn(hud->rubbish_gob->Object());
}

}  // namespace game
