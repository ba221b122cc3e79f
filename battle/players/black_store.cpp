#include "battle/players/black_store.h"

#include <algorithm>

#include "base/string_data.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/loop/draws.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

namespace {

constexpr int32_t offer_count = 8;
constexpr uint32_t modes_without_news =
    ModeFamily::bsyz;  // the first offers stay, and nobody is told of them

void Announce(std::string_view text, bool is_blue_team) {
    Show(EVENT_DEFINE::BATTLE_TIP_INFO, tolvi::StringData::Instance().GetString(text), is_blue_team, 1);
}

}  // namespace

void BlackStore::Open(GameMode game_mode) {
    if (is_open_) return;
    Refresh(game_mode);
    is_open_ = true;
}

void BlackStore::Refresh(GameMode game_mode) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return;
    items.Clear();
    bool has_exclusive = false;
    for (int32_t i = 0; i < offer_count; ++i) {
        const int32_t item_level = DrawPlace(ShopConfigManager::Instance().GetBlackStroeGachaPercent());
        const Equipment item = InGameShopManager::BlackShopCreateBattleEquipmentVO(game_mode, item_level);
        if (!item) continue;
        items.Add(item);
        has_exclusive = has_exclusive || item->hero_config_id != -1;
    }
    next_refresh_shop_index_ = TimeUtils::GetCurrentTimeIndex() + Cooldown();

    players->RefreshScreens();
    if (IsMode(game_mode, modes_without_news)) return;
    const PlayerInGameVO* own = players->GetCurrentPlayerVO();
    const auto button = BattleUserDBManager::Instance().GetBattleFunctionByType(ButtonFunctionType::SHOP);
    if (!own || button.state != ButtonFunctionValue::NORMAL) return;
    Announce("SHOPPING", own->is_blue_team);
    if (has_exclusive) Announce("SUPER_EQUI_3", own->is_blue_team);
}

// The player with the largest reduction counts for all.
int32_t BlackStore::Cooldown() const {
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    int32_t less = 0;
    for (const int32_t session_id : players.player_session_ids.GetReadOnlyArray()) {
        const PlayerInGameVO* player = players.GetPlayerInGameVO(session_id);
        if (!player) continue;
        less = std::max(less,
                        player->GetBuffValue(TriggerBuffType::reduce_refresh_equip_black_store_cd).ToInt());
    }
    return ShopConfigManager::Instance().GetRefreshEquipShopCD() - less;
}

void BlackStore::FrameUpdate(GameMode game_mode) {
    if (!is_open_ || IsMode(game_mode, modes_without_news)) return;
    if (TimeUtils::GetCurrentTimeIndex() == next_refresh_shop_index_) Refresh(game_mode);
}

void BlackStore::Clear() {
    is_open_ = false;
    next_refresh_shop_index_ = -1;
    items.Clear();
}

void BlackStore::AddTo(StateDigest& digest) const {
    digest.AddAll(is_open_, next_refresh_shop_index_);
    digest.AddList(items.GetReadOnlyArray(),
                   [&](const Equipment& item) { digest.Add(item ? item->smid : 0); });
}

}  // namespace game
