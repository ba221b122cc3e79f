#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <string>

#include "base/event.h"
#include "base/singleton.h"
#include "engine/math/random.h"
#include "ui/battle/stage_part.h"

namespace game::EVENT_DEFINE {

EVENT_FAMILY(SHOW_HERO_ALLIANCE_MESSAGE, std::string)  // by the hero who speaks: the key of a text
EVENT(HIDE_HERO_ALLIANCE_MESSAGE)                      // the player wants no talk

}  // namespace game::EVENT_DEFINE

namespace game {

struct AllianceMessage;

// What the player's heroes say in a bubble above them: when they meet, gain a star or kill a boss, and now
// and then. Only one speaks at a time.
class DialogManager final : public StagePart, public tolvi::WorldSingleton<DialogManager> {
  public:
    static constexpr float ANIMATION_TIME = 4;  // seconds from one line to the next
    static constexpr int32_t RANDOM_MIN_TIME = 60, RANDOM_MAX_TIME = 120;

    struct DialogTips {
        int32_t hero_smid = -1;
        std::string content;  // key of a text
    };
    // The hero who speaks now, or the id -1.
    const DialogTips& Speaking() const { return speaking_; }

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    void HeroAllianceMessage(int32_t id, int32_t talk);
    // Adds all lines that a message has for this moment. `hero` is the speaker if it's about him alone.
    void Add(const AllianceMessage& message, int32_t hero);
    void AddMeeting(const AllianceMessage& message);
    void AddAtRandom();

    std::deque<DialogTips> lines_;
    DialogTips speaking_;
    float seconds_spoken_ = 0;
    float pause_ = 0;  // seconds until the next line
    float random_pause_ = 0;
    std::set<int32_t> have_met_;  // skins; they greet nobody twice
    engine::SeededRandom random_{1};
};

}  // namespace game
