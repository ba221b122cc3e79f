/*
 * Answers, on this machine, the requests that a battle makes before, at and after its start. A
 * table leads from the number of a request to that of its answer, to the function that builds the
 * content from the request and the PreparedBattle, and to what follows. Start requests get a room
 * and mostly a level; ready requests get the seed, the players and their seats, and set the frames
 * going. Most ready answers begin with the local player, add what the mode needs and then fill the
 * other seats. Nothing is sent from here: the caller finds a row and acts on it.
 */
#include "battle/local_server/local_replies.h"

#include <algorithm>
#include <string>
#include <utility>

#include "base/string_data.h"
#include "battle/local_server/raid_ready.h"
#include "battle/local_server/raid_rooms.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/robots/robot_players.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/constants/define.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/text.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/pvp.h"
#include "net/messages/raid.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"

namespace game {

namespace {

// There is nobody to connect to.
constexpr const char* no_address = "empty";
constexpr int32_t no_port = 99999;
constexpr int32_t usual_skin = 1200001;  // of the map

// The room id goes back just as it was asked for, so the request has to hold a C2S_StartBattle.
// The level is a parameter because jskp keeps its own apart from that of the battle.
Payload StartInfo(const Payload& request, int32_t battle_level) {
    return S2C_StartBattleInfo{.battle_room_id = request.Get<C2S_StartBattle>().room_id,
                               .ip_address = no_address,
                               .port = no_port,
                               .battle_level = battle_level};
}
Payload Start(const Payload& request, const PreparedBattle& battle) {
    return StartInfo(request, battle.battle_level);
}
Payload StartJskp(const Payload& request, const PreparedBattle& battle) {
    return StartInfo(request, battle.jskp.battle_level);
}
Payload StartPvp(const Payload& request, const PreparedBattle&) {
    return S2C_PVPStartBattleInfo{.battle_room_id = request.Get<C2S_StartBattle>().room_id,
                                  .ip_address = no_address,
                                  .port = no_port,
                                  .mode = 1};
}

// Whoever asks still gets an answer, but one with all fields at their defaults.
Payload NoResult(const Payload&, const PreparedBattle&) {
    return S2C_GVEBattleResult();
}

// Answers for both tower and stone, so battle.tower has to be filled for either. Who the player is
// comes from the battle itself, his state in the tower from that message. The level goes out under
// the name battle_id.
Payload TowerReady(const Payload&, const PreparedBattle& battle) {
    const S2C_TowerEnterBattleNode& tower = battle.tower;
    return S2C_TowerReadyFinishData{.random_seed = battle.random_seed,
                                    .players = {{.session_id = battle.session_id,
                                                 .name = battle.name,
                                                 .image = battle.image,
                                                 .level = battle.level,
                                                 .buffs = tower.buffs,
                                                 .tower_level = tower.tower_level,
                                                 .collections = tower.collections,
                                                 .battle_array = tower.battle_array,
                                                 .hp = tower.hp,
                                                 .hero_soul_unlock = tower.hero_soul_unlock}},
                                    .battle_id = battle.battle_level,
                                    .season_heroes = battle.season_heroes,
                                    .battle_speed = 1};
}

// The player, as a room would tell of him.
S2C_RoomPlayerState BuildLocalPlayerState(const PreparedBattle& battle) {
    // Only what the modes that use it have in common. Equips, souls, pets and the like are left as
    // PlainPlayer() gives them, and each caller adds those that its mode knows.
    S2C_RoomPlayerState player = PlainPlayer(battle.session_id, battle.name, battle.image, battle.level);
    player.is_leader = true;
    player.room_id = battle.room_id;
    player.gve_hero_list = battle.hero_infos;
    player.total_quality = battle.total_quality;
    return player;
}
// Puts the local player first, both in players and in sites. The functions that add others rely on
// this: they take players[0] as the one to copy. The sites hold session ids, one for each seat,
// and not positions in players.
S2C_ReadyFinishData BuildReadyFinishData(const PreparedBattle& battle, S2C_RoomPlayerState player) {
    return {.reandom_seed = battle.random_seed,
            .battle_level = battle.battle_level,
            .battle_spped = 1,
            .players = {{.player = std::move(player)}},
            .gacha_num = 3,
            .sites = {battle.session_id},
            .season_heroes = battle.season_heroes,
            .select_speed_up_arr = {0, 0}};
}

// One answer for a story battle that begins and for one that is continued; what differs has to be
// in the battle already.
Payload StoryReady(const Payload&, const PreparedBattle& battle) {
    S2C_RoomPlayerState player = BuildLocalPlayerState(battle);
    player.hero_soul_unblock = battle.hero_soul_unlock;
    player.hero_soul_map = battle.hero_souls;
    return BuildReadyFinishData(battle, std::move(player));
}

Payload PveReady(const Payload&, const PreparedBattle& battle) {
    S2C_RoomPlayerState player = BuildLocalPlayerState(battle);
    // The same two fields are filled from pet_gear and formulas in ReadyToTrain(), but from
    // pet_equips and combined_equips here and in the prologue.
    player.equips = battle.pet_equips;
    player.equip_combine_list = battle.combined_equips;
    return BuildReadyFinishData(battle, std::move(player));
}

// For a player who learns a mode that others play together.
S2C_ReadyFinishData ReadyToTrain(const PreparedBattle& battle) {
    // The base for all training except pvp. It gathers whatever some mode may need, and
    // TrainEndlessReady() replaces parts of it afterwards.
    S2C_RoomPlayerState player = BuildLocalPlayerState(battle);
    player.equip_combine_list = battle.formulas;
    player.pet = {.pet_id = battle.pet_id};
    player.equips = battle.pet_gear;
    player.endless_talent_skill_map = battle.endless_talents;
    player.hero_soul_unblock = battle.hero_soul_unlock;
    player.hero_soul_map = battle.hero_souls;
    player.formation_info = battle.formations;
    return BuildReadyFinishData(battle, std::move(player));
}
void AddPlayer(S2C_ReadyFinishData& ready, S2C_RoomPlayerState player) {
    // The id is read before the player is moved away in the next line; the other way round it
    // would be read from what the move has left.
    ready.sites.push_back(player.session_id);
    ready.players.push_back({.player = std::move(player)});
}

// The copy still has the session id of the player, so each caller has to give it another before it
// joins the battle. The number sets guilds apart: with 2, guild 50 becomes 52, while 0 leaves the
// mate in the player's guild. Only the local player stays leader.
S2C_RoomPlayerState CopyCompanionPlayerState(const S2C_RoomPlayerState& player, int32_t number) {
    S2C_RoomPlayerState companion = player;
    companion.guild_id += number;
    companion.is_leader = false;
    return companion;
}
// In training the other seats belong to copies of the player, who do nothing: enemies can come for them, too.
void AddCopies(S2C_ReadyFinishData& ready) {
    constexpr int32_t copies = 3;
    // A copy and not a reference: AddPlayer() makes the list grow, which can move its elements
    // elsewhere.
    const S2C_RoomPlayerState player = ready.players[0].player;
    // A player with session id 1000 and the name P gets 1001 as P1, 1002 as P2 and 1003 as P3,
    // which makes four seats with his own.
    for (int32_t number = 1; number <= copies; ++number) {
        S2C_RoomPlayerState copy = CopyCompanionPlayerState(player, number);
        copy.session_id += number;
        copy.name += std::to_string(number);
        AddPlayer(ready, std::move(copy));
    }
}

// The same picture for each companion; AddTeamMates() puts the address of its own level in
// afterwards.
S2C_ImageInfo ImageOfCompanion() {
    constexpr int32_t by_address = 1;
    return {.image_type = by_address,
            .imageurl = TutorialBaseConfigManager::Instance().GetPlayerIcon(),
            .image_preview_url = "empty",
            .external_id = "empty"};
}
// A companion in a tutorial has the same heroes as the player, and does what its steps say.
void AddPartner(S2C_ReadyFinishData& ready) {
    // The copy is taken before AddPlayer() changes the list. Number 1 puts the partner in another
    // guild than the player.
    S2C_RoomPlayerState partner = CopyCompanionPlayerState(ready.players[0].player, 1);
    partner.session_id = first_companion;
    partner.name =
        tolvi::StringData::Instance().GetString(TutorialBaseConfigManager::Instance().GetPlayerName());
    partner.image = ImageOfCompanion();
    AddPlayer(ready, std::move(partner));
    // Two seats are taken by now, so this adds two more that hold 0 and have no player.
    ready.sites.resize(4);
}

// Some levels of the prologue bring scripted team mates along, with the player's own heroes.
void AddTeamMates(S2C_ReadyFinishData& ready, const PrologueLevelInfo& level) {
    // The number includes the player himself: with 3 the loop below brings two mates,
    // first_companion and first_companion + 1, and with 1 or less there is nobody to add.
    if (level.playernum < 2) return;
    // Has to come before the loop, which checks each position against this size. A room size of 0
    // would take away the player's own seat, hence at least 1. Seats that are new here hold 0
    // until a mate takes them.
    ready.sites.resize(static_cast<size_t>(std::max(level.room_player_num, 1)));
    for (int32_t i = 0; i < level.playernum - 1; ++i) {
        S2C_RoomPlayerState mate = CopyCompanionPlayerState(ready.players[0].player, 0);
        // Ids follow the order of the mates in the level, not their seats.
        mate.session_id = first_companion + i;
        mate.name = tolvi::StringData::Instance().GetString(ItemAt(level.playername, i));
        mate.image = ImageOfCompanion();
        mate.image.imageurl = ItemAt(level.playericon, i);
        // Without a seat he is there all the same.
        const bool is_seated = static_cast<size_t>(i) < level.playerpos.size();
        const auto seat = static_cast<size_t>(ItemAt(level.playerpos, i));
        // In a room of four, position 2 for the first mate turns the seats into the player, 0,
        // first_companion, 0. A negative position becomes a huge number as size_t and fails the
        // comparison, so that mate has no seat.
        if (is_seated && seat < ready.sites.size()) ready.sites[seat] = mate.session_id;
        // Not by AddPlayer(), which would add one more seat at the end; the number of seats is
        // settled by the level.
        ready.players.push_back({.player = std::move(mate)});
    }
}
Payload PrologueReady(const Payload&, const PreparedBattle& battle) {
    S2C_RoomPlayerState player = BuildLocalPlayerState(battle);
    player.equips = battle.pet_equips;
    player.equip_combine_list = battle.combined_equips;
    player.lineup_hero_info_map = battle.line_up;
    player.endless_talent_skill_map = battle.endless_talents;
    player.hero_soul_unblock = battle.hero_soul_unlock;
    player.hero_soul_map = battle.hero_souls;
    S2C_ReadyFinishData ready = BuildReadyFinishData(battle, std::move(player));
    // The vip_actions are no field of the player: they travel as actions of frame 1.
    ready.all_frame = {{.frame_index = 1, .actions = battle.vip_actions}};
    const auto* level =
        SinglePrologueLevelCampaignConfigManager::Instance().GetLevelInfo(battle.battle_level);
    // For a level without an entry the player goes alone.
    if (level) AddTeamMates(ready, *level);
    return ready;
}

// Where each player has a part of the field, robots take the other parts.
Payload TrainReady(const Payload&, const PreparedBattle& battle) {
    // The mode is read from the config manager and not from the prepared battle, so the config has
    // to be that of this battle when the request comes. In a mode that is not named below the
    // player stays alone.
    const BattleConfigManager& level = BattleConfigManager::Instance();
    S2C_ReadyFinishData ready = ReadyToTrain(battle);
    if (level.game_mode() == GameMode::train) {
        AddCopies(ready);
    } else if (level.game_mode() == GameMode::tutorial) {
        AddPartner(ready);
    } else if (level.game_mode() == GameMode::gve) {
        // Part 0 is the player's own. A level with 4 parts gets the robots 1, 2 and 3, and one
        // with a single part gets none.
        for (int32_t robot = 1; robot < level.GetBattleSubSceneCount(); ++robot) {
            S2C_RoomPlayerState mate = GveRobotPlayer(-robot, robot, battle.battle_level);
            mate.image = RobotFace(robot, battle.image);
            for (const int32_t hero : mate.gve_hero_list.Keys()) {
                // The list starts with the season heroes of the battle, and robots may bring
                // others. The check keeps a hero that two robots share from being listed twice.
                if (!Has(ready.season_heroes, hero)) ready.season_heroes.push_back(hero);
            }
            AddPlayer(ready, std::move(mate));
        }
    }
    return ready;
}

Payload TrainEndlessReady(const Payload&, const PreparedBattle& battle) {
    constexpr int32_t alchemy_level = 10;
    S2C_ReadyFinishData ready = ReadyToTrain(battle);
    if (BattleConfigManager::Instance().game_mode() == GameMode::endless_train) {
        // This reference holds only until AddCopies() makes the list grow, so it must not be used
        // after that call.
        S2C_RoomPlayerState& player = ready.players[0].player;
        player.triggers = battle.endless_data.triggers;
        player.equips = battle.endless_data.equips;
        player.equip_combine_list = battle.endless_data.equip_combine_info;
        // All of these changes come before AddCopies(), since the copies take over the player as
        // he is at that moment: his triggers, his equips and no formation.
        player.formation_info = {};
        AddCopies(ready);
    }
    tolvi::OrderedMap<int32_t, S2C_AlchemyBattleInfo> alchemy;
    // One entry for each seat, all with the level 10 and the same times: four in endless_train,
    // where the copies have seats too, and otherwise one. It has to be done before the sites are
    // moved into the answer.
    for (const int32_t session_id : ready.sites) {
        alchemy[session_id] = {.level = alchemy_level, .id_to_times = battle.alchemy};
    }
    // The endless answer is a type of its own, so the common data is built first and then handed
    // over field by field. A field that is added to S2C_ReadyFinishData does not get here by
    // itself. After this, ready is used up.
    return S2C_EndlessGVEReadyFinishData{.random_seed = ready.reandom_seed,
                                         .battle_level = ready.battle_level,
                                         .battle_speed = ready.battle_spped,
                                         .players = std::move(ready.players),
                                         .gacha_num = ready.gacha_num,
                                         .sites = std::move(ready.sites),
                                         .season_heroes = std::move(ready.season_heroes),
                                         .alchemy_infos = std::move(alchemy),
                                         .index_to_key_info = battle.endless_data.index_to_key_info,
                                         .select_speed_up_arr = std::move(ready.select_speed_up_arr)};
}

// The heroes as they are, without anything that they wear.
tolvi::OrderedMap<int32_t, S2C_BattleHeroInfo> BareHeroes(const PreparedBattle& battle) {
    tolvi::OrderedMap<int32_t, S2C_BattleHeroInfo> heroes;
    for (const int32_t hero : battle.hero_infos.Keys()) {
        const S2C_BattleHeroInfo& owned = battle.hero_infos.At(hero);
        // Whatever else a hero has stays at its default, also a field that may be added later.
        heroes[hero] = {.id = owned.id, .level = owned.level, .quality = owned.quality};
    }
    return heroes;
}

// One against one or two against two, all with the same heroes: robots, but in training.
Payload TrainPvpReady(const Payload&, const PreparedBattle& battle) {
    constexpr int32_t robot_level = 1;
    const GameMode mode = BattleConfigManager::Instance().game_mode();
    // Only pvp_nvn has four seats; any other mode that comes here is one against one.
    const int32_t seats = mode == GameMode::pvp_nvn ? 4 : 2;
    S2C_PVPReadyFinishPlayerState self = PlainDuellist(BuildLocalPlayerState(battle));
    self.pet.pet_id = battle.pet_id;
    // These lines take back what BuildLocalPlayerState() has filled in: the quality and the full
    // heroes of the player would give him more than equal terms. As the others are copied from
    // self, this has to happen before the loop.
    self.total_quality = 0;
    self.gve_hero_list = BareHeroes(battle);
    S2C_PVPReadyFinishData ready{.random_seed = battle.random_seed,
                                 .players = {self},
                                 .room_uuid = "room_uuid",
                                 .gacha_num = 3,
                                 .sites = {self.session_id},
                                 .season_heroes = battle.season_heroes};
    for (int32_t seat = 1; seat < seats; ++seat) {
        // Copied from self, which lies outside the list, so growth of the list does not disturb
        // it. The reference is good until the next turn of the loop adds another.
        S2C_PVPReadyFinishPlayerState& other = ready.players.emplace_back(self);
        other.session_id = first_companion + seat - 1;
        other.image = ImageOfCompanion();
        // Both are keys of texts and not names yet: seat 1 has a key of its own, seat 2 asks for
        // ROBOT_2_NAME.
        other.name = tolvi::StringData::Instance().GetString(
            seat == 1 ? "TUTORIAL_NAME_1" : engine::Concat("ROBOT_", seat, "_NAME"));
        // With 4 seats, 1 < 2 puts seat 1 into the blue team and leaves 2 and 3 out of it. With 2
        // seats, 1 < 1 is false, so the only other player is not blue.
        other.is_blue_team = seat < seats / 2;
        other.is_leader = false;
        // In pvp_train the others keep the robot_level that they have copied from the player; in
        // the other modes it is 1.
        if (mode != GameMode::pvp_train) other.robot_level = robot_level;
        ready.sites.push_back(other.session_id);
    }
    return ready;
}

Payload BsyzReady(const Payload&, const PreparedBattle& battle) {
    // Here, too, the heroes go out with id, level and quality alone, and the one seat is the
    // player's.
    return S2C_WinOrDieReadyFinishData{.reandom_seed = battle.random_seed,
                                       .battle_level = battle.battle_level,
                                       .players = {{.session_id = battle.session_id,
                                                    .name = battle.name,
                                                    .image = battle.image,
                                                    .level = battle.level,
                                                    .guild_name = "empty",
                                                    .guild_icon = "empty",
                                                    .room_id = battle.room_id,
                                                    .gve_hero_list = BareHeroes(battle)}},
                                       .sites = {battle.session_id},
                                       .season_heroes = battle.season_heroes};
}

// The server has told all that the player brings along.
Payload JskpReady(const Payload&, const PreparedBattle& battle) {
    // Seed, level, heroes and season heroes come from this message, although the battle has fields
    // of the same kind. Only the session id, name, picture and level of the player are taken from
    // the battle. The init_actions go out as those of frame 1, like the vip_actions in the
    // prologue.
    const S2C_MeZombieStartMqCheck& start = battle.jskp;
    return S2C_ZombieReadyFinishData{.reandom_seed = start.random_seed,
                                     .battle_level = start.battle_level,
                                     .battle_speed = 1,
                                     .player = {.session_id = battle.session_id,
                                                .name = battle.name,
                                                .image = battle.image,
                                                .level = battle.level,
                                                .guild_name = "empty",
                                                .guild_icon = "empty",
                                                .skill_info = start.skill_info,
                                                .is_ready = true,
                                                .is_blue_team = true,
                                                .is_leader = true,
                                                .ban_pool_card_list = start.ban_pool_card_list,
                                                .ornament_map = start.ornament_map,
                                                .room_id = DEFINE::TRAIN_ROOM_ID,
                                                .pet = start.pet,
                                                .robot_level = -1,
                                                .equips = start.equips,
                                                .equip_combine_list = start.equip_combine_list,
                                                .pre_room_max_player_count = 1,
                                                .map_skin = {.id = usual_skin},
                                                .endless_talent_skill_map = start.endless_talent_skill_map,
                                                .gve_hero_list = start.hero_infos,
                                                .hero_soul_unblock = start.hero_soul_unblock,
                                                .hero_soul_map = start.hero_soul_map,
                                                .triggers = start.triggers,
                                                .fetters_equip_list = start.fetters_equip_list,
                                                .fetters_hks_list = start.fetters_hks_list,
                                                .total_quality = start.total_quality,
                                                .monster = start.monster},
                                     .all_frame = {{.frame_index = 1, .actions = start.init_actions}},
                                     .gacha_num = 3,
                                     .sites = {battle.session_id},
                                     .season_heroes = start.season_heroes};
}

Payload RaidReady(const Payload&, const PreparedBattle& battle) {
    return RaidReadyOf(battle, battle.raid.room_index);
}
// Named in the last column of the raid's row. The caller owns the company, and each call makes a
// new one.
std::unique_ptr<BattleCompany> OtherRooms(const PreparedBattle& battle) {
    return std::make_unique<RaidRooms>(battle);
}
// Says only which phase and which room; all other fields keep their defaults.
Payload RaidReport(const Payload&, const PreparedBattle& battle) {
    return S2C_RaidBattleResult{.phase = battle.raid.phase, .room_index = battle.raid.room_index};
}

// Nothing is built from the player as he is now, since he may have changed after the battle that
// is played back. The answer is kept ready in the battle, for endless in a field of its own.
Payload ReplayReady(const Payload&, const PreparedBattle& battle) {
    return battle.gve_replay;
}
Payload ReplayEndlessReady(const Payload&, const PreparedBattle& battle) {
    return battle.endless_replay;
}

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
constexpr auto start_frames = LocalReply::Then::StartFrames;

// A row holds the request, the answer, the function that builds its content, what happens then,
// and the company. Start requests do not set the frames going, ready requests do. Rows with answer
// 0 and no function are there just for that start. Some rows at the end name an answer but no
// function, so there is no content to build. Each request may stand here once: a second row for it
// would not be reached.
constexpr LocalReply replies[] = {
    {ask::START_BATTLE, answer::START_BATTLE_INFO, Start},
    {ask::PVE_START_BATTLE, answer::PVE_START_BATTLE_INFO, Start},
    {ask::STORY_START_BATTLE, answer::STORY_START_BATTLE_INFO, Start},
    {ask::SINGLE_PROLOGUE_START_BATTLE, answer::SINGLE_PROLOGUE_START_BATTLE_INFO, Start},
    {ask::TOWER_START_BATTLE, answer::TOWER_START_BATTLE_INFO, Start},
    {ask::STONE_START_BATTLE, answer::STONE_START_BATTLE, Start},
    {ask::JSKP_START_BATTLE, answer::JSKP_START_BATTLE_INFO, StartJskp},
    {ask::BSYZ_START_BATTLE, answer::BSYZ_START_BATTLE_INFO, Start},
    {ask::ENDLESS_START_BATTLE, answer::ENDLESS_START_BATTLE_INFO, Start},
    {ask::REPLAY_START_BATTLE, answer::REPLAY_START_BATTLE_INFO, Start},
    {ask::REPLAY_ENDLESS_START_BATTLE, answer::REPLAY_ENDLESS_START_BATTLE, Start},
    {ask::PVP_MATCHING_CONFIRM, answer::PVP_START_BATTLE_INFO, StartPvp},

    {ask::TOWER_READY_FINISH, answer::TOWER_READY_FINISH, TowerReady, start_frames},
    {ask::STONE_READY_FINISH, answer::STONE_READY_FINISH, TowerReady, start_frames},
    {ask::SINGLE_PROLOGUE_READY_FINISH, answer::SINGLE_PROLOGUE_READY_FINISH, PrologueReady, start_frames},
    {ask::BSYZ_READY_FINISH, answer::BSYZ_READY_FINISH, BsyzReady, start_frames},
    {ask::JSKP_READY_FINISH, answer::JSKP_READY_FINISH, JskpReady, start_frames},
    {ask::PVE_READY_FINISH, answer::PVE_READY_FINISH, PveReady, start_frames},
    {ask::STORY_READY_FINISH, answer::STORY_READY_FINISH, StoryReady, start_frames},
    {ask::STORY_CONTINUE_READY_FINISH, answer::STORY_CONTINUE_READY_FINISH, StoryReady, start_frames},
    {ask::TRAIN_READY_FINISH, answer::TRAIN_READY_FINISH, TrainReady, start_frames},
    {ask::TRAIN_ENDLESS_READY_FINISH, answer::TRAIN_ENDLESS_READY_FINISH, TrainEndlessReady, start_frames},
    {ask::TRAIN_PVP_READY_FINISH, answer::TRAIN_PVP_READY_FINISH, TrainPvpReady, start_frames},
    {ask::RAID_READY_FINISH, answer::RAID_READY_FINISH, RaidReady, start_frames, OtherRooms},
    {ask::REPLAY_READY_FINISH, answer::REPLAY_READY_FINISH, ReplayReady, start_frames},
    {ask::REPLAY_ENDLESS_READY_FINISH, answer::REPLAY_ENDLESS_READY_FINISH, ReplayEndlessReady, start_frames},
    {ask::PVP_REPLAY_READY_FINISH, 0, nullptr, start_frames},
    {ask::GVE_REPLAY_READY_FINISH, 0, nullptr, start_frames},

    {ask::GET_BATTLE_RESULT, answer::GET_BATTLE_RESULT, NoResult},
    {ask::BATTLE_RESULT, answer::BATTLE_FINISH_REPLY},
    {ask::PVP_BATTLE_RESULT, answer::BATTLE_FINISH_REPLY},
    {ask::RAID_BATTLE_END, answer::RAID_BATTLE_END},
    {ask::RAID_BATTLE_REPORT, answer::RAID_BATTLE_REPORT, RaidReport},
};

}  // namespace

// Null for a request that has no row here, so the caller has to check. Otherwise it points into
// the table, which lasts as long as the program and belongs to nobody who asks.
const LocalReply* FindLocalReply(int32_t request) {
    const auto found = std::find_if(std::begin(replies), std::end(replies),
                                    [&](const LocalReply& reply) { return reply.request == request; });
    return found == std::end(replies) ? nullptr : found;
}

}  // namespace game
