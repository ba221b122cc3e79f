#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/tower.h"
#include "tools/local_server/players.h"
#include "tools/local_server/tower/climb_map.h"
#include "tools/local_server/tower/climb_team.h"
#include "tools/local_server/tower/luck.h"
#include "tools/local_server/tower/tower_home.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

class ServerTables;

// A climb of one player: what each node offers, costs and brings. Actions return the answer for the client. A
// repeated request gets the present state, and neither costs nor brings anything.
class Climb {
  public:
    Climb(TowerRecord& record, Player& player, const ServerTables& tables);

    // ---- before the first floor
    Played<S2C_TowerInfo> Begin(const C2S_IntHolder& difficulty);
    Played<S2C_TowerInfo> Continue();
    Played<Done> GiveUp();
    Played<S2C_IntArrHolder> ChoosePerk(const C2S_IntHolder& perk);
    Played<S2C_TowerStrategyStart> Start();

    // ---- on the map
    Played<S2C_TowerChoosePathResult> ChoosePath(const C2S_IntHolder& node);
    // Goes on to this battle, which the other player of the team has reached, if it lies right ahead.
    void JoinBattleOfTwo(int32_t battle);
    Played<S2C_TowerOptionsEventResult> SelectOption(const C2S_IntHolder& option);
    Played<S2C_GambleResult> Gamble();
    Played<S2C_TowerResources> Buy(const C2S_IntHolder& goods);
    Played<Done> Leave();
    Played<S2C_RecruitResult> Recruit(const C2S_TowerRecruit& wanted);
    Played<Done> GiveUpRecruit();

    // ---- battles
    bool HasBattle() const { return BattleHere() != nullptr; }
    // Whether the battle needs both players of the team.
    bool HasBattleOfTwo() const { return HasBattle() && BattleHere()->is_2p; }
    S2C_TowerEnterBattleNode EnterBattle() const;
    // The heroes who fight in the battle, with all that they bring.
    S2C_TowerEnterBattleNode Party() const;
    // Returns the id of the battle.
    std::string BeginBattle();
    bool Knows(const std::string& battle_uid) const {
        return !battle_uid.empty() && battle_uid == record_.battle_uid;
    }
    const S2C_TowerBattleRewards& SettleBattle(const C2S_TowerBattleResult& result);
    Played<S2C_TowerBattleRewards> TellRewards();
    Played<S2C_TowerResources> ChooseReward(const C2S_IntHolder& option);

  private:
    using Row = std::vector<int32_t>;  // kind (resource_type of S2C_TowerReward), id, amount

    bool HasRelic(int32_t relic) const;
    // Relics that the player has, heroes where all have joined, experience at the highest level: nobody is
    // offered only these.
    bool BringsNothing(const std::vector<Row>& goods) const;
    // Draws `count` different rewards from a pool.
    std::vector<const TowerRewardsPoolVO*> DrawRewards(int32_t pool, size_t count);
    int32_t DrawEvent(int32_t pool);
    void OpenEvent(const TowerLevelTypeVO& node);
    S2C_TowerBattleEvent OfferBattle(int32_t battle_level);
    void PassNode();
    S2C_TowerChoosePathResult WhereItStands() const;

    bool CanPay(const std::vector<Row>& costs) const;
    // With what heroes cost who can be recruited then: without it the price would bring nobody.
    bool CanPay(const std::vector<Row>& costs, const std::vector<Row>& goods) const;
    int32_t RecruitPrice(int32_t colour) const;
    void Apply(const Row& reward);
    void ApplyAll(const std::vector<Row>& rewards);
    int32_t* Resource(int32_t id);
    void AddExp(int32_t exp);
    S2C_TowerResources Resources() const;
    S2C_RecruitResult RecruitState() const;

    const S2C_TowerBattleEvent* BattleHere() const;
    void OfferRewards(int32_t pool);
    void ApplyChangeOfWeek();
    S2C_TowerReward ToReward(const Row& row);

    TowerRecord& record_;
    S2C_TowerInfo& climb_;
    const Player& player_;
    const TowerConfigVO& table_;
    TowerHome home_;
    ClimbTeam team_;
    ClimbMap map_;
    Luck luck_;
};

}  // namespace game
