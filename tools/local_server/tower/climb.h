#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "config/records/tower.h"
#include "net/messages/shared.h"
#include "net/messages/tower.h"
#include "tools/local_server/players.h"

namespace game {

class ServerTables;

// Why the tower refuses something: texts "KEY_ERROR_1801" and so on.
enum class TowerRefusal : int32_t {
    NoClimb = 1801,
    NotOpen = 1802,       // a way, a difficulty, a hero
    TooDear = 1803,       // gold, souls, coins
    NothingThere = 1804,  // of that kind, at the place where the player stands
};

// An answer, or why there is none.
template <class Record>
using Played = std::variant<Record, TowerRefusal>;
struct Done {};  // an answer that says nothing but its id

// What a player has in the tower, saved with him.
struct TowerRecord {
    S2C_TowerChallengeInfo home;
    std::vector<S2C_TowerRankPlayerInfo> best;  // of each difficulty: how far, how well, when

    bool is_climbing = false;
    S2C_TowerInfo climb;
    int32_t node_chapter = 0;  // where the current node lies: the climb may be one further
    int32_t luck = 0;          // what is drawn next
    int32_t rooms = 0;         // battles that were offered
    int32_t battles_won = 0, floors = 0, hard_battles = 0;
    std::string battle_uid;  // of the battle that runs, or was fought last
    bool is_fought = false;  // it has been told of
    S2C_TowerBattleRewards rewards;
    S2C_TowerChallengeResult end;  // of the last climb

    static const tolvi::RecordType Type;
};

// The rules of the tower, for one player. Each action answers what the client is told; whoever asks again for
// what has happened already is told how things are, and neither gets nor pays anything twice.
class Climb {
  public:
    Climb(TowerRecord& record, Player& player, const ServerTables& tables);

    // ---- at home
    Played<S2C_TowerChallengeInfo> TellHome();
    Played<S2C_TowerInfo> Begin(const C2S_IntHolder& difficulty);
    Played<S2C_TowerInfo> Continue();
    Played<Done> GiveUp();
    Played<S2C_IntArrHolder> TakeScoreReward(const C2S_IntHolder& reward);
    Played<S2C_BoughtGoodsResult> Exchange(const C2S_TowerBuyGoods& wanted);

    // ---- before the first floor
    Played<S2C_IntArrHolder> ChoosePerk(const C2S_IntHolder& perk);
    Played<S2C_TowerHeroSubstitution> Substitute(const C2S_TowerHeroSubstitution& heroes);
    Played<S2C_TowerStrategyStart> Start();

    // ---- on the map
    Played<S2C_TowerChoosePathResult> ChoosePath(const C2S_IntHolder& node);
    Played<S2C_TowerOptionsEventResult> SelectOption(const C2S_IntHolder& option);
    Played<S2C_GambleResult> Gamble();
    Played<S2C_TowerResources> Buy(const C2S_IntHolder& goods);
    Played<Done> Leave();
    Played<S2C_RecruitResult> Recruit(const C2S_TowerRecruit& wanted);
    Played<Done> GiveUpRecruit();

    // ---- battles
    bool HasBattle() const { return BattleHere() != nullptr; }
    S2C_TowerEnterBattleNode EnterBattle() const;
    // Answers its id.
    std::string BeginBattle();
    bool Knows(const std::string& battle_uid) const {
        return !battle_uid.empty() && battle_uid == record_.battle_uid;
    }
    const S2C_TowerBattleRewards& SettleBattle(const C2S_TowerBattleResult& result);
    Played<S2C_TowerBattleRewards> TellRewards();
    Played<S2C_TowerResources> ChooseReward(const C2S_IntHolder& option);

    // ---- heroes and what they wear
    Played<S2C_TowerEquipsSync> Wear(const C2S_TowerWear& piece);
    Played<S2C_TowerEquipsSync> TakeOff(const C2S_TowerUnwear& piece);
    Played<S2C_TowerEquipsSync> MovePiece(const C2S_TowerTransformEquip& piece);
    Played<S2C_TowerEquipsSync> Synthesise(const C2S_TowerEquipSynthesis& pieces);
    // Who fights, of those who climb.
    Played<S2C_IntArrHolder> SetLineUp(const C2S_TowerBattleArraySetting& wanted);

    // What has come of the action besides its answer: goods for the player.
    std::vector<std::vector<uint8_t>> messages;

  private:
    using Row = std::vector<int32_t>;  // kind (resource_type of S2C_TowerReward), id, amount

    // Each draws once, by weight. -1 when there is nothing.
    int32_t DrawPlace(const std::vector<int32_t>& weights);
    int32_t DrawId(const std::vector<int32_t>& ids, const std::vector<int32_t>& weights);
    // So many different ones.
    std::vector<const TowerRewardsPoolVO*> DrawRewards(int32_t pool, size_t count);

    const TowerNextStepPathVO* NodeAt(int32_t chapter, int32_t node) const;
    bool HasFloor(int32_t chapter, int32_t floor) const;
    bool LeadsTo(int32_t node) const;
    void Reveal(int32_t chapter, int32_t floor, tolvi::OrderedMap<int32_t, int32_t>& revealed);
    const TowerLevelTypeVO* TypeRow(int32_t chapter, int32_t node, int32_t type) const;
    int32_t NodeArgument(size_t place) const;  // of the node where the player stands; 0 without
    void OpenEvent(const TowerLevelTypeVO& node);
    S2C_TowerBattleEvent OfferBattle(int32_t battle_level);
    void PassNode();
    S2C_TowerChoosePathResult WhereItStands() const;

    void MeetHeroes();
    int32_t ColourOf(int32_t hero) const;
    bool HasStyle(int32_t hero, int32_t style) const;
    std::vector<int32_t> FreeHeroes(int32_t colour) const;  // that could still join
    bool StaysAway(int32_t hero) const;
    void AddHero(int32_t hero);
    void SetStars();

    bool CanPay(const std::vector<Row>& costs) const;
    void Apply(const Row& reward);
    void ApplyAll(const std::vector<Row>& rewards);
    int32_t* Resource(int32_t id);
    void AddExp(int32_t exp);
    S2C_TowerResources Resources() const;
    S2C_RecruitResult RecruitState() const;
    S2C_TowerEquipsSync Equipment() const { return {climb_.equips, climb_.choosed_heroes}; }

    const S2C_TowerBattleEvent* BattleHere() const;
    void OfferRewards(int32_t pool);
    S2C_TowerReward ToReward(const Row& row);
    bool IsLastNode() const;
    void End(bool is_won);

    TowerRecord& record_;
    S2C_TowerInfo& climb_;
    Player& player_;
    const ServerTables& tables_;
    const TowerConfigVO& table_;
};

}  // namespace game
