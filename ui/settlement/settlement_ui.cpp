#include "ui/settlement/settlement_ui.h"

#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/battle.h"

namespace game {

FIELDS(SettlementUI, In(waitting, battleCleanUI), In(result, wave_text, ok_button));

void SettlementUI::OpenWaiting(const BattleEnd& end) {
    Object().SetActive(true);
    waitting.SetActive(true);
    result.SetActive(false);
    battleCleanUI->Open(end);
}

void SettlementUI::OpenResult(const S2C_GVEBattleResult& battle) {
    Object().SetActive(true);
    waitting.SetActive(false);
    result.SetActive(true);
    wave_text->SetValue(engine::Concat("第 ", battle.wave_index, " 波"));
}

}  // namespace game
