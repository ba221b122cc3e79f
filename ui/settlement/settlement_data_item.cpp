#include "ui/settlement/settlement_data_item.h"

#include <algorithm>
#include <string>

#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/energy_bar_ui.h"
#include "ui/battle/perks/hykes_tips_ui.h"
#include "ui/battle/perks/perk_icon.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_player_item.h"

namespace game {

FIELDS(SettlementPerk, icon, btn_tips);
FIELDS(SettlementHykesItem, In(hykes_parent, hykes_icon));
FIELDS(SettlementDataItem, name_text, value_text, hykes_items, Hidden(shares_bar));

void SettlementPerk::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_tips, Bind<&SettlementPerk::TipsBtnClick>(this));
}

void SettlementPerk::SetData(int32_t hykes_id, int32_t active_buff_id) {
    hykes_id_ = hykes_id;
    active_buff_id_ = active_buff_id;
    ShowPerkIcon(icon, hykes_id);
}

void SettlementPerk::TipsBtnClick() const {
    HallScreens::OpenAnywhere<HykesTipsUI>(
        [perk = hykes_id_, buff = active_buff_id_](HykesTipsUI& tips) { tips.Open(perk, buff); });
}

void SettlementHykesItem::SetData(const tolvi::OrderedMap<int32_t, int32_t>& hykes_dict) {
    icons_.Show(hykes_icon, hykes_dict.Keys(),
                [&](SettlementPerk& icon, int32_t perk) { icon.SetData(perk, *hykes_dict.Find(perk)); });
}

void SettlementDataItem::SetData(PlayerStatisType type, const Players& session_ids, bool shows_free_seats) {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    name_text->SetValue(
        tolvi::StringData::Instance().GetStringOffset("STATIS_TYPE_01", static_cast<int32_t>(type)));
    const bool has_pictures = type == PlayerStatisType::HYKES;
    std::array<engine::BigInt, columns> values;
    for (size_t i = 0; i < columns; ++i) values[i] = statistics.GetPlayerStatistic(type, session_ids[i]);
    const engine::BigInt best = *std::ranges::max_element(values);
    const auto is_there = [](int32_t player) { return player != SettlementPlayerItem::nobody; };
    const bool is_compared = std::ranges::count_if(session_ids, is_there) > 1;
    const engine::BigInt own = values[0] + values[1], others = values[2] + values[3];
    const bool is_duel = IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
    shares_bar.SetActive(is_duel && !has_pictures && own + others > 0);
    if (shares_bar.Active())
        shares_bar->SetValue(static_cast<float>(own.ToDouble() / (own + others).ToDouble()));
    for (size_t i = 0; i < columns; ++i) {
        const bool has_player = is_there(session_ids[i]), is_shown = has_player || shows_free_seats;
        value_text[i].SetActive(is_shown && !has_pictures);
        hykes_items[i].SetActive(is_shown && has_pictures);
        if (!has_player) {
            value_text[i]->SetValue("");
            hykes_items[i]->SetData({});
        } else if (!has_pictures) {
            value_text[i]->SetValue(statistics.GetPlayerStatisticsValue(type, session_ids[i]));
            const bool is_best = is_compared && best > 0 && values[i] == best;
            value_text[i]->SetColor(is_best ? engine::look::gold : engine::look::text);
        } else if (const auto player = statistics.GetPlayerStaisVO(session_ids[i])) {
            hykes_items[i]->SetData(*player->hykes_dict.Get());
        }
    }
}

}  // namespace game
