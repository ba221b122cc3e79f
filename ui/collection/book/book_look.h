#pragma once

#include <string>
#include <utility>

#include "engine/ui/graphic.h"

// Parts of which the book is painted.
namespace game {

namespace paper {
inline constexpr engine::Color ink = engine::Hex(0x3d2c17);
inline constexpr engine::Color faded = engine::Hex(0x8d7650);
}  // namespace paper

// An open book, seen from above: leather, two pages, and the fold between them.
class BookPaper final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// A single leaf.
class BookSheet final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Under a picture in the book: its colour or, where something is missing, a darker piece of paper.
class BookCardBack final : public engine::Graphic {
  public:
    void Show(const engine::Color& color, bool is_owned) {
        const bool is_other = std::exchange(is_owned_, is_owned) != is_owned;
        if (std::exchange(color_, color) != color || is_other) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    engine::Color color_;
    bool is_owned_ = false;
};

// Shines around a card that is chosen, or can be entered.
class BookGlow final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Fades the picture of a missing thing into the paper.
class BookVeil final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override {
        sheet.list.Box(sheet.area, engine::Hex(0xb79c6e, 0.78f));
    }
};

// A label on a card: what it brings to enter it. Red when that can be done.
class BookTag final : public engine::Graphic {
  public:
    BookTag() { SetBlocksTouches(false); }
    void Show(std::string text, bool is_live) {
        const bool is_other = std::exchange(is_live_, is_live) != is_live;
        if (std::exchange(text_, std::move(text)) != text_ || is_other) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::string text_;
    bool is_live_ = false;
};

}  // namespace game
