#pragma once

#include <string>

#include "engine/templates/painting.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

// On something that is to be seen over all of its siblings, also those that open later: short messages, and
// below them, in order 0, what has to be read or answered first.
class StaysInFront final : public Component {
  public:
    int order = 1;
};

// Of all its siblings, but for those that stay there.
void PutInFront(SceneObject& object);

// What lies behind a whole screen, and keeps touches from what is behind it. The screen that opens last lies
// in front of its siblings. A touch beside a window closes it, if it has a button for that; a question, or a
// message that has to be read, waits for its answer.
class Backdrop final : public Graphic, public PointerHandler {
  public:
    enum class Style {
        Dim,  // what is behind a window is still to be seen
        Sky,
    };

    explicit Backdrop(Style style = Style::Dim) : style_(style) {}
    // A painting that covers all of it, darker above and below. Without art it's the sky.
    explicit Backdrop(std::string address) : style_(Style::Sky), painting_(std::move(address)) {}
    Style CurrentStyle() const { return style_; }
    void SetStyle(Style style) {
        style_ = style;
        Repaint();
    }

    void OnShow() override;
    bool Wants(PointerStep step) const override { return step == PointerStep::Click && style_ == Style::Dim; }
    void OnPointer(const PointerEvent& event) override;

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    void ComeIn();

    Style style_;
    Painting painting_;
};

// Covers all of the sheet, darker above and below.
void PaintLandscape(const Sheet& sheet, const Painting& painting);

// A window with a line below its title.
class WindowFrame final : public Graphic {
  protected:
    void Paint(const Sheet& sheet) override;
};

}  // namespace engine
