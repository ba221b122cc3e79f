#pragma once

#include "engine/scene/component.h"
#include "engine/ui/area.h"

namespace engine {

struct Margins {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
};

// Puts the visible children of its object in order, from the upper left corner. Disabled, it leaves them
// where they are. With Area::SetFit its object becomes as large as they need.
class LayoutGroup : public Component, public Measured {
  public:
    Margins padding;
    float spacing = 8;

    // The canvas does so whenever something has changed; call it to know the places at once.
    virtual void Arrange() = 0;

  protected:
    std::vector<Area*> VisibleChildren() const;
    // From the upper left corner of the group.
    static void Place(Area& child, Vec2 corner, Vec2 size);
};

// One behind the other. What has only hidden parts takes no room.
class Stack final : public LayoutGroup {
  public:
    enum class Direction { Down, Right };

    explicit Stack(Direction direction = Direction::Down) : direction_(direction) {}

    // Children become as wide as a stack that goes down, or as high as one that goes to the right.
    bool stretch = false;

    void Arrange() override;
    Vec2 NaturalSize(float width) override;

  private:
    std::vector<Area*> Seen() const;

    Direction direction_;
};

// Rows of equal cells.
class Grid final : public LayoutGroup {
  public:
    explicit Grid(Vec2 cell) : cell_(cell) {}

    int columns = 0;  // 0: as many as there is room for

    void Arrange() override;
    Vec2 NaturalSize(float width) override;

  private:
    int ColumnsIn(float width) const;

    Vec2 cell_;
};

}  // namespace engine
