#pragma once

#include <cstdint>
#include <limits>
#include <memory>

#include "app/battles/battle_end.h"
#include "app/handlers/listener.h"
#include "battle/commands/command_code.h"
#include "battle/loop/battle_start.h"
#include "engine/core/ref.h"
#include "engine/scene/routine.h"

namespace game {

class BattleFate;
class Lessons;
class StoryScenes;
struct BattleMode;
struct LobbyStart;
struct S2C_Lobby_Error;
struct S2C_TowerDirectBattleResult;

// A battle as its player sees it: the picture, the controls over it, and the end, which leads to the
// settlement. One for each battle; what differs between the modes says their BattleMode.
class GameStateRenderInstance : public engine::Referable, private Listener {
  public:
    GameStateRenderInstance(const BattleStart& start, std::shared_ptr<const MapCameraConfigVO> cameras);
    ~GameStateRenderInstance();

    void Update();

    // For the rows: an event that ends the battle, and how to read it.
    template <class... Told>
    void HearEnd(const tolvi::Event<Told...>& event, BattleEnd (*read)(const Told&... told)) {
        Listen(event, engine::Callback<void(Told...)>(
                          [fate = fate_, read](Told... told) { Decide(fate, read(told...)); }));
    }

    // Whoever has drawn heroes chooses first: the battle stands still until he takes one, draws again or
    // leaves.
    void WaitForChoices();

  private:
    // On whichever thread the battle ends.
    static void Decide(const std::shared_ptr<BattleFate>& fate, BattleEnd end);

    void SettleTold(int32_t exit);

    void Leave();
    void LeaveIfSure();
    void Pause(bool is_paused);
    void GoOnAfter(bool (*is_one)(FrameSyncActionType given));
    void HoldFrames();
    void PutLineUp();
    void ShowBroken(std::string_view text, const engine::Callback<void()>& go_on);
    void BattleError();
    void BattleVerifyError(const S2C_MessageVO&);
    void WithdrawBroken();

    // Battles that the lobby hears of.
    static bool HasBegun();
    static int32_t BegunAt();  // frame; now, as long as nobody has begun it
    engine::Routine Begin();
    void TakeId(const S2C_MessageVO& answer);
    void TakeRefusal(const S2C_MessageVO& refusal);
    void SkipBattleExitGame();
    void SkipBattleResult(const S2C_TowerDirectBattleResult& result);

    const BattleMode& mode_;
    const int32_t battle_level_;
    const std::shared_ptr<BattleFate> fate_;
    const LobbyStart* const lobby_;             // null: it begins by itself
    const std::unique_ptr<StoryScenes> story_;  // null where none is told
    std::unique_ptr<Lessons> lessons_;          // null where nobody is taught
    bool is_opening_ = true;                    // nothing lies over the field yet
    bool is_paused_ = false;                    // by one of them, or for a choice
    bool is_away_ = false;
    enum class Lobby { Silent, Asked, Agreed, Refused } answer_ = Lobby::Silent;
    bool is_started_ = false;  // by the player
    int32_t begins_at_ = 0;    // frame, while the player is told how long he has
    int32_t heroes_called_at_ = std::numeric_limits<int32_t>::max();  // frame: those of the last battle
    bool has_reconnected_ = false;
    int64_t routine_ = 0;
};

}  // namespace game
