#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/handlers/listener.h"
#include "base/singleton.h"
#include "config/records/story_dialogue.h"

namespace game {

// Plays the dialogue of a story battle: the steps of its level, one after the other. A step may wait for a
// wave, an enemy or the end of the battle. Its commands show what somebody says, move the eye or stop the
// battle, and it lasts until the player has read it, or as long as it says. The dialogue hears first how the
// battle has ended, so that it has the last word. Times are frames of the battle. Main thread only:
//
//     StoryDialogueManager::Instance().Init(battle_level, session_id);
//     EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
//     StoryDialogueManager::Instance().FrameUpdate(seconds);  // in every frame of the screen
//     StoryDialogueManager::Instance().Clear();
class StoryDialogueManager : public tolvi::Singleton<StoryDialogueManager>, Listener {
  public:
    void Init(int32_t battle_level, int32_t session_id);
    void FrameUpdate(float seconds);
    void Clear();

    // All that is left runs without waiting for anybody: the battle itself is skipped.
    void SetQuickRun();
    void FinishCurretStep();
    // Empty while no step lasts.
    std::string_view GetCurrentStepFinishType() const;
    // The first one of this type who has come for the player; -1 without one.
    int32_t GetEnemy(int32_t type) const;
    bool HasSteps() const { return !steps_.empty(); }
    bool isQuickRun() const { return play_.is_quick; }
    bool isPassRun() const { return play_.is_passed; }

  private:
    // How far it has come.
    struct Play {
        bool is_quick = false, is_passed = false, is_paused = false;
        size_t next = 0;                          // of the steps
        const StoryDialogueStepVO* on = nullptr;  // the one that lasts
        bool next_may_interrupt = false;          // as it was still to come when that one began
        int32_t next_at = 0;                      // frame
        std::optional<int32_t> ends_at;
        int32_t wave = -1, wave_began = -1;
        std::optional<int32_t> exit;                          // how the battle has ended, until that is told
        std::map<std::string, int32_t, std::less<>> enemies;  // when the first of each kind comes
        std::map<int32_t, int32_t> have_enemy_list;           // units by type
        bool is_clear_enemylist = false;
        float frames_paused = 0;
    };

    void AddSteps(const std::vector<std::string>& ids);
    // Also counts while the dialogue has stopped the battle.
    int32_t Now() const;
    bool IsMet(std::string_view condition) const;
    bool MayBegin(const StoryDialogueStepVO& step) const;
    void StoryDialogueDO();
    void Begin(const StoryDialogueStepVO& step);
    void RunCommand(const std::string& id);
    void EndStep();
    // Once an enemy has been pointed at, only those who come later are newcomers.
    void ForgetPointedAt();
    void Pause(bool is_paused);
    void SuccessStep();
    void TellResult();
    // Ends the step that lasts until this happens.
    void Finish(std::string_view by, std::string_view value = {});

    void TakeWave(int32_t wave);
    void TakeEnemy(const std::string& enemy, int32_t frame);
    void OnBattleFinish(int32_t exit);
    void OnPassRun();

    int32_t session_id_ = 0;
    std::vector<const StoryDialogueStepVO*> steps_;
    Play play_;
};

}  // namespace game
