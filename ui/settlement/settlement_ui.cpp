#include "ui/settlement/settlement_ui.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/rooms/room_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/store.h"
#include "base/string_data.h"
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
       In(result, win, failed, raid_failed, wave_text, headline_text, self_team_text, oppo_team_text,
          In(guild_pvp_score_gob, guild_pvp_score_text), settlementPlayerItems, data_list,
          Hidden(In(best_gob, hero_gob)), more_button, back_button, bug_button, chat_button, ok_button),
       settlementHeroUI, pvpSettlementRankUI);

using Statis = PlayerStatisType;

// How a mode compares its players in the result table.
struct SettlementUI::Comparison {
    bool always_won = false;  // the mode has no defeat, only how far one got
    bool is_raid = false;     // a lost raid has a text of its own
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
    .without = {Statis::FINAL_BOSS_DAMAGE, Statis::GOLD_CHALLENGE_LEVEL, Statis::EQUIP_CHALLENGE_LEVEL,
                Statis::EXTRA_ADD_GOLD}};

const SettlementUI::Comparison SettlementUI::watched_duel = {
    .without = {Statis::FINAL_BOSS_DAMAGE, Statis::SOUL, Statis::GOLD_CHALLENGE_LEVEL,
                Statis::EQUIP_CHALLENGE_LEVEL, Statis::EXTRA_ADD_GOLD, Statis::HYKES,
                Statis::REFRESH_SHOP_COST_GOLD, Statis::BUF_HOER_COST_GOLD}};

void SettlementUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::SETTLEMENT_OPEN_HERO, Bind<&SettlementUI::OpenHero>(this));
    Listen(EVENT_DEFINE::SETTLEMENT_REPORT_FINISH,
           Callback<void(int32_t)>([this](int32_t player) { reported_.push_back(player); }));
    Listen(battleCleanUI->hero_button, Bind<&SettlementUI::OpenOwnHeroes>(this));
    Listen(more_button, [this] { ShowRows(!shows_all_rows_); });
    Listen(back_button, Bind<&SettlementUI::Back>(this));
    Listen(bug_button, Bind<&SettlementUI::OpenBug>(this));
    Listen(chat_button, Bind<&SettlementUI::OpenChat>(this));
    EVENT_DEFINE::SYN_PACKAGE_MSG.Raise();
}

void SettlementUI::OnHide() {
    BasicUIScreen::OnHide();
    for (const Widget<SceneObject>& figure : {battleCleanUI->hero_gob, hero_gob}) {
        if (figure) UIUtils::ClearSpine(*figure);
    }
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
    const BattleEnd::Hero best = end.BestHero();
    best_skin_ = best ? int32_t{best->skin_id} : -1;
    headline_text->SetValue(end.headline);
    headline_text->SetColor(end.IsGood() ? engine::look::gold : engine::look::soft_text);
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
void SettlementUI::OpenTowerResult(bool is_win) {
    Compare(cities, is_win, StatisticsManager::Instance().GetPlayerStaisSmids());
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
    guild_pvp_score_gob.SetActive(battle.guild_pvp_score > 0);
    guild_pvp_score_text->SetValue(engine::Concat('+', battle.guild_pvp_score));
    // Duels between servers have no rank.
    const bool has_ranks = BattleUserDBManager::Instance().userDB.current_game_mode != GameMode::wpvp;
    if (battle.is_rank && has_ranks && !std::exchange(is_rank_told_, true))
        pvpSettlementRankUI->Open(battle, is_win);
}

void SettlementUI::OpenPvpReplayResult(const S2C_PVPBattleResult& battle) {
    CompareTeams(watched_duel, battle.is_blue_team_win, battle.blue_players, battle.red_players);
}

void SettlementUI::OpenPractice(GameMode mode, bool is_win) {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    const std::vector<int32_t> players = statistics.GetPlayerStaisSmids();
    if (!IsMode(mode, ModeFamily::versus)) {
        const Comparison& rules = IsMode(mode, ModeFamily::mgve)   ? mgve
                                  : IsMode(mode, ModeFamily::bsyz) ? cities
                                                                   : together;
        return Compare(rules, is_win, players);
    }
    std::vector<int32_t> own = {BattleUserDBManager::Instance().current_session_id}, others;
    std::copy_if(players.begin(), players.end(), std::back_inserter(others),
                 [&](int32_t player) { return player != own.front(); });
    CompareTeams(versus, is_win, own, others);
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
        const tolvi::StringData& texts = tolvi::StringData::Instance();
        text.SetActive(true);
        text->SetValue(engine::Concat(texts.GetString(side), "  ",
                                      texts.GetString(has_won ? "SYSTEM_TIPS_63" : "SYSTEM_TIPS_64")));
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
    const bool is_told = headline_text && !headline_text->Value().empty();
    win.SetActive(has_won && !is_told);
    failed.SetActive(!has_won && !rules.is_raid && !is_told);
    raid_failed.SetActive(!has_won && rules.is_raid && !is_told);
    wave_text.SetActive(!is_told);
    guild_pvp_score_gob.SetActive(false);
    self_team_text.SetActive(false);
    oppo_team_text.SetActive(false);
    wave_text->SetValue(
        tolvi::StringData::Instance().GetString("WAVE_NUMBER", {std::to_string(battleCleanUI->Wave())}));

    SettlementDataItem::Players session_ids;
    session_ids.fill(SettlementPlayerItem::nobody);
    std::copy_n(players.begin(), std::min(players.size(), session_ids.size()), session_ids.begin());
    for (size_t i = 0; i < std::min(settlementPlayerItems.size(), session_ids.size()); ++i) {
        settlementPlayerItems[i]->SetData(session_ids[i], false);
        for (const int32_t player : reported_) settlementPlayerItems[i]->SetReportState(player);
    }

    // Who fought alone has nobody to be compared with: his best hero stands where the others would.
    best_gob.SetActive(players.size() == 1 && best_skin_ > 0);
    if (best_gob.Active()) UIUtils::SetHeroSpine(best_skin_, *hero_gob);

    // Levels without a boss whose damage counts have no row for it.
    const StatisticsManager& statistics = StatisticsManager::Instance();
    const bool has_final_boss = std::ranges::any_of(players, [&](int32_t player) {
        return statistics.GetPlayerStatistic(Statis::FINAL_BOSS_DAMAGE, player) > 0;
    });
    const bool has_perks = std::ranges::any_of(players, [&](int32_t player) {
        const auto vo = statistics.GetPlayerStaisVO(player);
        return vo && !vo->hykes_dict.Get()->Keys().empty();
    });
    rows_.clear();
    for (int32_t i = 0; i <= static_cast<int32_t>(PlayerStatisType::BUF_HOER_COST_GOLD); ++i) {
        const auto type = static_cast<PlayerStatisType>(i);
        const bool has_numbers =
            (type != Statis::FINAL_BOSS_DAMAGE || has_final_boss) && (type != Statis::HYKES || has_perks);
        if (has_numbers && std::ranges::find(rules.without, type) == rules.without.end())
            rows_.push_back({type, session_ids});
    }
    ShowRows(false);
}

// Shows all rows of the table, or only the most important ones.
void SettlementUI::ShowRows(bool all) {
    static constexpr std::initializer_list<PlayerStatisType> first = {
        Statis::DAMAGE, Statis::KILL_COUNT, Statis::FINAL_BOSS_DAMAGE,
        Statis::GOLD,   Statis::CONTROL,    Statis::HYKES};
    shows_all_rows_ = all;
    more_button->SetLabel(
        tolvi::StringData::Instance().GetString(all ? "SETTLEMENT_FEWER" : "SETTLEMENT_MORE"));
    std::vector<ComparedPlayers> rows = rows_;
    if (!all)
        std::erase_if(
            rows, [](const ComparedPlayers& row) { return std::ranges::find(first, row.by) == first.end(); });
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
void SettlementUI::Back() {
    waitting.SetActive(true);
    result.SetActive(false);
}

}  // namespace game
