#include "battle/modes/pvp_random_events.h"

#include <gmock/gmock.h>
#include <memory>
#include <string>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/recordings/battle_replay.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "net/messages/battle_records.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using ::testing::Contains;
using ::testing::SizeIs;
using Type = GameRandomEventType;

// A ranked duel at the Two Banks, between robots or people who do nothing.
class EventfulDuel {
  public:
    EventfulDuel(Type event, int32_t robot_level) {
        LoadSampleTables();
        RecordedBattle battle = RecordedBattle::Read(
            engine::ReadTextFile(ContentFolder() + "/battles/pvp_robots.json").value_or(""));
        battle.mode = static_cast<int32_t>(GameMode::pvp_1v1_rank);
        auto room = battle.start.Get<S2C_ReadyFinishData>();
        room.reandom_seed = 7 + static_cast<int32_t>(event);
        for (S2C_ReadyFinishPlayerState& player : room.players) player.player.robot_level = robot_level;
        battle.start = std::move(room);
        run_ = ReplayRun::Begin(battle, [](std::string_view path) { return SampleContent().Resource(path); });
    }

    void PlayTo(int32_t frame) {
        while (TimeUtils::GetCurrentTimeIndex() < frame) run_->Step();
    }

  private:
    const engine::WorldScope world_{std::make_shared<engine::World>()};

  public:
    PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();

  private:
    std::unique_ptr<ReplayRun> run_;
};

TEST(PvpRandomEvents, PlayersVoteOnABlessingForAll) {
    EventfulDuel duel(Type::god_bless, 0);
    const std::vector<int32_t> offer = duel.events.GetCurrentGodBlessList();
    ASSERT_THAT(offer, SizeIs(4));
    EXPECT_EQ(duel.events.ChooseGodBless(1, 99), Refusal::not_on_offer);
    EXPECT_EQ(duel.events.ChooseGodBless(3, offer[0]), Refusal::no_such_player);
    EXPECT_EQ(duel.events.ChooseCardPool(1, offer[0]), Refusal::not_in_this_mode);
    EXPECT_EQ(duel.events.ChooseGodBless(1, offer[0]), Refusal::none);
    EXPECT_EQ(duel.events.ChooseGodBless(1, offer[2]), Refusal::none);  // changes his mind
    EXPECT_EQ(duel.events.GetCurrentGodBlessID(), PvpRandomEventsManager::undecided);
    EXPECT_EQ(duel.events.ChooseGodBless(2, offer[2]), Refusal::none);
    EXPECT_EQ(duel.events.GetCurrentGodBlessID(), offer[2]);
    EXPECT_EQ(duel.events.ChooseGodBless(2, offer[1]), Refusal::not_on_offer);
    for (const int32_t session_id : {1, 2}) EXPECT_EQ(duel.events.GetHykesIdList(session_id)[0], offer[2]);
}

// Nor does an enemy come before that.
TEST(PvpRandomEvents, SomethingIsChosenWhenNobodyVotes) {
    EventfulDuel duel(Type::god_bless, 0);
    duel.PlayTo(PvpRandomEventsManager::time_to_vote - 1);
    EXPECT_EQ(duel.events.GetCurrentGodBlessID(), PvpRandomEventsManager::undecided);
    duel.PlayTo(PvpRandomEventsManager::time_to_vote);
    EXPECT_THAT(duel.events.GetCurrentGodBlessList(), Contains(duel.events.GetCurrentGodBlessID()));
    EXPECT_EQ(PVPSoldierSystem::Instance().GetAllSoilder().Count(), 0);
}

TEST(PvpRandomEvents, RobotsVoteOnTheCardsThatAreLeft) {
    EventfulDuel duel(Type::card_pool, 3);
    duel.PlayTo(PvpRandomEventsManager::time_to_vote - 1);
    const int32_t styles = duel.events.GetCurrentCardPoolID();
    ASSERT_THAT(duel.events.GetCurrentCardPoolList(), Contains(styles));
    for (const std::vector<int32_t>& cards :
         BaseGameDataInBattleManager::Of(GameMode::pvp_1v1_rank)->GetCardPool(1)) {
        for (const int32_t card : cards) {
            EXPECT_NE(HeroConfigManager::Instance().GetHeroData(card)->hero_style & styles, 0) << card;
        }
    }
}

// The odds of the first draws are for common heroes alone.
TEST(PvpRandomEvents, SomebodyIsDrawnWhateverCardsAreLeft) {
    const auto options = [] {
        EventfulDuel duel(Type::card_pool, 0);
        return RandomEventConfigManager::Instance().GetCardPool(1)->card_pool;
    }();
    ASSERT_FALSE(options.empty());
    for (const std::vector<int32_t>& offer : options) {
        for (const int32_t option : offer) {
            EventfulDuel duel(Type::card_pool, 0);
            EVENT_DEFINE::PVP_CARD_POOL_CHOSED.Raise(option);
            PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
            player.refresh_shop_is_free = true;
            EXPECT_EQ(InGameShopManager::RefreshHeroShop(1, false, false), Refusal::none);
            EXPECT_FALSE(player.hero_shop[0].IsEmpty()) << option;
        }
    }
}

TEST(PvpRandomEvents, WavesBringEquipmentAndBlessPads) {
    constexpr int32_t last_frame = 4500;
    const auto items = [] { return PlayerInGameManager::GetPlayer(2)->hykes_equip.Count(); };
    const auto blessed_pads = [] { return PlayerInGameManager::GetPlayer(2)->ditai_has_buff_dict.Count(); };
    {
        EventfulDuel duel(Type::exclusive_equipment, 4);
        EXPECT_EQ(items(), 0);
        duel.PlayTo(last_frame);
        EXPECT_GE(items(), 1);
    }
    EventfulDuel duel(Type::ditai_buff, 4);
    EXPECT_EQ(blessed_pads(), 0);
    duel.PlayTo(last_frame);
    EXPECT_GE(blessed_pads(), 1);
    EXPECT_THAT(duel.events.GetDitaiEventIds(), SizeIs(1));
    // It helps whoever stands there, and nobody else.
    const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        engine::Fixed more;
        const bool is_helped =
            BuffManagerV2::Instance().GetBuffValue(smid, TriggerBuffType::add_final_damage_percentage, more);
        const int32_t pad = BasicHeroManager::Instance().GetHero(smid)->ditai_index;
        EXPECT_EQ(is_helped, player.ditai_has_buff_dict.ContainsKey(pad)) << pad;
    }
}

}  // namespace
}  // namespace game
