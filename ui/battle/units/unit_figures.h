#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/stage_part.h"
#include "ui/battle/units/gpu_skinning_animation.h"

namespace game {

// A figure as it is drawn in this frame.
struct ShownFigure {
    int figure = 0;  // of UnitFigures::Find
    engine::Vec3 place;
    engine::Vec3 forward = {0, 0, -1};
    float size = 1;
    float shadow_size = 1;
    Clip clip = Clip::Idle;
    float seconds = 0;  // since the clip began; faster or slower clips count them so
    bool is_black = false;
    bool is_somebody = false;  // heroes, bosses: in full detail before all others
    engine::Color tint = {};
};

// Draws everybody on the field: enemies, summons, heroes, pets, souls. Nobody keeps an object for a figure;
// whoever has one says in each frame where it is.
//
//     figure_ = UnitFigures::Instance().Find("enemy/moss");
//     UnitFigures::Instance().Show({.figure = figure_, .place = place, .clip = Clip::Move, .seconds = 0.3f});
//
// A model is made of its key alone, so it looks the same everywhere. The nearest ones are drawn in most
// detail, and all with less when there are thousands.
class UnitFigures final : public StagePart, public tolvi::WorldSingleton<UnitFigures> {
  public:
    UnitFigures();

    // Makes the figure at the first call, which takes a fraction of a millisecond, and keeps it: nobody has
    // to load figures.
    int Find(std::string_view key);
    float Height(int figure) const { return figures_[figure].height; }  // at size 1

    void Show(const ShownFigure& shown) { shown_.push_back(shown); }

    void Draw(const StageFrame& frame) override;
    // Draws only these figures, in a picture of their own.
    void Draw(const StageFrame& frame, std::vector<ShownFigure> shown);
    void Clear() override { shown_.clear(); }

  private:
    // Levels of detail, the finest first.
    static constexpr size_t level_count = 3;
    struct Level {
        std::unique_ptr<engine::Mesh> mesh;
        size_t corners;
        std::vector<engine::DrawQueue::Instance> crowd;  // of this frame
    };
    struct Figure {
        std::array<Level, level_count> levels;
        float height;  // metres
    };
    struct Candidate {
        float nearness;  // how large it is in the picture, or that it's somebody
        uint32_t shown;
        uint32_t level;
    };

    void ListVisible(const StageFrame& frame);
    void ShareOutDetail();
    void Place(const ShownFigure& shown, size_t level, bool has_shadow);

    std::map<std::string, int, std::less<>> by_key_;
    std::vector<Figure> figures_;
    std::vector<ShownFigure> shown_;
    std::vector<Candidate> visible_;

    GPUSkinningAnimation motion_;
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::Material skin_{"Figure"};
    engine::Material stiff_{"Faceted"};  // for who is far away
    engine::Material shadow_{"Shadow"};
    std::vector<engine::DrawQueue::Instance> shadows_;  // of this frame
};

}  // namespace game
