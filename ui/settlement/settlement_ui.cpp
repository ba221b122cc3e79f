#include "ui/settlement/settlement_ui.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/rooms/room_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/mgve_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/win_or_die_records.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"
#include "ui/settings/bug_feedback_ui.h"
#include "ui/settlement/settlement_events.h"

namespace game {

FIELDS(SettlementUI, In(waitting, battleCleanUI),
       In(result, win, failed, raid_failed, wave_text, self_team_text, oppo_team_text,
          In(guild_pvp_score_gob, guild_pvp_score_text), settlementPlayerItems, data_list, bug_button,
          chat_button, ok_button),
       settlementHeroUI, pvpSettlementRankUI);

using Statis = PlayerStatisType;

// How a mode compares its players in the result table.
struct SettlementUI::Comparison {
    bool always_won = false;       // the mode has no defeat, only how far one got
    bool is_raid = false;          // a lost raid has a text of its own
    bool shows_free_seats = true;  // in duels sides may differ
    std::vector<PlayerStatisType> without = {};
};
const SettlementUI::Comparison SettlementUI::together = {};
const SettlementUI::Comparison SettlementUI::cities = {
    .without = {Statis::GOLD, Statis::GOLD_CHALLENGE_LEVEL, Statis::EQUIP_CHALLENGE_LEVEL,
                Statis::EXTRA_ADD_GOLD, Statis::KILL_OTHER_PLAYER_ENEMY_COUNT, Statis::DPG,
                Statis::BUF_HOER_COST_GOLD}};
const SettlementUI::Comparison SettlementUI::endured = {.always_won = true, .without = cities.without};
const SettlementUI::Comparison SettlementUI::raid = {.is_raid = true};
const SettlementUI::Comparison SettlementUI::mgve = {.without = {Statis::FINAL_BOSS_DAMAGE}};
const SettlementUI::Comparison SettlementUI::versus = {
    .shows_free_seats = false,
    .without = {Statis::FINAL_BOSS_DAMAGE, Statis::GOLD_CHALLENGE_LEVEL, Statis::EQUIP_CHALLENGE_LEVEL,
                Statis::EXTRA_ADD_GOLD}};

const SettlementUI::Comparison SettlementUI::watched_duel = {
    .shows_free_seats = false,
    .without = {Statis::FINAL_BOSS_DAMAGE, Statis::SOUL, Statis::GOLD_CHALLENGE_LEVEL,
                Statis::EQUIP_CHALLENGE_LEVEL, Statis::EXTRA_ADD_GOLD, Statis::HYKES,
                Statis::REFRESH_SHOP_COST_GOLD, Statis::BUF_HOER_COST_GOLD}};

void SettlementUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::SETTLEMENT_OPEN_HERO, Bind<&SettlementUI::OpenHero>(this));
    Listen(EVENT_DEFINE::SETTLEMENT_REPORT_FINISH,
           Callback<void(int32_t)>([this](int32_t player) { reported_.push_back(player); }));
    Listen(battleCleanUI->hero_button, Bind<&SettlementUI::OpenOwnHeroes>(this));
    Listen(bug_button, Bind<&SettlementUI::OpenBug>(this));
    Listen(chat_button, Bind<&SettlementUI::OpenChat>(this));
    EVENT_DEFINE::SYN_PACKAGE_MSG.Raise();
}

void SettlementUI::OnHide() {
    BasicUIScreen::OnHide();
    if (battleCleanUI->hero_gob) UIUtils::ClearSpine(*battleCleanUI->hero_gob);
}

void SettlementUI::OpenWaiting(const BattleEnd& end) {
    Object().SetActive(true);
    waitting.SetActive(true);
    result.SetActive(false);
    battleid.clear();
    is_rank_told_ = false;
    reported_.clear();
    settlementHeroUI.SetActive(false);
    pvpSettlementRankUI.SetActive(false);
    battleCleanUI->Open(end, true);
}

void SettlementUI::OpenResult(const S2C_GVEBattleResult& battle) {
    battleid = battle.room_uuid;
    constexpr int32_t rare_pet = 900'024;
    Compare(together, battle.is_win, battle.players);
    if (!battle.is_win) return;
    DataStateManager& state = DataStateManager::Instance();
    state.isAppStoreComment_GvePassLevel = true;
    if (Store<PetCollection>().current_pet_id == rare_pet)
        state.isAppStoreComment_GvePassLevel_PET900024 = true;
}
void SettlementUI::OpenRaidResult(bool is_win) {
    Compare(raid, is_win, StatisticsManager::Instance().GetPlayerStaisSmids());
}
void SettlementUI::OpenBSYZResult(const S2C_WinOrDieBattleResult& battle) {
    battleid = battle.room_uuid;
    Compare(cities, battle.is_win, battle.players);
}
void SettlementUI::OpenYLQYResult(const S2C_YingLingBattleResult& battle) {
    Compare(endured, battle.is_win, StatisticsManager::Instance().GetPlayerStaisSmids());
}
void SettlementUI::OpenEndlessResult(const S2C_EndlessGVEBattleReport& battle) {
    battleid = battle.room_uuid;
    Compare(together, battle.is_win, battle.players);
}
void SettlementUI::OpenMGveResult(const S2C_MGVEBattleResult& battle) {
    battleid = battle.room_uuid;
    Compare(mgve, battle.is_win, battle.players);
}

void SettlementUI::OpenPvpResult(const S2C_PVPBattleResult& battle) {
    battleid = battle.room_uuid;
    const int32_t self = BattleUserDBManager::Instance().current_session_id;
    const auto& blue = battle.blue_players;
    const bool is_blue = std::find(blue.begin(), blue.end(), self) != blue.end();
    const bool is_win = battle.is_blue_team_win == is_blue;
    CompareTeams(versus, is_win, is_blue ? blue : battle.red_players, is_blue ? battle.red_players : blue);
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const bool is_for_rank = battle.is_rank && !IsMode(mode, ModeFamily::angels);
    guild_pvp_score_gob.SetActive(!is_for_rank);
    guild_pvp_score_text->SetValue(engine::Concat('+', battle.guild_pvp_score));
    // Duels between servers don't tell of the rank.
    if (is_for_rank && mode != GameMode::wpvp && !std::exchange(is_rank_told_, true))
        pvpSettlementRankUI->Open(battle, is_win);
}

void SettlementUI::OpenPvpReplayResult(const S2C_PVPBattleResult& battle) {
    CompareTeams(watched_duel, battle.is_blue_team_win, battle.blue_players, battle.red_players);
}

// Each side has two columns. Places without a player stay empty.
void SettlementUI::CompareTeams(const Comparison& rules, bool is_win, const std::vector<int32_t>& own,
                                const std::vector<int32_t>& others) {
    constexpr size_t side = SettlementDataItem::columns / 2;
    std::vector<int32_t> players = own;
    players.resize(side, SettlementPlayerItem::nobody);
    players.insert(players.end(), others.begin(), others.end());
    Compare(rules, is_win, players);
    const auto tell = [&](const Widget<Text>& text, std::string_view side, bool has_won) {
        text.SetActive(true);
        text->SetValue(
            engine::Concat(TextOf(side), "  ", TextOf(has_won ? "SYSTEM_TIPS_63" : "SYSTEM_TIPS_64")));
        text->SetColor(has_won ? engine::look::gold : engine::look::note);
    };
    tell(self_team_text, "SYSTEM_TIPS_70", is_win);
    tell(oppo_team_text, "SYSTEM_TIPS_69", !is_win);
}

void SettlementUI::Compare(const Comparison& rules, bool is_win, const std::vector<int32_t>& players) {
    Object().SetActive(true);
    waitting.SetActive(false);
    result.SetActive(true);
    is_raid = rules.is_raid;
    const bool has_won = is_win || rules.always_won;
    win.SetActive(has_won);
    failed.SetActive(!has_won && !rules.is_raid);
    raid_failed.SetActive(!has_won && rules.is_raid);
    guild_pvp_score_gob.SetActive(false);
    self_team_text.SetActive(false);
    oppo_team_text.SetActive(false);
    const ChatDataManager& chats = ChatDataManager::Instance();
    chat_button.SetActive(chats.Hears(ChatChannel::Battle) || chats.Hears(ChatChannel::PvpCommonRoom));
    wave_text->SetValue(TextOf("WAVE_NUMBER", {std::to_string(battleCleanUI->Wave())}));

    SettlementDataItem::Players session_ids;
    session_ids.fill(SettlementPlayerItem::nobody);
    std::copy_n(players.begin(), std::min(players.size(), session_ids.size()), session_ids.begin());
    for (size_t i = 0; i < std::min(settlementPlayerItems.size(), session_ids.size()); ++i) {
        settlementPlayerItems[i]->SetData(session_ids[i], rules.shows_free_seats);
        for (const int32_t player : reported_) settlementPlayerItems[i]->SetReportState(player);
    }

    std::vector<DetailDataHeroItemModel> rows;
    for (int32_t i = 0; i <= static_cast<int32_t>(Statis::BUF_HOER_COST_GOLD); ++i) {
        const auto type = static_cast<PlayerStatisType>(i);
        if (std::ranges::find(rules.without, type) == rules.without.end())
            rows.push_back({type, session_ids, rules.shows_free_seats});
    }
    FillLater(
        data_list, [this, rows] { data_list->SetData(rows); }, Then::ToStart);
}

void SettlementUI::OpenHero(int32_t session_id) {
    settlementHeroUI->Open(session_id);
}
void SettlementUI::OpenOwnHeroes() {
    OpenHero(BattleUserDBManager::Instance().current_session_id);
}
void SettlementUI::OpenBug() {
    HallScreens::Open<BugFeedBackUI>([id = battleid](BugFeedBackUI& screen) { screen.Open(id); });
}
void SettlementUI::OpenChat() {
    const bool is_duel = ChatDataManager::Instance().Hears(ChatChannel::PvpCommonRoom);
    ChatUI::OpenChatUIToPage(
        is_raid ? ChatFromUI::RAID_SETTLEMENT : ChatFromUI::SETTLEMENT,
        is_duel ? ChatChannelType::Chat_Channel_Pvp_Common_Room : ChatChannelType::Chat_Channel_Team, -1);
}

}  // namespace game
