/*
 * Steps all rooms through a configured list of idle, turn and finale states, and lets robots play
 * along. Messages become events by the route table at the end, and the state that listens for them
 * changes the duel, the clone board and the cells of RaidSyncL3P3VO. Those live in the VO because
 * robots and the digest read them from there; the clocks stay in the states. A state ends by
 * calling ChangeNextPhase, or the game ends through GameOverBySyncMessage.
 */
#include <algorithm>
#include <array>

#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/raid_players.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/level_3/dragon_duel.h"
#include "battle/raid/level_3/shields_room.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/log.h"

// The last phase of level 3: three rooms against the black dragon. In turn each beats a boss, and takes a
// shield for it or charges the white dragon, while the black one strikes a room now and then. Once it is
// beaten, it comes into the rooms itself: in each round one fights it, and the others win the colour that
// hurts it.
namespace game {

using engine::BigInt;

namespace {

constexpr int32_t rooms = DragonDuel::rooms;

class RaidSyncL3P3VO : public RaidSyncBasicVO {
  public:
    // Enters the step that phase_3_index names at once, without waiting for a ChangeNextPhase.
    void Construct(const RaidRoom& room) {
        RaidSyncBasicVO::Construct(room);
        SwitchState();
    }
    void AddTo(StateDigest& digest) const override {
        RaidSyncBasicVO::AddTo(digest);
        duel.AddTo(digest);
        clones.AddTo(digest);
        digest.AddAll(strike_room, strike_strength, dragon_room, dragon_colors);
    }
    // The index has to move first, because SwitchState reads it to find the next step.
    void ChangeNextPhase() {
        SetPhase3Index(phase_3_index() + 1);
        SwitchState();
    }
    void ShowStep() const {
        game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, phase_3_index());
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE);
    }
    std::vector<P3EnemyVO> GetCurrentPhase3EnemyCloneHp() const override { return clones.All(); }
    // This is the frame at which the last round runs out, not a count of frames left. It is -1
    // until the finale has begun its first round.
    int32_t GetRemainedTimeIndex() const override { return end_of_finale; }

    // What robots look at, too.
    DragonDuel duel;
    // Both are set together by PlanStrike as soon as the last strike is over, so the target is
    // known for the whole wait.
    tolvi::Cell<int32_t> strike_room = -1, strike_strength = 0;  // of the next one
    tolvi::Cell<int32_t> dragon_room = -1;                       // of this round of the finale
    tolvi::Cell<int32_t> dragon_colors = 0;                      // that lie there for those who fight it
    tolvi::Cell<int32_t> end_of_finale = -1;                     // frame
    CloneBoard clones;

  private:
    void OnRegister() override;
    void SwitchState();
};

// Between two steps: nothing new comes.
class RaidSyncStateL3P3Idle : public RaidStateOf<RaidSyncL3P3VO> {
    using RaidStateOf::RaidStateOf;

    // The one datum is the absolute frame that SwitchState worked out as now plus the configured
    // pause.
    void InitWith(const tolvi::StateData& data) override { next_phase_time_index_ = data.Get<int32_t>(0); }
    void Show() const override { raid_in_game_vo.ShowStep(); }
    void Update() override {
        if (TimeUtils::GetCurrentTimeIndex() >= next_phase_time_index_) raid_in_game_vo.ChangeNextPhase();
    }

    void AddTo(StateDigest& digest) const override { digest.Add(next_phase_time_index_); }

    int32_t next_phase_time_index_ = 0;  // frame
};

// Two clocks run side by side here. make_enemy_time_index_ starts the next room's turn, and
// black_attack_time_index_ lets the black dragon strike; each is set anew when it fires. Votes
// that come in through BossDead change the duel in between, and the state is left when a charge
// brings the black dragon to 0.
class RaidSyncStateL3P32 : public RaidStateOf<RaidSyncL3P3VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        const RaidSyncL3P3VO& raid = raid_in_game_vo;
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        // A turn covers both the fight and the choice that follows it.
        turn_length_ = raid.IntArg(phase_3_2_kill_boss_limit_time) + raid.IntArg(phase_3_2_choose_limit_time);
        // Set to the present frame, so that the next Update begins the first turn.
        make_enemy_time_index_ = now;
        make_enemy_time_ = 0;
        make_enemy_room_index_ = -1;
        raid_in_game_vo.duel.Start(raid.IntArg(phase_3_2_black_drogan_hp),
                                   raid.IntArg(phase_3_2_blue_drogan_hp), raid.IntArg(phase_3_2_charge_num));
        // The first strike waits until each room has had a turn.
        PlanStrike(now, now + rooms * turn_length_ + warning);
        Hear(EVENT_DEFINE::L3_P3_BOSS_DEAD, engine::Bind<&RaidSyncStateL3P32::BossDead>(this));
        Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP, engine::Bind<&RaidSyncStateL3P32::UpdateHp>(this));
        Hear(EVENT_DEFINE::RAID_SYNC_CHANGE_SHIELD, engine::Bind<&RaidSyncStateL3P32::ChangeShield>(this));
    }

    void Update() override {
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        if (now >= make_enemy_time_index_) BeginTurn(now);
        if (now >= black_attack_time_index_) Strike(now);
        // The equality lets the tip come up once per planned strike. It is tested after Strike,
        // which may just have moved the frame.
        if (now == black_attack_time_index_ - turn_length_ - warning) ShowWarning();
    }

    // Turns.

    void BeginTurn(int32_t now) {
        engine::LogInfo("CheckMakeEnemy === ", make_enemy_time_index_);
        // A new cycle starts with every third turn. Turn counter 6 takes entry 2 of the health
        // table, and all three bosses go back to full, whether or not they were beaten.
        if (make_enemy_time_ % rooms == 0) {
            total_hp_ = RaidBattleConfigManager::Instance().Getl3p2_dragon_hp(make_enemy_time_ / rooms);
            dragons_.fill(total_hp_);
            for (int32_t room = 0; room < rooms; ++room)
                game::Show(EVENT_DEFINE::RAID_L3_P3_CREATE_HP, room, total_hp_);
        }
        // The room comes from the count before it is raised: counter 4 gives room 1 and leaves 5.
        make_enemy_room_index_ = make_enemy_time_++ % rooms;
        make_enemy_time_index_ = now + turn_length_;
        // Each client makes a boss only for its own turn; the others just show whose turn it is.
        // The second argument says that all shields are taken, in which case AddShield would
        // refuse another.
        if (raid_in_game_vo.room_index() == make_enemy_room_index_) {
            RaidGameDataInBattleManager::Instance().MakeL3P32Boss(
                total_hp_, raid_in_game_vo.duel.Shields() >= DragonDuel::most_shields);
        }
        ShowTurn();
    }
    // These values serve the screens alone: no rule reads them and the digest leaves them out. The
    // last report stands, even if it is higher than the one before.
    void UpdateHp(int32_t room, const BigInt& hp) {
        if (room >= rooms) return;
        dragons_[static_cast<size_t>(room)] = hp;
        game::Show(EVENT_DEFINE::RAID_L3_P3_UDPATE_HP, room, hp);
    }
    // 1: a shield, 0: a charge.
    void BossDead(int32_t room, int32_t vote) {
        // The check up front keeps a late vote from moving a duel in which one dragon has already
        // fallen. A vote other than 0 or 1 changes nothing, and neither does a shield beyond the
        // limit; the duel is shown again all the same.
        DragonDuel& duel = raid_in_game_vo.duel;
        if (duel.blue_current_hp() < 1 || duel.black_current_hp() < 1) return;  // all is decided
        bool has_hit = false;
        if (vote == 1) {
            if (duel.AddShield(room)) ShowShields(room);
        } else if (vote == 0) {
            has_hit = duel.Charge();
        }
        if (has_hit) engine::LogInfo("black_current_hp ====== ", duel.black_current_hp());
        if (has_hit && duel.black_current_hp() == 0) {
            // The next step may begin inside this call. What is shown afterwards still comes from
            // the duel in the VO, not from fields of this state.
            raid_in_game_vo.ChangeNextPhase();
            game::Show(EVENT_DEFINE::RAID_L3_P3_ATTACK_EFFECT, black_falls);
        }
        ShowDuel(has_hit);
    }
    // A move takes one shield from the first room and gives it to the second, so the sum over all
    // rooms stays within the limit. A refused move shows nothing.
    void ChangeShield(int32_t room, int32_t target) {
        if (!raid_in_game_vo.duel.MoveShield(room, target)) return;
        ShowShields(room);
        ShowShields(target);
    }

    // The black dragon.

    void PlanStrike(int32_t now, int32_t frame) {
        // The draw uses the frame of planning, not that of the strike. Frame, lowest player id and
        // configured maximum go in, so rooms that agree on these three agree on target and
        // strength without a message.
        const DragonStrike next = DragonStrike::At(now, raid_in_game_vo.min_player_id(),
                                                   raid_in_game_vo.IntArg(phase_3_2_black_drogan_max_attack));
        raid_in_game_vo.strike_room = next.room;
        raid_in_game_vo.strike_strength = next.strength;
        black_attack_time_index_ = frame;
    }
    void Strike(int32_t now) {
        engine::LogInfo(" === BlackAttack === ");
        DragonDuel& duel = raid_in_game_vo.duel;
        // Copied, because PlanStrike below overwrites strike_room while the screens still need the
        // room that was hit.
        const int32_t room = raid_in_game_vo.strike_room;
        const bool is_held = duel.Strike(room, raid_in_game_vo.strike_strength);
        if (is_held) game::Show(EVENT_DEFINE::RAID_L3_P3_ATTACK_EFFECT, shields_hold);
        if (duel.blue_current_hp() < 1) {
            game::Show(EVENT_DEFINE::RAID_L3_P3_ATTACK_EFFECT, white_falls);
            const bool is_here = room == raid_in_game_vo.room_index();
            // The end comes 2 * FRAME_RATE frames later. is_here is captured by value, since by
            // then strike_room already names the next target.
            DelayFrameManager::Instance().AddAction(now + 2 * BATTLE_DEFINE::FRAME_RATE, [is_here] {
                RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(false, is_here);
            });
        }
        ShowShields(room);
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_WHITE_HP, duel.blue_current_hp());
        // The interval is counted in turns: with turns of 100 frames and an interval of 2, the
        // next strike comes 200 frames from now.
        PlanStrike(now, now + turn_length_ * raid_in_game_vo.IntArg(phase_3_2_black_drogan_attack_interval));
        ShowStrike();
    }

    // Screens.

    void Show() const override {
        // Sends the whole picture again from the stored state, for screens that didn't see the
        // single events.
        raid_in_game_vo.ShowStep();
        ShowDuel(false);
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_WHITE_HP, raid_in_game_vo.duel.blue_current_hp());
        ShowStrike();
        for (int32_t room = 0; room < rooms; ++room) ShowShields(room);
        // Before the first turn there is neither a health to show nor a room whose turn it is.
        if (make_enemy_time_ == 0) return;
        for (int32_t room = 0; room < rooms; ++room) {
            game::Show(EVENT_DEFINE::RAID_L3_P3_CREATE_HP, room, total_hp_);
            game::Show(EVENT_DEFINE::RAID_L3_P3_UDPATE_HP, room, dragons_[static_cast<size_t>(room)]);
        }
        ShowTurn();
        // Unlike the equality in Update, this covers the whole time from the tip to the strike, so
        // a screen that opens in between gets it too.
        if (TimeUtils::GetCurrentTimeIndex() > black_attack_time_index_ - turn_length_ - warning)
            ShowWarning();
        if (const auto own = RaidGameDataInBattleManager::Instance().GetVo<RaidLevel3Phase3VO>())
            own->ShowShieldMove();
    }
    void ShowDuel(bool has_hit) const {
        const DragonDuel& duel = raid_in_game_vo.duel;
        game::Show(EVENT_DEFINE::RAID_L3_P3_UDPATE_BLACK_HP, duel.black_current_hp(), has_hit);
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_CHARGE, duel.current_charge(), has_hit);
    }
    void ShowTurn() const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_ROOM_STATE, make_enemy_room_index_,
                   make_enemy_time_index_);
    }
    void ShowShields(int32_t room) const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_UDPATE_SHIELD_STATE, room, raid_in_game_vo.duel.ShieldsOf(room));
    }
    void ShowStrike() const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_ATTACK_TIME_IDNEX, raid_in_game_vo.strike_room.Get(),
                   black_attack_time_index_);
    }
    void ShowWarning() const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_ATTACK_TIP, raid_in_game_vo.strike_room.Get(),
                   raid_in_game_vo.strike_strength.Get());
    }

    // Strike room and strength are missing here because the VO adds them to its own digest.
    void AddTo(StateDigest& digest) const override {
        digest.AddAll(make_enemy_time_index_, make_enemy_time_, black_attack_time_index_, total_hp_);
    }

    // How a strike ends, for RAID_L3_P3_ATTACK_EFFECT.
    static constexpr int32_t white_falls = 0, black_falls = 1, shields_hold = 2;
    // It is added to the first strike's frame and taken off again for the tip. With turns of 100
    // frames entered at frame 1000, the strike falls at 1310 and its tip at 1200, two turns after
    // the start.
    static constexpr int32_t warning = 10;  // frames, beside a turn

    int32_t turn_length_ = 0;
    int32_t make_enemy_time_index_ = 0;  // frame of the next turn
    int32_t make_enemy_time_ = 0;        // turns so far
    // The room whose turn it is, -1 before the first turn.
    int32_t make_enemy_room_index_ = -1;
    // The frame of the next planned strike.
    int32_t black_attack_time_index_ = 0;
    std::array<BigInt, rooms> dragons_;  // health of the rooms' bosses
    BigInt total_hp_;
};

// The finale, in rounds.
class RaidSyncStateL3P34 : public RaidStateOf<RaidSyncL3P3VO> {
    using RaidStateOf::RaidStateOf;

    // The total is what the dragon began the round with, so it can differ from an even share when
    // health was carried over.
    struct DroganVO {
        BigInt drogan_total_hp, drogan_current_hp;
    };

    void OnEnter() override {
        // At least one round, as OfRound divides by this number.
        total_rounds_ = std::max(raid_in_game_vo.IntArg(phase_3_3_phase_time), 1);
        drogan_hp_ = raid_in_game_vo.Arg(phase_3_3_black_drogan_hp);
        // Has to be 0 before Begin, which hands it on as the round's index and then raises it.
        phase_index_ = 0;
        Begin(TimeUtils::GetCurrentTimeIndex(), OfRound());
        Hear(EVENT_DEFINE::L3_P3_BOSS_DEAD, engine::Bind<&RaidSyncStateL3P34::BossDead>(this));
        Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP, engine::Bind<&RaidSyncStateL3P34::UpdateHp>(this));
        Hear(EVENT_DEFINE::L1_L3_ADD_PHASE_3_BOSS_CLONE_HP,
             engine::Bind<&RaidSyncStateL3P34::AddClone>(this));
        // Bound straight to the board, past this state: Update notices the change and redraws.
        Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP,
             engine::Bind<&CloneBoard::Lower>(&raid_in_game_vo.clones));
        Hear(EVENT_DEFINE::CLONE_BOSS_DEAD, engine::Bind<&RaidSyncStateL3P34::CloneBossDead>(this));
        Hear(EVENT_DEFINE::RAID_UPDATE_NEED_CHANGE_DRAGON_COLOR_PLAYERS,
             engine::Bind<&RaidSyncStateL3P34::ChangeColor>(this));
    }
    // With 1000 health over 4 rounds, each round brings 250.
    BigInt OfRound() const { return drogan_hp_ / total_rounds_; }

    void Begin(int32_t now, const BigInt& hp) {
        // The roles depend on the frame alone, so rooms that begin a round on the same frame share
        // them out alike. Each client then makes only what falls to its own room: the dragon, or
        // clones of kind 1 or 2.
        make_enemy_room_index_ = RolesAt(now);
        const auto [dragon, summoner, brewer] = make_enemy_room_index_;
        engine::LogInfo("MakeEnemy ======= 房间", dragon, "出龙========房间", summoner, "出召唤========房间",
                        brewer, "出药瓶怪");
        drogan_ = {.drogan_total_hp = hp, .drogan_current_hp = hp};
        raid_in_game_vo.dragon_room = dragon;
        // The store is emptied here and the players' colours are cleared below, so no colour is
        // carried into a new round.
        raid_in_game_vo.dragon_colors = 0;
        raid_in_game_vo.clones.Clear();

        RaidGameDataInBattleManager& own = RaidGameDataInBattleManager::Instance();
        const int32_t room = raid_in_game_vo.room_index();
        if (room == dragon) own.MakeL3P33Boss(phase_index_, hp);
        if (room == summoner) own.MakeBossClone(phase_index_, 1);
        if (room == brewer) own.MakeBossClone(phase_index_, 2);
        own.SetAllPlayerColorNone();

        ++phase_index_;
        const int32_t length = raid_in_game_vo.IntArg(phase_3_3_kill_boss_limit_time) +
                               raid_in_game_vo.IntArg(phase_3_3_rest_limit_time);
        next_phase_time_index_ = now + length;
        // The running round counts in full, hence the + 1. With rounds of 100 frames and 4 of
        // them, the first begins at 1000 and gives 1000 + 100 * 4 = 1400; the second begins at
        // 1100 and gives 1100 + 100 * 3 = 1400 again.
        raid_in_game_vo.end_of_finale = now + length * (total_rounds_ - phase_index_ + 1);
    }

    void Update() override {
        // Hits on clones redraw nothing themselves; asking the board once per update draws several
        // of them together.
        if (raid_in_game_vo.clones.TakeChange()) ShowClones();
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        if (now < next_phase_time_index_) return;
        // Time has run out in the last round, which loses the game. A win comes only from
        // BossDead.
        if (phase_index_ >= total_rounds_) {
            RaidGameDataInBattleManager::Instance().SetTimeUp();
            return RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(false, true);
        }
        // What is left of it comes back, and some more.
        BigInt hp = OfRound();
        // Say a share is 250 and the surplus 50. With 100 left of 250, min(150, 250) comes back
        // and the next round starts at 400; with 230 left the cap holds it to 250, which makes
        // 500. A beaten dragon adds nothing, and the round starts at 250.
        if (drogan_.drogan_current_hp > 0) {
            const BigInt more = raid_in_game_vo.Arg(phase_3_3_false_add_black_drogan_hp);
            hp += std::min(drogan_.drogan_current_hp + more, drogan_.drogan_total_hp);
        }
        Begin(now, hp);
        ShowRound();
    }

    // Only the dragon's room may report, and only a lower value counts, so a report that comes
    // late or twice within a round can't heal the dragon.
    void UpdateHp(int32_t room, const BigInt& hp) {
        if (room != raid_in_game_vo.dragon_room || hp >= drogan_.drogan_current_hp) return;
        drogan_.drogan_current_hp = hp;
        ShowHp();
    }
    // The vote has no part in the finale. A dragon beaten early doesn't cut the round short: its
    // health goes to 0, so Update carries nothing over, and the next round comes at its usual
    // frame.
    void BossDead(int32_t room, int32_t) {
        if (room != raid_in_game_vo.dragon_room) return;
        UpdateHp(room, 0);
        // Begin has already counted the running round, so equality means the last one: with 4
        // rounds, only a kill in the fourth wins.
        if (phase_index_ == total_rounds_)
            RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(true, true);
    }
    // A slow client may still announce one that has fallen.
    void AddClone(const P3EnemyVO& clone) {
        CloneBoard& clones = raid_in_game_vo.clones;
        // A repeated announcement leaves a known clone alone, with the health it has been lowered
        // to.
        if (!clones.Find(clone.room_index, clone.smid)) clones.Add(clone);
    }
    // A death is a lowering to 0 and takes the same path as damage, redraw included.
    void CloneBossDead(int32_t room, int32_t smid) { raid_in_game_vo.clones.Lower(room, smid, 0); }

    // Whoever holds the colour hands it in, for somebody who fights the dragon.
    void ChangeColor(int32_t session_id, int32_t value) {
        // With one colour in the store and two players asking, the first turns BLACK and the
        // second finds 0 and goes without. Whether the player may hand in or take at all isn't
        // checked here; HoldsWhatHePasses does that.
        tolvi::Cell<int32_t>& store = raid_in_game_vo.dragon_colors;
        RaidGameDataInBattleManager& own = RaidGameDataInBattleManager::Instance();
        if (value >= 1) {
            store += 1;
            own.SetPlayerColor(session_id, RaidPlayerColor::NONE);
        } else if (store >= 1) {
            store -= 1;
            own.SetPlayerColor(session_id, RaidPlayerColor::BLACK);
        }
        ShowStore();
    }

    // Screens.

    void Show() const override {
        raid_in_game_vo.ShowStep();
        game::Show(EVENT_DEFINE::RAID_L3_P3_CREATE_BOSS_HP, drogan_hp_);
        ShowHp();
        ShowRound();
        ShowClones();
    }
    void ShowRound() const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_3_UPDATE_PHASE,
                   std::vector(make_enemy_room_index_.begin(), make_enemy_room_index_.end()));
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_NEXT_PHASE_TIME_INDEX, next_phase_time_index_);
        ShowStore();
    }
    void ShowStore() const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_DISPEL, raid_in_game_vo.dragon_colors.Get());
    }
    // Of all rounds.
    void ShowHp() const {
        // Full shares of the rounds to come, plus what is left of this one. With 1000 over 4
        // rounds and 100 left in the second, that is 250 * 2 + 100 = 600 of 1000.
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_BOSS_HP,
                   OfRound() * (total_rounds_ - phase_index_) + drogan_.drogan_current_hp, drogan_hp_);
    }
    void ShowClones() const {
        struct Health {
            BigInt current, total;
        };
        // A room without clones gets no entry here, and so no event.
        std::map<int32_t, Health> sums;  // by room
        for (const P3EnemyVO& clone : raid_in_game_vo.clones.All()) {
            sums[clone.room_index].current += clone.current_hp;
            sums[clone.room_index].total += clone.total_hp;
        }
        for (const auto& [room, health] : sums)
            game::Show(EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP, room, health.current, health.total);
    }

    void OnExit() override {
        // The value -1 also stops PassColor, so robots trade no colours outside the finale.
        raid_in_game_vo.dragon_room = -1;
        raid_in_game_vo.dragon_colors = 0;
        raid_in_game_vo.clones.Clear();
    }

    void AddTo(StateDigest& digest) const override {
        digest.AddAll(phase_index_, next_phase_time_index_, drogan_.drogan_total_hp,
                      drogan_.drogan_current_hp);
    }

    BigInt drogan_hp_;  // over all rounds
    int32_t total_rounds_ = 1;
    int32_t phase_index_ = 0;            // rounds that have begun
    int32_t next_phase_time_index_ = 0;  // frame
    std::array<int32_t, rooms> make_enemy_room_index_{};
    DroganVO drogan_;  // of this round
};

void RaidSyncL3P3VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    // One idle state serves both pauses; SwitchState gives it a different wait for each.
    Register<RaidSyncStateL3P3Idle>(STATE_RAID_L_3_P_3_IDLE);
    Register<RaidSyncStateL3P32>(STATE_RAID_L_3_P_3_2);
    Register<RaidSyncStateL3P34>(STATE_RAID_L_3_P_3_4);
}

void RaidSyncL3P3VO::SwitchState() {
    // The index wraps round: with {12, 13, 14, 15}, index 2 is the second pause and index 4 starts
    // again at 12. An empty list or an unknown kind leaves the state as it is.
    const std::vector<int32_t>& kinds = phaseBattleVO().phase_state;
    if (kinds.empty()) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    switch (kinds[static_cast<size_t>(phase_3_index()) % kinds.size()]) {
        case 12:
            return SetState(STATE_RAID_L_3_P_3_IDLE, {now + IntArg(phase_3_1_over_time_index)});
        case 13:
            return SetState(STATE_RAID_L_3_P_3_2);
        case 14:
            return SetState(STATE_RAID_L_3_P_3_IDLE, {now + IntArg(phase_3_2to3_interval_time_index)});
        case 15:
            return SetState(STATE_RAID_L_3_P_3_4);
        default:
            return;
    }
}

// Robots.

// A room that will be struck wants its shields; the others charge.
void ChooseShield(RaidRobots& robots, const RaidSyncL3P3VO& raid, const RaidLevel3Phase3VO& room) {
    // Robots stay silent unless the vote is open, the strike is meant for their room and its
    // shields fall short. With strength 2 and 1 shield they vote; with 2 shields they don't.
    const bool is_next = raid.strike_room == robots.room_index;
    if (!room.has_shield_vote || !is_next) return;
    if (raid.duel.ShieldsOf(robots.room_index) >= raid.strike_strength) return;
    // Taken once, so that all robots in the loop are measured by the same list; those already in
    // it aren't asked again.
    const auto choosers = room.shield_player_list.Get();
    const int32_t length = room.IntArg(phase_3_2_choose_limit_time);
    for (const int32_t robot : robots.session_ids) {
        if (!choosers->contains(robot)) robots.Do(robot, command::raid_set_choose_shield(), length);
    }
}

// A room with more shields than it needs sends one to the room that is struck next.
void SendShield(RaidRobots& robots, const RaidSyncL3P3VO& raid, const RaidLevel3Phase3VO& room) {
    // This takes several calls. While no exchange is running, the first robot alone opens one,
    // once the waiting time is over; on later calls each robot that hasn't chosen yet names the
    // target. The wish ends as soon as the target has shields enough for the planned strength, or
    // the black dragon is down.
    const int32_t target = raid.strike_room, own = raid.duel.ShieldsOf(robots.room_index);
    const bool is_needed = target != robots.room_index && own > 0 && raid.duel.black_current_hp() > 0 &&
                           raid.duel.ShieldsOf(target) < raid.strike_strength;
    if (!is_needed || robots.session_ids.empty()) return;
    if (room.change_shield_over_time_index() == -1) {
        if (robots.frame >= room.can_change_shield_time_index())
            robots.Do(robots.session_ids[0], command::raid_start_change_shield());
        return;
    }
    const RaidLevel3Phase3VO::Choices choices = room.change_shield_list();
    const int32_t length = room.IntArg(phase_3_3_change_shield_choose_time);
    for (const int32_t robot : robots.session_ids) {
        if (!choices.contains(robot)) robots.Do(robot, command::raid_change_shield(target), length);
    }
}

// Ids without a raid player aren't counted, so no colour is kept back for them.
int32_t PeopleWithoutColor(const RaidRobots& robots) {
    return static_cast<int32_t>(std::ranges::count_if(robots.People(), [](int32_t session_id) {
        const auto* player = dynamic_cast<RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
        return player && player->player_color != RaidPlayerColor::BLACK;
    }));
}

// The colour goes to those who fight the dragon. One is left for each person, but not for ever.
void PassColor(RaidRobots& robots, const RaidSyncL3P3VO& raid) {
    // Robots hand in on any frame but take only on multiples of pause. At a rate of 10 these are
    // frames 30, 60 and 90: at 30 and 60 one colour per person without one stays behind, so 2 in
    // the store and 1 such person leave 1 for robots, while at 90 they may take both.
    constexpr int32_t pause = 3 * BATTLE_DEFINE::FRAME_RATE, patience = 3 * pause;
    if (raid.dragon_room == -1) return;
    const bool fights_dragon = raid.dragon_room == robots.room_index;
    int32_t store = robots.frame % pause == 0 ? raid.dragon_colors.Get() : 0;
    if (robots.frame % patience != 0) store -= PeopleWithoutColor(robots);
    for (const int32_t robot : robots.session_ids) {
        const auto* player = dynamic_cast<RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(robot));
        if (!player) continue;
        const bool has_color = player->player_color == RaidPlayerColor::BLACK;
        if (has_color && !fights_dragon)
            robots.Tell(robot, SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR, {1});
        if (!has_color && fights_dragon && store > 0) {
            // The shared cell doesn't move within this loop, so a local count keeps robots from
            // asking for more than there is.
            --store;
            robots.Tell(robot, SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR, {-1});
        }
    }
}

// Does nothing unless both the shared part and the room's own part belong to this phase. The three
// helpers are called in every step and sort out by their own conditions whether it is their time.
void AnswerShields(RaidRobots& robots) {
    const auto raid =
        std::dynamic_pointer_cast<const RaidSyncL3P3VO>(RaidSyncMeaasgeManager::Instance().Now());
    const auto room = RaidGameDataInBattleManager::Instance().GetVo<RaidLevel3Phase3VO>();
    if (!raid || !room) return;
    ChooseShield(robots, *raid, *room);
    SendShield(robots, *raid, *room);
    PassColor(robots, *raid);
}

// Nobody hands in a colour that he doesn't hold, or takes a second one.
bool HoldsWhatHePasses(RaidMsg& message) {
    // Other types pass at once. For a colour, value 1 needs a player who holds one and -1 needs a
    // player whose colour is NONE; any other pairing is refused, as is an id without a raid
    // player.
    if (message.type != SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR) return true;
    const auto* player =
        dynamic_cast<const RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(message.session_id));
    const bool hands_in = message.Int() >= 1;
    return player && !message.IsBroken() && hands_in == (player->player_color != RaidPlayerColor::NONE);
}

// Both fighting states listen for the boss's death and health, the clone and colour events matter
// only to the finale, and a shield change only to the turns. The idle state listens for none of
// them.
constexpr RaidRoute RaidL3P3SyncManager[] = {
    {SyncMeaasgeType::Clone_Boss_Dead, room_tells<EVENT_DEFINE::CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, tells<EVENT_DEFINE::L1_L3_ADD_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Phase_3_Boss_Dead, room_tells<EVENT_DEFINE::L3_P3_BOSS_DEAD>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_HP, room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP>},
    {SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR,
     player_tells<EVENT_DEFINE::RAID_UPDATE_NEED_CHANGE_DRAGON_COLOR_PLAYERS>},
    {SyncMeaasgeType::Level_3_Phase_3_Change_Chield, room_tells<EVENT_DEFINE::RAID_SYNC_CHANGE_SHIELD>}};

// Ties the room's own VO and the shared one to the same phase, the pair that AnswerShields looks
// up.
constexpr RaidPhase shields_rows[] = {{.level = 3,
                                       .phase = 2,
                                       .routes = RaidL3P3SyncManager,
                                       .battle = make_raid_vo<RaidLevel3Phase3VO>,
                                       .sync = make_raid_sync_vo<RaidSyncL3P3VO>,
                                       .answer = AnswerShields,
                                       .confirms = HoldsWhatHePasses}};

}  // namespace

namespace raid_phases {
// A const at namespace scope is local to its file by default; extern makes this one visible to
// others, while the rows themselves stay private.
extern const RaidPhaseRows shields = shields_rows;
}

}  // namespace game
