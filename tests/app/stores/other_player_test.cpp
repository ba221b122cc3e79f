/*
 * Checks what the client forgets and what it keeps when a player signs in, across the stores and
 * managers that hold something about a player. Each row of the table knows how to set one piece of
 * data and how to tell whether it is there. The first test signs in afresh, then again with the
 * same session as after a lost connection, then as somebody else and back, and compares the rows
 * after each step. The second test covers the opposite case, the account data that has to outlast
 * a change of session.
 */
#include "app/services/game_up_image_manager.h"
#include "app/services/notice_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/people/home_db_manager.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "net/messages/profile_records.h"
#include "tests/app/stores/store_test.h"
#include "ui/rewards/reward_tips.h"

namespace game {
namespace {

class OtherPlayerTest : public StoreTest {
  protected:
    // Signs in the way the tests need it: with the same session id as before it is a reconnection,
    // with another one it is a new player.
    static void SignIn(int32_t session_id) {
        // The id has to be in place before the call below, which compares it with the player it
        // knew and does the forgetting.
        Store<UserCurrentDBVO>().session_id = session_id;
        UserDBManager::Instance().InitPlayerPrefsData();
    }
};

// Whether the player finds it again when the connection was lost, or the server tells it anew.
enum class Back { Finds, Hears };

// Something that is known of a player. It's nothing by default, and nothing again for the next one.
struct Known {
    // Only used in the messages of failed checks, to tell which row went wrong.
    const char* name;
    // Matters for a reconnection only. For another player both kinds have to be gone.
    Back back;
    // Plain function pointers, so the functions can't capture anything and have to fetch their
    // store or manager anew. Whatever is set here must make is_known true at once.
    void (*learn)();
    // Compares with the idle value of the field itself: 0, false or empty for some, but -1 for the
    // chosen level, the room and the archive of a team, so a reset that only writes zeros would
    // fail. It is asked several times and must leave the data as it was.
    bool (*is_known)();
};

// The rows have to be independent of each other, because the test expects each to be unknown right
// before it is learned; a row that sets another's data as well would fail there. A new piece of
// data about a player needs a row here, or nothing in this test notices when it reaches the next
// one.
const Known things[] = {
    {"name", Back::Finds, [] { Store<UserCurrentDBVO>().name = "Lin"; },
     [] { return Store<UserCurrentDBVO>().name == "Lin"; }},
    {"wealth", Back::Finds, [] { Store<UserCurrentDBVO>().god_level = 4; },
     [] { return Store<UserCurrentDBVO>().god_level != 0; }},
    {"pictures' address", Back::Finds, [] { UserDBManager::Instance().domain = "pictures"; },
     [] { return !UserDBManager::Instance().domain.empty(); }},
    {"result of a battle", Back::Finds, [] { Store<HeldRecords>().getGveBattleResult.level = 7; },
     [] { return Store<HeldRecords>().getGveBattleResult.level != 0; }},
    {"functions", Back::Finds, [] { Store<FunctionOpening>().story_open = true; },
     [] { return Store<FunctionOpening>().story_open; }},
    {"end of the day's time", Back::Hears, [] { Store<EnergyAndLimits>().isFightAnti = true; },
     [] { return Store<EnergyAndLimits>().isFightAnti; }},
    {"lost room", Back::Finds, [] { Store<EnergyAndLimits>().isRoomOverTime_Quit = true; },
     [] { return Store<EnergyAndLimits>().isRoomOverTime_Quit; }},
    {"pop-up", Back::Hears, [] { Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP}); },
     [] { return !Store<PopUpQueue>().anyUp_PopList.empty(); }},
    {"password of a raid", Back::Finds, [] { DataStateManager::Instance().raid_join_room_password = "a"; },
     [] { return !DataStateManager::Instance().raid_join_room_password.empty(); }},
    {"level that was chosen", Back::Hears, [] { DataStateManager::Instance().previousSelectLevel = 7; },
     [] { return DataStateManager::Instance().previousSelectLevel != -1; }},
    {"announcement", Back::Hears, [] { GameNoticeManager::Instance().AddNotice({.id = 1}); },
     [] { return GameNoticeManager::Instance().GetNotice(1) != nullptr; }},

    {"item", Back::Hears,
     [] { Store<Backpack>().UpdatePackageBase({.item_package = {{.pid = 7, .num = 3}}}); },
     [] { return Store<Backpack>().GetItemNumByConfigyID(7) != 0; }},
    {"pet accessory", Back::Hears, [] { Store<Accessories>().petAccessory.bag_map[1800001] = {}; },
     [] { return Store<Accessories>().HasPetAccessory(1800001); }},
    {"hero", Back::Hears, [] { Store<HeroCollection>().all_hero_list = {600100}; },
     [] { return Store<HeroCollection>().GetGveHeroNum() != 0; }},
    {"hint for souls", Back::Finds,
     [] { Store<HeroCollection>().is_hide_hero_soul_refine_shoot_tips = true; },
     [] { return Store<HeroCollection>().is_hide_hero_soul_refine_shoot_tips; }},
    {"pet", Back::Hears, [] { Store<PetCollection>().current_pet_id = 900007; },
     [] { return Store<PetCollection>().current_pet_id != 0; }},
    {"first purchase", Back::Hears, [] { Store<Offers>().has_bought = true; },
     [] { return Store<Offers>().has_bought; }},
    {"adverts", Back::Finds, [] { Store<Offers>().getAdvertisInfoAll.advertise_info_all.resize(1); },
     [] { return !Store<Offers>().getAdvertisInfoAll.advertise_info_all.empty(); }},
    {"letter", Back::Hears, [] { MailBox::Instance().GetAllMail({.mails = {{.mail_id = "a"}}}); },
     [] { return !MailBox::Instance().Mails().empty(); }},

    {"invitation", Back::Hears, [] { Store<Invitations>().inviteAllList.resize(1); },
     [] { return !Store<Invitations>().inviteAllList.empty(); }},
    {"friend", Back::Hears,
     [] { Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = 20}}}}); },
     [] { return Store<Friends>().IsHasFriend(20); }},
    {"guild", Back::Hears, [] { Store<Guild>().guild_info.guild_id = 4; },
     [] { return Store<Guild>().HasGuild(); }},
    {"rank of the guild", Back::Finds, [] { Store<Guild>().hasGuildRankPopUp = true; },
     [] { return Store<Guild>().hasGuildRankPopUp; }},
    {"guild war", Back::Finds, [] { GuildWarDBManager::Instance().heroFight[600100] = 5; },
     [] { return !GuildWarDBManager::Instance().heroFight.Empty(); }},
    {"home", Back::Finds, [] { HomeDBManager::Instance().show_heros[1] = {}; },
     [] { return !HomeDBManager::Instance().show_heros.Empty(); }},

    {"levels", Back::Finds, [] { Store<CampaignProgress>().gveLevelInfo.energy = 9; },
     [] { return Store<CampaignProgress>().gveLevelInfo.energy != 0; }},
    {"password of a room", Back::Finds, [] { Store<CampaignProgress>().bsyz_password = "a"; },
     [] { return !Store<CampaignProgress>().bsyz_password.empty(); }},
    {"rank", Back::Hears, [] { Store<PvpRanks>().pvp_rank_info.drawn_rank = 3; },
     [] { return Store<PvpRanks>().pvp_rank_info.drawn_rank != 0; }},
    {"earlier seasons", Back::Finds, [] { Store<PvpRanks>().history_pvpSeasonInfo.normal_rank_level = 9; },
     [] { return Store<PvpRanks>().MaxRankLevel() != 0; }},
    {"story", Back::Hears, [] { StoryDBManager::Instance().infos.used_stamina = 5; },
     [] { return StoryDBManager::Instance().infos.used_stamina != 0; }},
    {"level of the story that is swept through", Back::Finds,
     [] { StoryDBManager::Instance().isSweep = true; }, [] { return StoryDBManager::Instance().isSweep; }},
    {"damage to the boss", Back::Finds, [] { BattleReadyManager::Instance().pve_current_day_max_damage = 5; },
     [] { return BattleReadyManager::Instance().pve_current_day_max_damage != 0; }},
    {"room", Back::Hears, [] { BattleReadyManager::Instance().room_id = 4; },
     [] { return BattleReadyManager::Instance().room_id != -1; }},
    {"tower", Back::Hears, [] { TowerDBManager::Instance().UpdateTowerInfo({.buffs = {3}}); },
     [] { return !TowerDBManager::Instance().towerInfo.buffs.empty(); }},
    {"archive of a team", Back::Hears, [] { TowerDBManager::Instance().team_archive_index = 2; },
     [] { return TowerDBManager::Instance().team_archive_index != -1; }},
    {"end of a climb", Back::Hears, [] { TowerDBManager::Instance().UpdateChallengeResultInfo({}); },
     [] { return TowerDBManager::Instance().HasEnd(); }},

    {"hint that was given", Back::Finds,
     [] { TutorialDBManager::Instance().SetTutorialFinishValue(TutorialType::MAIN, 3); },
     [] { return TutorialDBManager::Instance().IsFinishGroup(TutorialType::MAIN, 3); }},
    {"red dot", Back::Hears,
     [] {
         // Sent as an update from the server, with dot 3 as the one that is asked for afterwards.
         RedDotManager::Instance().Update({.operate_reddot_map = {{3, {.has_red = 1}}}});
     },
     [] { return RedDotManager::Instance().CheckRedDot(3); }},
    {"note", Back::Finds, [] { NoticeManager::Instance().OnSendNoticeAnyMessage("a", NoteType::SYSTEM); },
     [] {
         NoteInfo note;
         const bool is_there = NoticeManager::Instance().GetNoteInfo(note);
         // Asking must not change the answer, so the note that was fetched is sent in again with
         // the same text and type, and the next question finds it too.
         if (is_there) NoticeManager::Instance().OnSendNoticeAnyMessage(note.msg, note.type);
         return is_there;
     }},
    {"letter to us", Back::Finds, [] { GameUpImageManager::Instance().AddUpImage({}, {}); },
     [] { return !GameUpImageManager::Instance().Empty(); }},
    {"reward", Back::Finds, [] { RewardTips::Instance().Add(std::vector{ItemAnyInfo::OfResource(0, 5)}); },
     [] { return RewardTips::Instance().HasMore(); }},
};

TEST_F(OtherPlayerTest, KnowsNothingOfTheLastOne) {
    SignIn(812);
    // Asking before learning proves that the row starts from nothing; without it, data left over
    // from elsewhere could pass for learned.
    for (const Known& thing : things) {
        EXPECT_FALSE(thing.is_known()) << thing.name;
        thing.learn();
        EXPECT_TRUE(thing.is_known()) << thing.name;
    }
    // The same session again stands for a connection that was lost and restored.
    SignIn(812);
    for (const Known& thing : things) {
        // The comparison works both ways: data that should be found again fails when it is lost,
        // and data that the server tells anew fails when it is kept, since an old value could then
        // mix with the new.
        EXPECT_EQ(thing.is_known(), thing.back == Back::Finds) << thing.name;
    }
    // The reconnection has dropped the rows marked Hears, so everything is learned again.
    // Otherwise their absence below would prove nothing.
    for (const Known& thing : things) thing.learn();
    // Nothing is learned between the two. Coming back as 812 shows that the data of the first
    // player is gone for good and not put aside under the session id.
    for (const int32_t session_id : {813, 812}) {
        SignIn(session_id);
        for (const Known& thing : things)
            EXPECT_FALSE(thing.is_known()) << thing.name << " for " << session_id;
    }
}

TEST_F(OtherPlayerTest, HasAnAccountThatTheLoginHasToldOf) {
    SignIn(812);
    // UserCurrentDBVO and HeldRecords also hold things that must go, such as the name and the
    // result of a battle in the table above. The forgetting therefore has to choose among the
    // fields and can't just replace these stores with empty ones.
    Store<UserCurrentDBVO>().user_id = 9;
    // Set in one store and asked for below through UserDBManager, which looks the name up by
    // server_id.
    Store<UserCurrentDBVO>().all_servers = {{.server_id = 2, .name = "East"}};
    Store<HeldRecords>().loginfinishInfo.recharged_money = 180;
    // From here on the player is another one, while the account behind the session stays the same.
    SignIn(813);
    // The new id was written before the forgetting began, in a store that is partly emptied, and
    // has to survive it.
    EXPECT_EQ(Store<UserCurrentDBVO>().session_id, 813);
    EXPECT_EQ(Store<UserCurrentDBVO>().user_id, 9);
    EXPECT_EQ(UserDBManager::Instance().GetServerName(2), "East");
    EXPECT_EQ(Store<HeldRecords>().loginfinishInfo.recharged_money, 180);
}

}  // namespace
}  // namespace game
