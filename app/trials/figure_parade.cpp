/*
 * Puts every known figure into rows of 13 and has all of them play the same clip at the same time.
 * The ground is a battle map built in code rather than read from a file, and BattleStage draws it.
 * FigureParade enters the stage when it's created. On each step it updates the stage, moves its
 * own clock on and shows each figure again with a place, a clip and a time. It clears the stage
 * when it's destroyed, since the stage is shared.
 */
#include "app/trials/figure_parade.h"

#include <iterator>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/units/figure_shapes.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

namespace {

using engine::Vec3;

constexpr int in_a_row = 13;
constexpr int rows = 5;
constexpr float between_rows = 2.9f;
constexpr float seconds_a_clip = 2;

// Centres the parade on the origin: columns 0 to 12 run from x = -10.5 to 10.5, and row 0 lies
// farthest along z at 5.8, row 4 at -5.8.
Vec3 PlaceIn(int row, int column) {
    return {static_cast<float>(column - in_a_row / 2) * 1.75f, 0,
            (static_cast<float>(rows / 2) - static_cast<float>(row)) * between_rows};
}

// A way along each row keeps the trees away.
std::shared_ptr<const BattleMap> ParadeGround() {
    BattleMap map;
    tolvi::OrderedMap<std::string, int32_t> names;
    // One header for each row comes first and the points are appended behind them, so the size of
    // the table is where the next way begins: 5 for row 0, then 5 + 2470 = 2475 for row 1.
    std::vector<engine::FixedVec3> table(rows);  // begins with where each way begins, and how long it is
    const engine::Fixed step = engine::Fixed::Of("0.01");
    constexpr int32_t points = in_a_row * 190;
    DoorGroupData& doors = map.door_group.Add();
    for (int32_t row = 0; row < rows; ++row) {
        const std::string name = std::to_string(row);
        names[name] = row;
        table[static_cast<size_t>(row)] = {static_cast<int32_t>(table.size()), points, rows};
        // The same z as in PlaceIn, in fixed point: the 2 is rows / 2 and the 2.9 is between_rows,
        // so these change together. With 2470 steps of 0.01 from -13 the way ends near 11.7,
        // beyond the last column.
        engine::FixedVec3 at{-in_a_row, 0, engine::Fixed(2 - row) * engine::Fixed::Of("2.9")};
        for (int32_t i = 0; i < points; ++i, at.x += step) table.push_back(at);
        MakeEnemyDoorData& door = doors.doors.Add();
        door.loopPaths_names.push_back(name);
        door.start_pos_x = -100;
    }
    map.paths = MapPaths(std::move(table), names);
    return std::make_shared<const BattleMap>(std::move(map));
}

class FigureParade final : public engine::Component {
  public:
    void OnCreate() override {
        Component::OnCreate();
        BattleStage::Instance().Enter({.battle = {.map = ParadeGround()}});
    }
    // All figures do the same, one clip after the other.
    void OnStep() override {
        Component::OnStep();
        BattleStage::Instance().Update();
        seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
        // Whole clips played so far. After 5 seconds the turn is 2, which is Attack, and the clip
        // is 1 second in; after 12 seconds the six clips begin again with Idle.
        const auto turn = static_cast<int>(seconds_ / seconds_a_clip);
        constexpr Clip clips[] = {Clip::Idle, Clip::Move, Clip::Attack, Clip::Cast, Clip::Dizzy, Clip::Death};
        UnitFigures& figures = UnitFigures::Instance();
        int place = 0;
        for (const std::string_view key : KnownFigures()) {
            figures.Show({.figure = figures.Find(key),
                          .place = PlaceIn(place / in_a_row, place % in_a_row),
                          .clip = clips[static_cast<size_t>(turn) % std::size(clips)],
                          .seconds = seconds_ - static_cast<float>(turn) * seconds_a_clip});
            ++place;
        }
    }
    void OnDestroy() override {
        BattleStage::Instance().Clear();
        Component::OnDestroy();
    }

  private:
    float seconds_ = 0;
};

}  // namespace

void BuildFigureParade(engine::Scene&) {
    engine::SceneObject::Make("figure parade").Add<FigureParade>();
}

}  // namespace game
