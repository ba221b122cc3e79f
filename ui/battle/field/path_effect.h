#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "engine/render/world/material.h"
#include "engine/render/world/mesh.h"
#include "ui/battle/stage_part.h"

namespace game {

// Before the first enemies come, footprints run twice along the way that they will take; once in each battle.
class PathEffect final : public StagePart, public tolvi::WorldSingleton<PathEffect> {
  public:
    size_t PrintCount() const { return prints_.size(); }

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    struct Print {
        engine::Vec3 place;
        engine::Vec3 forward;
        float seconds = 0;
    };

    void EnemyPathEffect(std::string_view level, std::string_view path);
    void ProloguePathEffect(int32_t is_wanted);
    void EnemyPathEffectShow(bool goes_on) { goes_on_ = goes_on; }
    void Tread(engine::Vec3 place);

    std::set<std::string, std::less<>> shown_;
    int32_t path_ = -1;  // the path that is walked; below 0: none
    bool goes_on_ = true;
    float walked_ = 0;  // lengths of the battle
    int passes_left_ = 0;
    engine::Vec3 last_;
    float side_ = 1;
    std::vector<Print> prints_;

    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::Material print_{"Shadow"};
    engine::PropertySet properties_;
};

}  // namespace game
