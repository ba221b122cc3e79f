#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/math/vector.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// A challenge: the player pays to call enemies who drop something, and then has to wait for a while.
class ChallengeButtonUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Sets the kind; 0: gold, 1: alchemy, 2: souls, 3: equipment.
    void InitData(int32_t challenge_type);
    // Whether the player can call the enemies now.
    bool IsChanllenge() const;
    // Locks the button; a press then tells why, by the key of a text, or nothing if that's empty.
    void SetLock(bool is_unlock, std::string_view tips);
    void SetNocd() { next_ = 0; }

    Widget<SceneObject> challenge_gob;  // hidden in waves without it
    Widget<Button> challenge_button;
    Widget<Picture> challenge_icon;
    Widget<Text> name_text;
    Widget<CostView> cost;
    Widget<SceneObject> cd_gob;  // seen while it rests
    Widget<Text> cd_left_text;
    Widget<Picture> lock_obj;
    Widget<SceneObject> challenge_tip_gob;  // seen while it can be called

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void SendChallenge();

    int32_t type_ = -1;
    int32_t next_ = 0;             // frame
    bool waits_for_wave_ = false;  // duels show those that are still to come
    bool is_unlock_challenge_ = true;
    std::string lock_tips_;
};
using EndlessChallengeButtonUI = ChallengeButtonUI;
using SinglePrologueChallengeButtonUI = ChallengeButtonUI;
using AngleAndDemonNormalChallengeButtonItem = ChallengeButtonUI;
using PvpNormalChallengeButtonUI = ChallengeButtonUI;
using MGveChallengeButtonUI = ChallengeButtonUI;

// All challenges that the level has.
class ChallengesUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    // Whether one of them brings equipment.
    static bool BringEquipment();

    Widget<ChallengeButtonUI> gold_challenge, anima_challenge, soul_challenge, equip_challenge;
};

}  // namespace game
