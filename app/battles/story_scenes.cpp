/*
 * Ties the dialogue of a story battle to the battle's events. The constructor prepares
 * StoryDialogueManager and subscribes; the camera's readiness starts the dialogue, and Update
 * drives it with the time of each frame. Requests of the dialogue for voices, animations and
 * landscape are served here, and the last two are answered with a finish event. The end of the
 * battle may load more landscape ahead, and the destructor clears the dialogue again.
 */
#include "app/battles/story_scenes.h"

#include "app/game.h"
#include "app/scenes/sub_scenes.h"
#include "app/services/sound_manager.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/records/tutorial.h"
#include "engine/core/log.h"
#include "engine/scene/runtime.h"
#include "ui/battle/field/camera_events.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/story/story_dialogue_ui.h"
#include "ui/story/story_next_level_ui.h"

namespace game {

using engine::Bind;
using engine::Runtime;

// The dialogue is set up for this level and session before the listeners are added, so the event
// that starts it finds it prepared.
StoryScenes::StoryScenes(int32_t battle_level) : battle_level_(battle_level) {
    StoryDialogueManager::Instance().Init(battle_level, BattleUserDBManager::Instance().current_session_id);
    if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance()) canvas->storyDialogueUI.SetActive(true);
    // The field of a level that goes on from another one was hidden.
    if (const auto* canvas = StoryBattleSceneCanvasUI::Instance()) canvas->bg_animation->Part();
    using namespace EVENT_DEFINE;
    Listen(CAMERA_INIT_FINISH, engine::Callback<void()>([] { STORYDIALOGUE_STARTRUN.Raise(); }));
    Listen(STORYDIALOGUE_PLAYSOUND, Bind<&StoryScenes::PlayVoice>());
    // Nothing moves there by itself: the dialogue goes on at once.
    Listen(STORYDIALOGUE_PLAY_ANIMATION,
           engine::Callback<void(std::string, bool)>(
               [](const std::string&, bool) { STORYDIALOGUE_ANIMATION_FINISH.Raise(0); }));
    Listen(STORYDIALOGUE_ADDSCENE, Bind<&StoryScenes::StoryLoadSubScene>(this));
    // This event has two listeners: one loads ahead, the other clears the screen.
    Listen(STORYDIALOGUE_BATTLE_FINISH, Bind<&StoryScenes::PreLoadSubScene>(this));
    // It tells what this level will bring, and would cover what is said and shown now.
    Listen(STORYDIALOGUE_BATTLE_FINISH, engine::Callback<void(int32_t)>([](int32_t) {
               if (const auto* canvas = StoryBattleSceneCanvasUI::Instance())
                   canvas->storyNextRewardUI.SetActive(false);
           }));
}

StoryScenes::~StoryScenes() {
    StoryDialogueManager::Instance().Clear();
    // The canvas may be missing at this point, as in the constructor; clearing the dialogue
    // doesn't depend on it.
    if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance()) canvas->storyDialogueUI.SetActive(false);
}

void StoryScenes::Update() {
    StoryDialogueManager::Instance().FrameUpdate(static_cast<float>(Runtime::Current().Clock().delta));
}

void StoryScenes::PlayVoice(const std::string& command) {
    const auto* sound = StoryDialogueConfigManager::Instance().GetPlaySoundDataByID(command);
    // A command without a row plays nothing and leaves the current voice alone. With a row, that
    // voice is stopped first, so that two don't speak at once.
    if (!sound) return;
    SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    SoundManager::Instance().PlaySound(sound->sound_index);
}

// ---- the landscape

void StoryScenes::StoryLoadSubScene(const std::string& name) {
    // Without an operation to wait for, the finish is raised at once; otherwise Await raises it
    // later. One of the two has to happen, since the dialogue is told of the scene by this event.
    if (const auto scene = SubScenes::Instance().Load(name)) {
        Game::Instance()->StartRoutine(Await(name, scene));
    } else {
        EVENT_DEFINE::STORYDIALOGUE_ADDSCENE_FINISH.Raise(name);
    }
}

// The dialogue goes on also without it.
engine::Routine StoryScenes::Await(std::string name, std::shared_ptr<engine::Operation> scene) {
    // The routine is static and takes its arguments by value, because it runs on after the caller
    // has returned and uses nothing of the StoryScenes object. A failed load is only logged, and
    // the pause and the finish event follow all the same.
    constexpr double shown_for = 3;  // seconds, until somebody speaks again
    co_await Finished(scene);
    if (!scene->Succeeded()) engine::LogWarning("a battle without its ", name, ": ", scene->Problem());
    co_await engine::Seconds(shown_for);
    EVENT_DEFINE::STORYDIALOGUE_ADDSCENE_FINISH.Raise(name);
}

// The next level will need more of it.
void StoryScenes::PreLoadSubScene(int32_t exit) {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO(battle_level_);
    // Only a victory leads on, and the story's last level has nothing after it.
    const bool goes_on = exit == static_cast<int32_t>(ExitGameType::Win) &&
                         battle_level_ != StoryDBManager::Instance().GetStoryMaxLevel();
    // The word "empty" in the table stands for no scene. The load is only started; nobody waits
    // for it here.
    if (level && goes_on && level->extra_sub_scene != "empty")
        SubScenes::Instance().Load(level->extra_sub_scene);
}

}  // namespace game
