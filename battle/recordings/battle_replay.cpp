#include "battle/recordings/battle_replay.h"

#include <algorithm>
#include <ctime>
#include <functional>
#include <memory>
#include <utility>

#include "base/async_action_manager.h"
#include "base/fake_random.h"
#include "base/game_event_manager.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "base/serialization/byte_buf.h"
#include "battle/game_state_logic_instance.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/ready_battle.h"
#include "battle/recordings/unit_places.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/maps.h"
#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

template <class Table>
Table ReadTable(const engine::Bytes& file) {
    tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
    Table table;
    table.read(bytes);
    return table;
}

double SecondsOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

class BattleReplay final : public ReplayRun {
  public:
    BattleReplay(const RecordedBattle& battle, const ReplayOptions& options)
        : battle_(battle), options_(options) {}
    ~BattleReplay() override {
        tolvi::DrawGuard::SetTrace({});
        frames_.Stop();
        server_.Stop();
        StatisticsManager::Instance().Clear();
        if (stop_hearing_) stop_hearing_();
    }
    BattleReplay(const BattleReplay&) = delete;
    BattleReplay& operator=(const BattleReplay&) = delete;

    void Enter(const ContentFiles& content) {
        start_ = battle_.Start();
        BeginBattle(start_);
        start_.map = LoadLevel(content);
        tolvi::DrawGuard::SetTrace(
            [this](tolvi::DrawGuard::Source source, int64_t value) { OnDraw(source, value); });
        stop_hearing_ = row_.hear_end([this](const Verdict& verdict) {
            outcome_.result = static_cast<int32_t>(verdict.result);
            outcome_.hp = verdict.hp;
            outcome_.frame = TimeUtils::GetCurrentTimeIndex();
        });
        ReadyBattle();
        EnterBattle();
        if (options_.ticked) {
            // Frames that were played already pass by, so that the next one is the battle's next, too.
            for (int32_t frame = 0; frame < options_.missed_frames; ++frame) server_.MakeFrame();
            while (frames_.IsChaseFrame()) Deliver();
        }
        while (frames_.IsChaseFrame()) Pass();
    }

    bool Step() override {
        if (TimeUtils::GetCurrentTimeIndex() >= battle_.frames) return false;
        if (options_.ticked) {
            Pass();
        } else {
            PlayOn();
        }
        return true;
    }
    void PlayOn() override {
        const int32_t frame = TimeUtils::GetCurrentTimeIndex();
        while (TimeUtils::GetCurrentTimeIndex() == frame) Pass();
    }

    const BattleStart& Start() const override { return start_; }

    BattleOutcome Outcome() override {
        if (battle_.frames % BattleOutcome::check_interval != 0) CheckManagers();
        outcome_.digest = static_cast<int64_t>(logic_->Digest());
        const StatisticsManager& statistics = StatisticsManager::Instance();
        for (const int32_t session_id : statistics.GetPlayerStaisSmids()) {
            const auto player = statistics.GetPlayerStaisVO(session_id);
            outcome_.kills += player->kill_count;
            outcome_.damage += player->damage;
        }
        return outcome_;
    }

  private:
    std::shared_ptr<const BattleMap> LoadLevel(const ContentFiles& content) const {
        BattleConfigManager& config = BattleConfigManager::Instance();
        const BattleConfigVO* level = config.GetBattleConfigVO();
        if (!level) engine::Throw(engine::ErrorKind::KeyNotFound, "the tables have no such battle level");
        config.AddConfigData(ReadTable<BattleSpawnsConfigVO>(
            content(engine::Concat("battle_spawns/", level->spawns_path, ".bytes"))));
        // What enemies do where two sides fight. Each table that is read stays in memory.
        ParallelBehaviorConfigManager& behaviours = ParallelBehaviorConfigManager::Instance();
        if (IsMode(mode_, ModeFamily::versus) && !behaviours.IsInitialized() &&
            !behaviours.Read(content("behavior/pvp.bytes"))) {
            engine::Throw(engine::ErrorKind::Io, "the behaviour of enemies can't be read");
        }
        return std::make_shared<const BattleMap>(
            ReadTable<MapDataConfigVO>(content(engine::Concat("map/", level->map_key, ".bytes"))));
    }

    void ReadyBattle() {
        server_.Init(LocalServerManager::Runs::ByHand);
        server_.InitReplayData(battle_.FramesWithCommands(), battle_.frames);
        server_.SetPause(false);
        std::vector<D2D_SyncFrameAction> played =
            options_.played ? *options_.played : battle_.FramesWithCommands();
        std::erase_if(played, [&](const D2D_SyncFrameAction& frame) {
            return frame.frame_index > options_.missed_frames;
        });
        row_.recorded.ready(battle_.start, played, options_.missed_frames);
        BattleUserDBManager::Instance().game_speed =
            options_.shows_effects ? 1 : BattleUserDBManager::skipping_speed.ToInt();
    }

    void EnterBattle() {
        logic_ = GameStateLogicInstance::Make(mode_);
        if (!logic_) engine::Throw(engine::ErrorKind::Argument, "a recorded battle of an unknown mode");
        logic_->Enter();
        BattleCalls calls = logic_->Calls(start_);
        calls.message_progress = [play = std::move(calls.message_progress)](int32_t frame,
                                                                            BattleCalls::Actions actions) {
            std::ranges::for_each(actions, &UnitPlaces::IntoIds);
            play(frame, actions);
        };
        calls.update = [this] {
            const double begin = options_.ticked ? SecondsOfThisThread() : 0;
            logic_->BattleThreadFrameUpdate();
            if (options_.ticked) options_.ticked(SecondsOfThisThread() - begin);
            CountDraws();
        };
        frames_.InitData(true, server_, BattleUserDBManager::Instance().current_session_id, std::move(calls),
                         options_.ticked ? BattleSyncFrameManager::Runs::OnItsThread
                                         : BattleSyncFrameManager::Runs::ByHand);
    }

    // What clients compare while they play.
    void CountDraws() {
        draws_.AddAll(tolvi::FakeRandom::index(), tolvi::LazyStateMachineGuidUtils::CurrentGuid());
        for (const int32_t count : tolvi::LazyStateMachineGuidUtils::CurrentTypeSave()) draws_.Add(count);
        if (TimeUtils::GetCurrentTimeIndex() % BattleOutcome::check_interval == 0) {
            outcome_.draws.push_back(static_cast<int64_t>(draws_.Value()));
            CheckManagers();
        }
    }
    void CheckManagers() {
        for (const ManagerDigest& manager : logic_->DigestByManager()) {
            outcome_.managers[std::string(manager.name)].push_back(static_cast<int64_t>(manager.digest));
        }
    }
    void OnDraw(tolvi::DrawGuard::Source source, int64_t value) {
        constexpr std::string_view letters =
            "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
        StateDigest digest;
        digest.AddAll(source, value);
        outcome_.drawn += letters[digest.Value() % letters.size()];
        if (!options_.draws) return;
        options_.draws->push_back(
            {TimeUtils::GetCurrentTimeIndex(), GameStateLogicInstance::AtWork(), source, value});
    }

    // What the server, the battle's thread and the main thread do in turn.
    void Pass() {
        // The server starts with the first frame. Those that are played already pass by.
        server_.MakeFrame();
        Deliver();
    }
    void Deliver() {
        server_.MainThreadUpdate([this](const S2C_MessageVO& message) {
            auto frame = message.GetData<D2D_SyncFrameAction>();
            if (options_.joined) options_.joined(frame);
            frames_.AddBattleFrame(std::move(frame));
        });
        if (!options_.ticked) frames_.ProgressFrame(0);
        frames_.MainThreadSync();
        tolvi::AsyncActionManager::Instance().MainThreadUpdate();
        tolvi::GameEventManager::Instance().MainThreadUpdate();
        engine::DeferredFree::Rest();
    }

    const RecordedBattle battle_;
    const ReplayOptions options_;
    const GameMode mode_ = static_cast<GameMode>(battle_.mode);
    const ModeRow& row_ = battle_.Row();
    BattleStart start_;
    BattleSyncFrameManager& frames_ = BattleSyncFrameManager::Instance();
    LocalServerManager& server_ = LocalServerManager::Instance();
    std::unique_ptr<GameStateLogicInstance> logic_;
    std::function<void()> stop_hearing_;
    StateDigest draws_;
    BattleOutcome outcome_;
};

}  // namespace

std::string WhereParted(const RecordedBattle& battle, const BattleOutcome& now,
                        const std::vector<BattleDraw>& draws) {
    const BattleOutcome& before = battle.expected;
    std::string managers;
    for (int32_t check = 0, frame = 0; managers.empty() && frame < battle.frames; ++check) {
        frame = std::min(battle.frames, frame + BattleOutcome::check_interval);
        for (const std::string& name : now.managers.Keys()) {
            const std::vector<int64_t>* recorded = before.managers.Find(name);
            if (!recorded || ItemAt(*recorded, check) == ItemAt(now.managers.At(name), check)) continue;
            managers += managers.empty() ? engine::Concat("parted by frame ", frame, ": ", name)
                                         : engine::Concat(", ", name);
        }
    }
    if (!managers.empty()) managers += '\n';

    const auto [own, recorded] =
        std::mismatch(now.drawn.begin(), now.drawn.end(), before.drawn.begin(), before.drawn.end());
    if (own == now.drawn.end() && recorded == before.drawn.end()) return managers;
    const auto place = static_cast<size_t>(own - now.drawn.begin());
    if (place >= draws.size()) return engine::Concat(managers, "nothing is drawn after draw ", place, '\n');
    const BattleDraw& draw = draws[place];
    const bool is_id = draw.source == tolvi::DrawGuard::Source::Id;
    return engine::Concat(managers, "draw ", place + 1,
                          " is the first that differs: ", is_id ? "id " : "number ", draw.value, " in frame ",
                          draw.frame, ", by ", draw.who.empty() ? "the start" : draw.who, '\n');
}

std::unique_ptr<ReplayRun> ReplayRun::Begin(const RecordedBattle& battle, const ContentFiles& content,
                                            const ReplayOptions& options) {
    auto run = std::make_unique<BattleReplay>(battle, options);
    run->Enter(content);
    return run;
}

BattleOutcome Replay(const RecordedBattle& battle, const ContentFiles& content,
                     const ReplayOptions& options) {
    const std::unique_ptr<ReplayRun> run = ReplayRun::Begin(battle, content, options);
    while (run->Step()) {
    }
    return run->Outcome();
}

}  // namespace game
