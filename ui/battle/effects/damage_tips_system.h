#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/singleton.h"
#include "battle/combat/attack/damage_tips.h"
#include "engine/math/random.h"
#include "engine/render/text_block.h"
#include "ui/battle/stage_part.h"

namespace game {

struct ShowResourceTipVO;

// The numbers that rise from those who are hit. Hits of one kind on the same one add up within a frame.
class DamageTipsSystem final : public StagePart, public tolvi::WorldSingleton<DamageTipsSystem> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

    // Shows a loss of something that isn't a unit.
    void ShowDamageTipLabel(int32_t hp, engine::Vec3 place);

  private:
    struct Tip {
        engine::Vec3 place;
        std::string text;
        int look;  // a row of the source file
        bool is_critical = false;
        float aside = 0;  // points, at its end
        float shown = 0;  // seconds
    };
    void OnDamageTip(const DamageTips& hit);
    void ShowResourceTipLabel(const ShowResourceTipVO& gold);
    void ShowWaiting(const StageFrame& frame);
    void Show(const StageFrame& frame, Tip tip);
    void DrawTip(const StageFrame& frame, const Tip& tip);

    // Keys of the characters that are laid out already: once for each look, not with each number.
    struct CharacterLook {
        int look;
        int size;  // pixels
        bool is_edge;

        auto operator<=>(const CharacterLook&) const = default;
    };
    const engine::TextBlock& Character(std::string_view character, const CharacterLook& look);
    template <typename Call>
    void ForEachCharacter(const Tip& tip, const CharacterLook& look, const Call& call);

    std::vector<DamageTips> waiting_;  // for the next frame
    std::vector<Tip> coming_;          // the same, for numbers that aren't hits
    std::vector<Tip> tips_;
    std::map<std::pair<CharacterLook, std::string>, engine::TextBlock> characters_;
    engine::SeededRandom random_{1};
    float point_ = 0;  // for which they were laid out
};

}  // namespace game
