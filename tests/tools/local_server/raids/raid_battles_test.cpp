/*
 * Plays raids of several rooms against the server's own room and battle services, with guests in
 * place of real clients and a clock that the tests move by hand. The fixture opens a room, spreads
 * the guests over the raid's rooms and starts; NextFrame then makes the server send one more
 * frame. A Raider turns those frames into a fight on the client's side and sends his commands back
 * through his guest. He can begin only after the fixture has asked for the ready message, as his
 * fight is built from it. The tests compare the fights, the messages between rooms, and what is
 * paid at the end.
 */
#include "tools/local_server/raids/raid_battles.h"

#include <gmock/gmock.h>
#include <iterator>
#include <map>
#include <memory>
#include <optional>
#include <thread>
#include <vector>

#include "battle/commands/raid_choices_commands.h"
#include "battle/local_server/raid_room_fight.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_sync.h"
#include "battle/robots/scripted_player.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"
#include "net/messages/raid.h"
#include "net/messages/raid_alone.h"
#include "net/messages/raid_room.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/battles/server_battles.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using Type = SyncMeaasgeType;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

// The last test pins these to 12 and 8 seats, which makes three and two rooms of four.
constexpr int32_t three_rooms = 2110, two_rooms = 1210;  // levels

// The same hooks that the raid gives the room service, but for info: that one answers with nothing
// but the room's id.
constexpr RoomKind friends{.seats = RaidBattles::Seats,
                           .info = [](GameService&, const Room& room,
                                      int32_t) { return Say(answer::CREATOR_ROOM, {.room_id = room.id}); },
                           .start = RaidBattles::Start,
                           .players = RaidBattles::PlayersOf,
                           .tell_players = RaidBattles::TellPlayers,
                           .settle = RaidBattles::Settle,
                           .referee = RaidBattles::FightAlong,
                           .battle_seats = RaidBattles::seats_of_room,
                           .longest_absence = RaidBattles::longest_absence};

// A player with a client that has no screens: it fights his room along, and he plays there.
class Raider {
  public:
    Raider(GameService& service, Guest& guest) : guest_(guest), service_(service) {}

    // Or back again, with all that was played.
    void Enter() {
        // This only asks. Begin has to follow, since it reads the answer and builds the fight.
        guest_.Reconnect();
        guest_.Ask(ask::RAID_READY_FINISH);
    }
    // When all are there.
    void Begin() {
        // The ready message names phase, difficulty, room and level. Together they find the row,
        // and the row names the battle that this room fights, so two rooms of one raid can load
        // different levels.
        ready_ = guest_.ToldPacked<S2C_RaidReadyFinish>(answer::RAID_READY_FINISH);
        const RaidPhaseRoom* row =
            RaidConfigManager::Instance().GetPhaseRoom({.phase = ready_.phase,
                                                        .difficulty = ready_.difficulty,
                                                        .room_id = ready_.room_index,
                                                        .level = ready_.level});
        const BattleConfigVO* level =
            RaidBattleConfigManager::Instance().GetBattleConfigVO(FieldOf(row, &RaidPhaseRoom::battle_level));
        // A new fight takes the place of the old one, so a player who comes back carries over
        // nothing from before. It is played until it reaches the server's current_frame: when cara
        // returns at step 900, that is 899 or later.
        fight_ = std::make_unique<RaidRoomFight>(ready_, LevelFilesOf(service_.content, *level));
        while (Frame() < ready_.current_frame) fight_->Play();
        fight_->Play();
    }

    int32_t Frame() const {
        // The time is asked for without naming a fight, so the scope has to say whose world is
        // meant. Several raiders live side by side in one test, each with a world of his own.
        const engine::WorldScope scope(fight_->World());
        return TimeUtils::GetCurrentTimeIndex();
    }
    // Takes each frame not yet heard, one step of the fight per frame. Act comes after the step,
    // so he chooses by the state which that frame has left behind.
    void Play() {
        for (const D2D_SyncFrameAction& frame : guest_.Frames(heard_)) {
            ++heard_;
            fight_->Take(frame);
            fight_->Play();
            Act(frame.frame_index);
        }
    }
    // What he hears meanwhile is lost on the way.
    void MissFrames() { heard_ = guest_.Frames().size(); }
    void AskForMissing() {
        // Asks from the frame his own fight has reached, not from what the guest has heard,
        // because MissFrames has already moved heard_ past the gap. The answer goes straight to
        // the frame manager of his world instead of through Take.
        guest_.Ask(ask::BATTLE_FRAME_SUPPLEMENT, {.start_frame = Frame()});
        const engine::WorldScope scope(fight_->World());
        BattleSyncFrameManager::Instance().BattleFrameSupplement(
            guest_.Told(answer::BATTLE_FRAME_SUPPLEMENT));
        fight_->Play();
        fight_->Play();
    }

    const RaidRoomFight& Fight() const { return *fight_; }
    const S2C_RaidReadyFinish& Ready() const { return ready_; }
    // What all rooms decide together.
    uint64_t Board() const {
        // Rooms fight different battles, so whole worlds can't be compared. The digest covers the
        // raid's messages alone, and one number per raider is enough to see whether they agree.
        const engine::WorldScope scope(fight_->World());
        StateDigest board;
        RaidSyncMeaasgeManager::Instance().AddTo(board);
        return board.Value();
    }

  private:
    void Act(int32_t frame) {
        const engine::WorldScope scope(fight_->World());
        // The script is asked on every 15th frame. Its time is in seconds and divided as a double,
        // or all within one second would look like the same moment.
        if (frame % 15 == 0) {
            const D2D_CommondVO command =
                player_.Next(frame / static_cast<double>(BATTLE_DEFINE::FRAME_RATE));
            if (!command.args.empty()) guest_.Command(command.args);
        }
        const RaidPhase& phase = FindRaidPhase(ready_.level, ready_.phase);
        if (!phase.answer || frame % BATTLE_DEFINE::FRAME_RATE != 0) return;
        // Once a second he answers what the phase asks of players. The robots' logic is used for
        // it, but with his id as the only one, and what it decides is sent as his own commands.
        RaidRobots self(ready_.room_index, frame, {guest_.id});
        phase.answer(self);
        for (const D2D_PlayerActionsVO& action : self.TakeActions()) guest_.Command(action.cmds.args);
    }

    Guest& guest_;
    GameService& service_;
    S2C_RaidReadyFinish ready_;
    std::unique_ptr<RaidRoomFight> fight_;
    // Its initializer reads guest_, so guest_ has to stay declared above it: members are set up in
    // the order of their declaration.
    ScriptedPlayer player_{players::good, 1, {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11}, guest_.id};
    // Index of the first frame in the guest's list that the fight has not been given.
    size_t heard_ = 0;  // frames
};

// Anna, ben, the service, the players and the clock come from Together; cara is added for the
// third room. The battle tables are loaded before a test's body runs, as raiders look up their
// levels there.
struct RaidOfFriends : Together {
    RaidOfFriends() { LoadBattleTables(service.content); }

    RoomService& Rooms() { return service.rooms; }
    // One after the other, each in another room of the raid.
    void Begin(int32_t level, const std::vector<Guest*>& guests) {
        const int32_t room = Rooms().Open(friends, GameMode::raid, level, guests[0]->id)->id;
        for (size_t i = 1; i < guests.size(); ++i) {
            Rooms().Join(friends, room, guests[i]->id);
            // A newcomer sits down on site 1, which is free again because the one before him was
            // moved on. With four seats to a room the second guest goes to site 4 and the third to
            // site 8, the first sites of rooms 1 and 2.
            Rooms().ChangeSites(guests[0]->id, 1, static_cast<int32_t>(i) * RaidBattles::seats_of_room);
            Rooms().SetReady(guests[i]->id, true);
        }
        Rooms().Start(*Rooms().Of(guests[0]->id), guests[0]->id);
        // Each one connects anew and reports ready. The answer to this is the message that
        // Raider::Begin reads.
        for (Guest* guest : guests) {
            guest->Reconnect();
            guest->Ask(ask::RAID_READY_FINISH);
        }
    }
    // The server's fight has a thread of its own, and frames wait for it.
    void NextFrame(const Guest& guest) {
        const BattleRelay& relay = Rooms().relay;
        // The clock moves once, by 33 ms, and the service is then ticked at that same time until
        // the frame is out. Waiting longer for the other thread thus never makes a second frame
        // due. Plays is asked as well, because after the battle's end no frame would come and the
        // loop would not stop.
        const int32_t next = relay.FrameOf(guest.id) + 1;
        now += std::chrono::milliseconds(33);
        for (service.Tick(now); relay.Plays(guest.id) && relay.FrameOf(guest.id) < next; service.Tick(now))
            std::this_thread::yield();
    }
    // The server may still be on its way to the end.
    S2C_RaidBattleResult ReportTo(Guest& guest) {
        // The report may be among what he has been told already; if not, he asks until it comes.
        // An error about the room ends the wait with a failure and an empty result, since more
        // asking would go on for ever.
        for (std::vector<int32_t> told = guest.Listen(); !Has(told, answer::RAID_BATTLE_REPORT.id);) {
            std::this_thread::yield();
            guest.Ask(ask::RAID_BATTLE_REPORT);
            told = guest.Listen();
            if (!Has(told, answer::RECREATE_ROOM_ERROR.id)) continue;
            ADD_FAILURE() << "the server knows of no raid";
            return {};
        }
        return guest.Told(answer::RAID_BATTLE_REPORT);
    }
    // As if he had won all that comes before it alone.
    void OpenPhase(Guest& guest, int32_t battle_level) {
        constexpr int32_t usual = 1;
        const RaidConfigVO& raids = service.tables.Get<RaidConfigVO>();
        // Goes through the phases in the order of the table and wins those of the usual difficulty
        // until it meets the wanted one, which stays unplayed. The comparison stands before the
        // check of the difficulty, so a harder phase can be the goal too.
        for (const RaidPhases& phase : raids.raid_phases) {
            if (BattleOf(raids, phase) == battle_level) return;
            if (phase.difficulty != usual) continue;
            const std::string battle =
                guest
                    .Ask(ask::RAID_START_CHALLENGE, answer::RAID_START_CHALLENGE,
                         {.level = phase.level, .phase = phase.phase, .difficulty = usual})
                    .value;
            guest.Ask(ask::RAID_CHALLENGE_RESULT, {.battle_uid = battle, .result = {.is_win = true}});
        }
    }
    // Read from the stored character, not from what the client was told, so it shows what was
    // really paid.
    int64_t SilverOf(const Guest& guest) { return players.Find(guest.id)->character.resources[0]; }

    Guest cara{service, players, "cara"};
};

// The messages between the rooms, by frame.
std::map<int32_t, std::vector<D2D_PlayerActionsVO>> ForAll(const Guest& guest) {
    std::map<int32_t, std::vector<D2D_PlayerActionsVO>> all;
    for (const D2D_SyncFrameAction& frame : guest.Frames()) {
        // Indexing makes an entry for every frame, even one without such messages. Two equal maps
        // therefore mean that both guests got the same frames as well as the same messages.
        std::ranges::copy_if(frame.actions, std::back_inserter(all[frame.frame_index]),
                             [](const D2D_PlayerActionsVO& action) { return IsForAllRooms(action.cmds); });
    }
    return all;
}

// One loses frames, another one his connection, and yet all see the same, win, and are paid once.
TEST_F(RaidOfFriends, IsWonInThreeRooms) {
    for (Guest* guest : {&anna, &ben, &cara}) OpenPhase(*guest, three_rooms);
    Begin(three_rooms, {&anna, &ben, &cara});
    EXPECT_EQ(cara.Told(answer::RAID_START_BATTLE).room_index, 2);
    Raider first(service, anna), second(service, ben), third(service, cara);
    const std::vector<Raider*> raiders = {&first, &second, &third};
    for (Raider* raider : raiders) raider->Begin();
    // The sites in the message are those of his own room, so ben is first there though he sits on
    // site 4 of the whole raid.
    EXPECT_EQ(second.Ready().sites[0], ben.id);
    EXPECT_EQ(second.Ready().players.size() + second.Ready().other_room_players.size(), 12u);

    // Ten minutes of battle. A raid that is never won leaves the loop here and fails at the check
    // of the results below.
    constexpr int32_t longest = 10 * 60 * BATTLE_DEFINE::FRAME_RATE;
    for (int32_t frame = 1; frame < longest && !third.Fight().Result(); ++frame) {
        NextFrame(anna);
        // The last play was at step 395, so what came since then is skipped and has to be fetched
        // by asking.
        if (frame == 400) second.MissFrames();
        if (frame == 400) second.AskForMissing();
        if (frame == 600) cara.Part();
        if (frame == 900) {
            third.Enter();
            third.Begin();
            EXPECT_GE(third.Ready().current_frame, 899);
        }
        // Frames are played five steps at a time. While cara is away, nobody plays: anna and ben
        // still hear their frames and catch up at step 900, beginning with those after step 595.
        // All three then stand at the same frame again and their boards can be compared.
        if (frame % 5 != 0 || (frame >= 600 && frame < 900)) continue;
        for (Raider* raider : raiders) raider->Play();
        if (frame % BATTLE_DEFINE::FRAME_RATE == 0) {
            for (Guest* guest : {&anna, &ben, &cara}) guest->Ask(ask::FRAME_VERIFY);
            ASSERT_EQ(first.Board(), second.Board()) << "frame " << frame;
            ASSERT_EQ(first.Board(), third.Board()) << "frame " << frame;
        }
    }
    EXPECT_EQ(ForAll(anna), ForAll(ben));

    for (size_t i = 0; i < raiders.size(); ++i) {
        Guest& guest = *std::vector<Guest*>{&anna, &ben, &cara}[i];
        ASSERT_TRUE(raiders[i]->Fight().Result());
        EXPECT_TRUE(raiders[i]->Fight().Result()->is_win);
        const int64_t silver = SilverOf(guest);
        guest.Ask(ask::RAID_BATTLE_END, *raiders[i]->Fight().Result());
        while (SilverOf(guest) == silver) {  // he is paid without asking: his client may not live to
            std::this_thread::yield();
            service.Tick(now);
        }
        const S2C_RaidBattleResult report = ReportTo(guest);
        EXPECT_TRUE(report.is_win);
        EXPECT_EQ(report.room_index, static_cast<int32_t>(i));
        // Asking twice must bring the report twice but the money once: the sum below would be too
        // high if it were paid again.
        ReportTo(guest);  // the answer was lost
        const S2C_UserReward paid = guest.Told(answer::RAID_CHALLENGE_RESULT).users_reward.at(0);
        EXPECT_FALSE(paid.items.empty());
        ASSERT_FALSE(paid.resources.empty());
        EXPECT_EQ(SilverOf(guest), silver + paid.resources[0].count);
        guest.Ask(ask::OBTAIN_ROOM_INFO);
    }
    // The battle is over for the room, yet the friends are still together in it and could start
    // another.
    EXPECT_FALSE(Rooms().Of(anna.id)->HasBattle());
    EXPECT_EQ(Rooms().Of(anna.id)->members.size(), 3u);
}

// Only what players choose themselves gets to other rooms, and only as their own.
TEST_F(RaidOfFriends, NobodySpeaksForARoom) {
    Begin(two_rooms, {&anna, &ben});
    const auto said = [](Type type, int32_t room, std::vector<int32_t> values) {
        return command::sync_message(static_cast<int32_t>(type), 1, room, std::move(values)).args;
    };
    constexpr Type vote = Type::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy;
    NextFrame(anna);
    // Ben sits in room 1. He claims results for his own room and for anna's, deaths of bosses, a
    // vote in the name of room 0, and sends a message cut down to its first number. None of it may
    // reach either room.
    const std::vector<int32_t> forged[] = {said(Type::Room_Result, 1, {1}),
                                           said(Type::Room_Result, 0, {0}),
                                           said(Type::Phase_3_Boss_Dead, 1, {0}),
                                           said(Type::Clone_Boss_Dead, 1, {7}),
                                           said(vote, 0, {1}),
                                           {static_cast<int32_t>(FrameSyncActionType::sync_message)}};
    // The vote for his own room has to reach both rooms, the purchase just his own.
    const std::vector<int32_t> choice = said(vote, 1, {1}), purchase = {4, 600100, 0};
    for (const std::vector<int32_t>& command : forged) ben.Command(command);
    ben.Command(choice);
    ben.Command(purchase);
    NextFrame(anna);
    const auto latest = [](const Guest& guest) {
        std::vector<std::vector<int32_t>> commands;
        const D2D_SyncFrameAction frame = guest.Frames().back();
        for (const D2D_PlayerActionsVO& action : frame.actions) commands.push_back(action.cmds.args);
        return commands;
    };
    EXPECT_THAT(latest(anna), AllOf(Contains(choice), Not(Contains(purchase))));
    EXPECT_THAT(latest(ben), AllOf(Contains(choice), Contains(purchase)));
    for (const std::vector<int32_t>& command : forged) {
        EXPECT_THAT(latest(anna), Not(Contains(command)));
        EXPECT_THAT(latest(ben), Not(Contains(command)));
    }
}

// Other rooms can't see who holds the colour: his own one has to confirm it.
TEST_F(RaidOfFriends, NobodyPassesAColourThatHeDoesNotHold) {
    constexpr int32_t black_dragon = 3210;
    Begin(black_dragon, {&anna, &ben});
    const auto pass = [](int32_t value) {
        constexpr int32_t his_room = 1;
        return command::sync_message(static_cast<int32_t>(Type::RAID_NEED_CHANGE_DRAGON_COLOR), 1, his_room,
                                     {value})
            .args;
    };
    NextFrame(anna);
    // Three tries in one frame, of which a single -1 may get through. The 1 is dropped, and so is
    // the second -1.
    for (const int32_t value : {1, -1, -1}) ben.Command(pass(value));
    // A whole second is played, as the confirmation needn't come with the very next frame.
    for (int32_t frame = 0; frame < BATTLE_DEFINE::FRAME_RATE; ++frame) NextFrame(anna);
    std::vector<std::vector<int32_t>> heard;
    for (const auto& [frame, actions] : ForAll(anna)) {
        // Messages sent in other names don't count here.
        for (const D2D_PlayerActionsVO& action : actions)
            if (action.session_id == ben.id) heard.push_back(action.cmds.args);
    }
    EXPECT_THAT(heard, ElementsAre(pass(-1)));
}

// All have to agree before a cannon is loaded.
TEST_F(RaidOfFriends, NobodyWaitsForWhoIsAwayOrSleeps) {
    constexpr int32_t cannon = 1110, time_to_vote = 360, asleep = 30 * BATTLE_DEFINE::FRAME_RATE;  // frames
    // Returns how many frames after anna's vote the cannon is loaded, or nothing if that takes
    // time_to_vote frames or more.
    const auto loads_after = [&](int32_t first_vote) -> std::optional<int32_t> {
        // The second run uses the same guests, so anna's list still holds the frames of the first
        // raid. Counting starts behind them.
        size_t heard = anna.Frames().size();
        Begin(cannon, {&anna, &ben});
        for (int32_t frame = 0; frame < first_vote + time_to_vote; ++frame) {
            NextFrame(anna);
            if (frame % BATTLE_DEFINE::FRAME_RATE == 0) {
                anna.Ask(ask::FRAME_VERIFY);
                // The moment of the vote picks the case. With 600 ben loses his connection at the
                // first step; with a vote later than asleep he stays connected and keeps verifying
                // frames, but never sends a command.
                if (first_vote > asleep) ben.Ask(ask::FRAME_VERIFY);
            }
            if (frame == 0 && first_vote < asleep) ben.Part();
            if (frame == first_vote) anna.Command(command::raid_make_cannon_ready_enemy().args);
            const D2D_SyncFrameAction latest = anna.Frames(heard++).at(0);
            const bool loads = std::ranges::any_of(latest.actions, [](const D2D_PlayerActionsVO& action) {
                // The kind is checked first, because in other commands the second number means
                // something else: in the purchase of the test above it is 600100.
                return IsForAllRooms(action.cmds) &&
                       action.cmds.args[1] == static_cast<int32_t>(Type::Make_Cannon_Ready_Boss);
            });
            if (loads) return frame - first_vote;
        }
        return std::nullopt;
    };
    const std::optional<int32_t> without_him = loads_after(600);
    ASSERT_TRUE(without_him);
    EXPECT_LT(*without_him, time_to_vote / 2);
    // Both have to be out of the first room before Begin can open and fill another one. Ben lost
    // his connection, so he needs a new one first.
    for (Guest* guest : {&anna, &ben}) {
        guest->Reconnect();
        Rooms().Leave(guest->id);
    }
    const std::optional<int32_t> while_he_sleeps = loads_after(asleep + 100);
    ASSERT_TRUE(while_he_sleeps);
    // Half of 360 frames: with ben gone the cannon loads in fewer than 180, with him there but
    // silent it takes at least 180.
    EXPECT_GE(*while_he_sleeps, time_to_vote / 2) << "he may still answer himself";
}

// The others need what is done there.
TEST_F(RaidOfFriends, AnEmptyRoomStaysPartOfTheRaid) {
    // The guests are held by pointer, so their addresses stay the same while the vector grows. The
    // list of all keeps plain pointers to them.
    std::vector<std::unique_ptr<Guest>> others;
    std::vector<Guest*> all = {&anna};
    for (const char* name : {"dora", "emil", "fred", "gina"})
        all.push_back(others.emplace_back(std::make_unique<Guest>(service, players, name)).get());
    const int32_t room = Rooms().Open(friends, GameMode::raid, two_rooms, anna.id)->id;
    for (size_t i = 1; i < all.size(); ++i) {
        Rooms().Join(friends, room, all[i]->id);
        // The four go to sites 4 to 7 and fill room 1, while anna has room 0 to herself.
        Rooms().ChangeSites(anna.id, 1, static_cast<int32_t>(i) + RaidBattles::seats_of_room - 1);
        Rooms().SetReady(all[i]->id, true);
    }
    Rooms().Start(*Rooms().Of(anna.id), anna.id);
    for (Guest* guest : all) {
        guest->Reconnect();
        guest->Ask(ask::RAID_READY_FINISH);
    }
    NextFrame(anna);
    for (const auto& guest : others) {
        guest->Ask(ask::RAID_BATTLE_END);
        Rooms().Leave(guest->id);
        EXPECT_FALSE(Rooms().Of(guest->id)) << "he is free";
    }
    // Ids of players who quit, and numbers of rooms left empty. The id is the last number of its
    // message, the room the fourth.
    std::vector<int32_t> gone, deserted;
    for (int32_t frame = 0; frame < 3 * BATTLE_DEFINE::FRAME_RATE; ++frame) {
        NextFrame(anna);
        const D2D_SyncFrameAction latest = anna.Frames().back();
        for (const D2D_PlayerActionsVO& action : latest.actions) {
            const std::vector<int32_t>& numbers = action.cmds.args;
            if (!IsForAllRooms(action.cmds)) continue;
            if (numbers[1] == static_cast<int32_t>(Type::Player_Quit)) gone.push_back(numbers.back());
            if (numbers[1] == static_cast<int32_t>(Type::Room_Deserted)) deserted.push_back(numbers[3]);
        }
    }
    // Four leave but three are reported as quitting: the last one is told as his room being
    // deserted, once.
    EXPECT_THAT(gone, testing::UnorderedElementsAre(others[0]->id, others[1]->id, others[2]->id));
    EXPECT_THAT(deserted, ElementsAre(1));
}

// However he tells of it.
TEST_F(RaidOfFriends, WhoLeavesEarlyWinsNothing) {
    Begin(two_rooms, {&anna, &ben});
    NextFrame(anna);
    // Taken while he is still in the battle, so that the claims below name the right one.
    const std::string battle = Rooms().Of(ben.id)->battle_uid;
    const int64_t silver = SilverOf(ben);
    // He claims the win before leaving, while leaving, and once more after the report. The report
    // must still say lost, and his silver must not change.
    ben.Ask(ask::RAID_CHALLENGE_RESULT, {.battle_uid = battle, .result = {.is_win = true}});
    ben.Ask(ask::RAID_BATTLE_END, {.is_win = true});
    EXPECT_FALSE(ReportTo(ben).is_win);
    ben.Ask(ask::RAID_CHALLENGE_RESULT, {.battle_uid = battle, .result = {.is_win = true}});
    EXPECT_EQ(SilverOf(ben), silver);

    // Anna's client hears that he has gone, though that's in another room.
    std::vector<int32_t> gone;
    // Three seconds of frames are searched, and his leaving must be told exactly once in them.
    for (int32_t frame = 0; frame < 3 * BATTLE_DEFINE::FRAME_RATE; ++frame) {
        NextFrame(anna);
        const D2D_SyncFrameAction latest = anna.Frames().back();
        for (const D2D_PlayerActionsVO& action : latest.actions) {
            const std::vector<int32_t>& numbers = action.cmds.args;
            if (IsForAllRooms(action.cmds) && numbers[1] == static_cast<int32_t>(Type::Player_Quit))
                gone.push_back(numbers.back());
        }
    }
    EXPECT_THAT(gone, ElementsAre(ben.id));

    // The last one leaves: nothing is left to wait for.
    anna.Ask(ask::RAID_BATTLE_END);
    EXPECT_FALSE(ReportTo(anna).is_win);
}

// A server that can't fight along: all read that it's lost, and nobody waits for ever.
TEST_F(RaidOfFriends, IsLostWhenTheServerFails) {
    // Replaced before the start, so the server's own fight finds no level files. The tables were
    // already loaded when the fixture was made, and the room can still be opened.
    service.content = [](std::string_view) -> engine::Bytes { throw std::runtime_error("no disk"); };
    const engine::LogCapture log;
    Begin(two_rooms, {&anna, &ben});
    NextFrame(anna);
    // The very first frame already carries the news, as the one message for all rooms in it.
    const std::vector<D2D_PlayerActionsVO> told = ForAll(ben)[1];
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].cmds.args[1], static_cast<int32_t>(Type::Room_Result));
    ben.Ask(ask::RAID_BATTLE_END);
    EXPECT_FALSE(ReportTo(ben).is_win);
}

TEST_F(RaidOfFriends, HasSeatsForAllRooms) {
    EXPECT_EQ(RaidBattles::Seats(service, GameMode::raid, three_rooms), 12);
    EXPECT_EQ(RaidBattles::Seats(service, GameMode::raid, two_rooms), 8);
    EXPECT_EQ(RaidBattles::Seats(service, GameMode::raid, 1010), 4);
    // Levels without a raid give no seats instead of an error.
    EXPECT_EQ(RaidBattles::Seats(service, GameMode::raid, 2111), 0);
    EXPECT_EQ(RaidBattles::Seats(service, GameMode::raid, 0), 0);
}

}  // namespace
}  // namespace game
