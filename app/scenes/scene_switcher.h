#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "config/constants/game_mode.h"
#include "config/constants/game_names.h"
#include "engine/core/ref.h"
#include "engine/scene/operation.h"
#include "engine/scene/routine.h"

namespace game {

class Game;
struct BattleEnd;

// Leads from the start to the hall, from there to battles, and back. One switch at a time. A scene that
// cannot be loaded is told to the player, who can try again.
class SceneSwitcher : public engine::Referable {
  public:
    explicit SceneSwitcher(Game& game) : game_(game) {}

    // To the hall, or to the new character of a player who has none. False while another switch waits.
    bool StartSwitchMainScene();
    // To the battle scene that was set, by way of an empty one, where the player waits until
    // UncoverBattle. False for modes that have no battles.
    bool StartSwitchBattleScene(GameMode mode);
    // The same for what is no battle, but a place of its own.
    bool StartSwitchScene(GameScene scene);
    // Ends the battle and goes back to the hall, also by way of the empty one, where the player sees how it
    // went, if that is given. Done once the hall stands; which state follows is up to the caller.
    std::shared_ptr<engine::Operation> LeaveBattle(std::shared_ptr<const BattleEnd> shown = {});
    // Until then the result is seen in front of the hall: by now the same stands there.
    void CloseResult();
    // Once a frame.
    void CheckSwitchScene();

    GameScene current_scene() const { return current_scene_; }
    bool is_switch_scene() const { return is_switch_scene_; }
    // On the way into a battle; and whether its scene is there, behind the loading screen.
    bool IsEnteringBattle() const { return pending_ && pending_->to_battle; }
    bool IsBattleLoaded() const { return pending_ && pending_->loaded; }
    // Tells the loading screen to also count the units of the battle, which are still being loaded.
    void FollowUnits(std::shared_ptr<engine::Operation> units);
    // The battle stands: the next switch may begin.
    void SwitchBattleCompleted();
    // The battle is ready to be seen.
    void UncoverBattle();

    std::string battle_scene_name;  // its address

  private:
    struct SwitchSceneVO {
        bool to_battle = false;
        GameScene scene = GameScene::main_scene;
        int frames = 0;  // still to wait
        bool started = false;
        bool loaded = false;
    };

    void SwitchSceneToMain();
    void PresetHall();
    void HallCompleted();
    void HallMissing();
    void SetMainUIData();
    void EnterHall();
    void SwitchSceneToBattle();
    void PrepareCleanScene();
    void SwitchCleanSceneCompleted();
    void LoadBattleScene();
    void EnterBattle();
    void BattleMissing();
    engine::Routine Leave(std::shared_ptr<const BattleEnd> shown, std::shared_ptr<engine::Operation> left);
    // The loading screen tells how far this is, as that part of the way.
    void Follow(std::shared_ptr<engine::Operation> task, float from, float to);
    void ShowProgress();

    Game& game_;
    std::optional<SwitchSceneVO> pending_;
    GameScene current_scene_ = GameScene::logo_scene;
    GameScene next_battle_scene_ = GameScene::logo_scene;
    bool is_switch_scene_ = false;
    bool is_preset_main_scene_ = false;  // the hall was entered while its scene was still being finished
    bool is_battle_missing_ = false;     // the hall has to tell it
    bool keeps_result_ = false;          // of a battle, until somebody closes it
    bool is_result_left_ = false;        // it's all that is left of the way back
    std::shared_ptr<engine::Operation> task_;
    float task_from_ = 0, task_to_ = 1;  // of the way
    float told_progress_ = 0;
};

}  // namespace game
