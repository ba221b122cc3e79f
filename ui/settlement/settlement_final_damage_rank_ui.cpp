#include "ui/settlement/settlement_final_damage_rank_ui.h"

#include <string>

#include "app/text/number_texts.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/scene/runtime.h"
#include "ui/base/player_name.h"
#include "ui/settlement/settlement_events.h"

namespace game {

FIELDS(SettlementFinalDamageItem, me_obj, rank_gobs, rank_text, player_icon, name_text, final_damage);
FIELDS(SettlementFinalDamageRankUI, In(item_parent, rank_item), close_button);

void SettlementFinalDamageItem::SetData(const PlayerFinalBossDamageRankVO& data, int index) {
    const auto place = static_cast<size_t>(index);
    for (size_t i = 0; i < rank_gobs.size(); ++i) rank_gobs[i].SetActive(i == place);
    rank_text->SetValue(std::to_string(index + 1));
    player_icon->SetData(CardOf(data));
    ShowPlayerName(name_text, data.name);
    final_damage->SetValue(NumberTexts::GetSimpleValue(data.current_damage));
    me_obj.SetActive(data.session_id == BattleUserDBManager::Instance().current_session_id);
}

void SettlementFinalDamageRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&SettlementFinalDamageRankUI::Close>(this));
}

void SettlementFinalDamageRankUI::Open(const std::vector<PlayerFinalBossDamageRankVO>& ranking) {
    constexpr double stays = 5;
    time_ = stays;
    Object().SetActive(true);
    rows_.Show(rank_item, ranking, &SettlementFinalDamageItem::SetData);
}

void SettlementFinalDamageRankUI::OnStep() {
    time_ -= engine::Runtime::Current().Clock().delta;
    if (time_ <= 0) Close();
}

void SettlementFinalDamageRankUI::Close() {
    Object().SetActive(false);
    EVENT_DEFINE::GVE_FINALDAMAGERANK_CLOSE.Raise();
}

}  // namespace game
