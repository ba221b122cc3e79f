#include "ui/battle/bans/battle_ban_pool_ui.h"

#include <algorithm>
#include <string>

#include "app/text/text_of.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(BattleBanRow, colour_text, limit_text, nobody_text, hero_template);
FIELDS(BattleBanPoolUI, row_template, close_button);

void BattleBanRow::SetData(const Shown& row) {
    const int32_t limit = CardConfigManager::Instance().GetBanCardPoolLimit(row.colour);
    colour_text->SetValue(tolvi::StringData::Instance().GetStringOffset("BAN_COLOUR", row.colour));
    colour_text->SetColor(engine::look::quality[static_cast<size_t>(row.colour)]);
    limit_text->SetValue(limit > 0 ? TextOf("BAN_STAY", {std::to_string(limit)}) : TextOf("BAN_NO_LIMIT"));
    nobody_text.SetActive(row.heroes.empty());
    heroes_.Show(hero_template, row.heroes,
                 [](FetterNameItem& item, int32_t hero) { item.SetData(hero, true); });
}

void BattleBanPoolUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BattleBanPoolUI::Close>(this));
}

std::vector<int32_t> BattleBanPoolUI::Banned() {
    // In raids the same list names those who do come.
    constexpr uint32_t with_bans =
        ModeFamily::versus | ModeFamily::gve | ModeFamily::endless | ModeFamily::mgve;
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const bool votes_on_cards =
        GameRandomEventType{battle.userDB.pvp_random_event_id} == GameRandomEventType::card_pool;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players || votes_on_cards || !IsMode(battle.userDB.current_game_mode, with_bans)) return {};
    const auto self = players->GetRoomPlayerInfo(battle.current_session_id);
    return self ? self->ban_pool_card_list : std::vector<int32_t>();
}

void BattleBanPoolUI::Open(const std::vector<int32_t>& heroes) {
    Object().SetActive(true);
    std::vector<BattleBanRow::Shown> rows = {{.colour = 3}, {.colour = 2}, {.colour = 1}, {.colour = 0}};
    for (const int32_t hero : heroes) {
        const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(hero);
        for (BattleBanRow::Shown& row : rows) {
            if (FieldOr(data, &HeroDataVO::colour, -1) == row.colour) row.heroes.push_back(hero);
        }
    }
    rows_.Show(row_template, rows, &BattleBanRow::SetData);
}

}  // namespace game
