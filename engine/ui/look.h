#pragma once

#include <array>

#include "engine/math/vector.h"
#include "engine/ui/graphic.h"

// The colours and sizes of the client, in points.
namespace engine::look {

inline constexpr Color text = Hex(0xeef4fb);
inline constexpr Color soft_text = Hex(0xc6d5e6);  // beside what matters more
inline constexpr Color note = Hex(0x9db2cc);
inline constexpr Color gold = Hex(0xf9c65a);
inline constexpr Color dark_gold = Hex(0xd98e2c);
inline constexpr Color text_on_gold = Hex(0x3a2203);
inline constexpr Color line = Hex(0x2b4464);
inline constexpr Color field = Hex(0x0b1320);
inline constexpr Color good = Hex(0x4fbf7a);
inline constexpr Color bad = Hex(0xe0524d);

// Of heroes and things, by their quality from 0 to 3; always with a second sign, such as stars.
inline constexpr std::array quality = {Hex(0x1bc9ff), Hex(0xff57ff), Hex(0xffcf54), Hex(0xff4b3e)};

inline constexpr float title_size = 28;
inline constexpr float heading_size = 20;
inline constexpr float button_size = 18;
inline constexpr float body_size = 16;
inline constexpr float note_size = 14;

// The background of a window or a field.
class Panel final : public Graphic {
  public:
    enum class Style {
        Window,
        Sunken,  // what is typed or counted stands in it
        Row,     // of a list
        Chosen,  // row of a list
        Head,    // the upper part of a card, above its text
        Fade,    // on a painting, whose lower part gets dark for text
        Bar,     // along the lower edge of the screen
        Badge,   // behind a word that marks the best
        Heard,   // a speech bubble
        Said,    // the player's own
    };

    explicit Panel(Style style = Style::Window) : style_(style) {}

    void SetStyle(Style style) {
        if (std::exchange(style_, style) != style) Repaint();
    }

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    Style style_;
};

}  // namespace engine::look
