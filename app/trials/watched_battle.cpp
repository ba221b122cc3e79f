#include "app/trials/watched_battle.h"

#include <algorithm>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "app/battles/level_files.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/recordings/battle_replay.h"
#include "config/constants/battle_define.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/hud/own_player.h"

namespace game {

using engine::Component;
using engine::Concat;

namespace {

class WatchedBattle final : public Component {
  public:
    WatchedBattle(const RecordedBattle& battle, int32_t first_frame)
        : run_(ReplayRun::Begin(battle, LevelFiles(), {.missed_frames = first_frame})) {
        OwnPlayer::Current().acted.Add(engine::Bind<&WatchedBattle::LetGoOn>(this));
    }

    void OnCreate() override {
        Component::OnCreate();
        // Where nobody has signed in, the hall's season is that of the battle.
        std::vector<int32_t>& hall = Store<HeroCollection>().all_hero_list;
        const std::set<int32_t>& season = BattleUserDBManager::Instance().userDB.season_heroes;
        if (hall.empty()) hall.assign(season.begin(), season.end());
        // As on the server, where there are friends to talk with.
        BattleReadyManager::Instance().room_id = BattleUserDBManager::Instance().userDB.lobby_room_id = 1;
        BattleStage::Instance().Enter({.battle = run_->Start(), .cameras = ReadCameras()});
        SoundPlayManager::Instance().PlayBgChannel();
    }
    void OnStep() override {
        Component::OnStep();
        // A slow machine shows all of the battle, only slower.
        due_ = std::min(due_ + engine::Runtime::Current().Clock().delta * BATTLE_DEFINE::FRAME_RATE, 3.0);
        for (; due_ >= 1; --due_) {
            if (!run_->Step() && goes_on_) run_->PlayOn();
        }
        BattleStage::Instance().Update();
    }
    void OnDestroy() override {
        SoundPlayManager::Instance().StopBgMusic();
        BattleStage::Instance().Clear();
        run_.reset();
        Component::OnDestroy();
    }

  private:
    void LetGoOn(FrameSyncActionType) { goes_on_ = true; }
    static std::shared_ptr<const MapCameraConfigVO> ReadCameras() {
        const std::string& map = BattleUserDBManager::Instance().GetMapKey();
        const engine::Bytes file = LevelFiles()(Concat("map/camera", map, ".bytes"));
        tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
        auto cameras = std::make_shared<MapCameraConfigVO>();
        cameras->read(bytes);
        return cameras;
    }

    std::unique_ptr<ReplayRun> run_;
    double due_ = 0;        // frames of the battle
    bool goes_on_ = false;  // behind its recording
};

std::string FileOf(std::string_view name) {
    return Concat(engine::PackagedFolder(), "/battles/", name, ".json");
}

// "tower_busy@1800": its name, and the frame behind it.
std::pair<std::string_view, std::optional<int32_t>> Divide(std::string_view asked) {
    const std::string_view name = asked.substr(0, asked.find('@'));
    if (name == asked) return {name, {}};
    int32_t frame = 0;
    if (!engine::ParseNumber(asked.substr(name.size() + 1), frame))
        engine::Throw(engine::ErrorKind::Argument, Concat("behind the @ stands a frame: ", asked));
    return {name, frame};
}

}  // namespace

void BuildWatchedBattle(engine::Scene& scene) {
    const std::string_view asked = std::string_view(scene.Name()).substr(scene.Name().find('/') + 1);
    const auto [name, frame] = Divide(asked);
    const auto text = engine::ReadTextFile(FileOf(name));
    if (!text) engine::Throw(engine::ErrorKind::Argument, Concat("no recorded battle ", name));
    engine::SceneObject::Make("battle").Add<WatchedBattle>(RecordedBattle::Read(*text), frame.value_or(0));
}

bool HoldBattle(std::string_view asked) {
    const auto [name, frame] = Divide(asked);
    const auto text = engine::ReadTextFile(FileOf(name));
    if (!text) return false;
    const RecordedBattle battle = RecordedBattle::Read(*text);
    constexpr int32_t seen = 30;  // frames, so that everybody is at work
    engine::SceneObject::Make("battle").Add<WatchedBattle>(battle, frame.value_or(battle.frames - seen));
    return true;
}

}  // namespace game
