#include "ui/battle/hud/player_info_ui.h"

#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(PlayerInfoItem, icon_item, player_name, power, off_line, settlementHykesItem);
FIELDS(PlayerInfoUI, In(window_gob, close_button, blue_text, red_text, playerInfoItems));

// ---- a player

void PlayerInfoItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id_), Bind<&PlayerInfoItem::Refresh>(this));
    Listen(EVENT_DEFINE::QUIT_GAME, Bind<&PlayerInfoItem::TakeQuit>(this));
    Refresh();
}

void PlayerInfoItem::InitData(int32_t session_id) {
    session_id_ = session_id;  // before it listens
    Object().SetActive(true);
}

void PlayerInfoItem::Refresh() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (!player) return;
    icon_item->SetIcon(player->image);
    icon_item->SetIconFrame(player->ornament_map);
    ShowPlayerName(player_name, player->name, player->ornament_map);
    power->SetValue(GameUtils::GetSimpleValue(player->power()));
    // In duels nobody is told that a player has left.
    off_line.SetActive(!IsMode(player->game_mode, ModeFamily::versus) &&
                       !players->player_session_ids.Contains(session_id_));
    if (const auto statistics = StatisticsManager::Instance().GetPlayerStaisVO(session_id_))
        settlementHykesItem->SetData(*statistics->hykes_dict.Get());
}

// ---- all of them

void PlayerInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&PlayerInfoUI::Close>(this));
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const bool is_versus = IsMode(battle.current_game_mode, ModeFamily::versus);
    blue_text.SetActive(is_versus);
    red_text.SetActive(is_versus);
    blue_text->SetValue(TextOf(battle.is_blue_team ? "SYSTEM_TIPS_70" : "SYSTEM_TIPS_69"));
    red_text->SetValue(TextOf(battle.is_blue_team ? "SYSTEM_TIPS_69" : "SYSTEM_TIPS_70"));

    for (const auto& item : playerInfoItems) item.SetActive(false);
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return;
    const size_t rows_of_side = is_versus ? playerInfoItems.size() / 2 : playerInfoItems.size();
    size_t blue = 0, red = rows_of_side;
    // Those who have left stay in the list.
    for (const int32_t session_id : battle.sites) {
        const PlayerInGameVO* player = players->GetPlayerInGameVO(session_id);
        if (!player) continue;
        size_t& row = is_versus && !player->is_blue_team ? red : blue;
        const size_t end = &row == &blue ? rows_of_side : playerInfoItems.size();
        if (row < end) playerInfoItems[row++]->InitData(player->session_id);
    }
}

void PlayerInfoUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
}

}  // namespace game
