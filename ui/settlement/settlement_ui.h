#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/settlement/battle_clean_ui.h"
#include "ui/settlement/pvp_settlement_rank_ui.h"
#include "ui/settlement/settlement_data_item.h"
#include "ui/settlement/settlement_hero_ui.h"
#include "ui/settlement/settlement_player_item.h"

namespace game {

struct S2C_EndlessGVEBattleReport;
struct S2C_GVEBattleResult;
struct S2C_MGVEBattleResult;
struct S2C_PVPBattleResult;
struct S2C_WinOrDieBattleResult;
struct S2C_YingLingBattleResult;

// The result of a battle, over the hall: first how it went for the player, then a table that compares all.
class SettlementUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void OpenWaiting(const BattleEnd& end);

    // Open the table that compares the players, each with the result message of its mode.
    void OpenResult(const S2C_GVEBattleResult& result);
    void OpenRaidResult(bool is_win);
    void OpenBSYZResult(const S2C_WinOrDieBattleResult& result);
    void OpenYLQYResult(const S2C_YingLingBattleResult& result);
    void OpenEndlessResult(const S2C_EndlessGVEBattleReport& result);
    void OpenMGveResult(const S2C_MGVEBattleResult& result);
    void OpenPvpResult(const S2C_PVPBattleResult& result);
    // Opens the table of a duel that was watched as a replay, seen from the blue side.
    void OpenPvpReplayResult(const S2C_PVPBattleResult& result);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> waitting, result;
    Widget<BattleCleanUI> battleCleanUI;
    Widget<SceneObject> win, failed, raid_failed;
    Widget<Text> wave_text;
    Widget<Text> self_team_text, oppo_team_text;  // after a duel: who has won
    Widget<SceneObject> guild_pvp_score_gob;      // when a duel has brought the player's guild something
    Widget<Text> guild_pvp_score_text;
    std::vector<Widget<SettlementPlayerItem>> settlementPlayerItems{SettlementDataItem::columns};
    Widget<SettlementDataListAdapter> data_list;
    Widget<Button> bug_button;   // tells us what went wrong there
    Widget<Button> chat_button;  // with those who have fought there
    Widget<Button> ok_button;    // leaves the settlement
    Widget<SettlementHeroUI> settlementHeroUI;
    Widget<PvpSettlementRankUI> pvpSettlementRankUI;  // first, after a ranked battle

  private:
    struct Comparison;
    static const Comparison together, cities, endured, raid, mgve, versus, watched_duel;

    void Compare(const Comparison& rules, bool is_win, const std::vector<int32_t>& players);
    void CompareTeams(const Comparison& rules, bool is_win, const std::vector<int32_t>& own,
                      const std::vector<int32_t>& others);
    void OpenHero(int32_t session_id);
    void OpenOwnHeroes();
    void OpenBug();
    void OpenChat();

    bool is_raid = false;
    bool is_rank_told_ = false;  // once for each battle
    std::vector<int32_t> reported_;
    std::string battleid;  // empty: the server has none for it
};

}  // namespace game
