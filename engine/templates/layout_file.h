#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// What refines the template of a view, without code: the asset "MailUI.layout" for the class MailUI, wherever
// it's used. A line for each widget, by the name of its field; what is not said stays as it is.
//
//     # As in the design, in points of a screen of 1280 x 720, from the upper left corner.
//     screen frame=none backdrop=sky
//     +panel card         at=730,120,440,420 pin=center
//         +text title     at=32,28,300,40 text=登录 font=28
//         phone_input     at=32,106,374,48 text="手机号"
//         login_button    at=32,298,374,56 style=main
//     age_image           at=24,600,72,72 pin=bottom-left picture=login/age
//
// What is indented lies in the widget above it, and is placed from its corner. "+" adds a widget that is no
// field: a panel, text, picture, group, column or figure; a notice, which is a panel as high as the text or
// the column that fills it needs, from the edge to which it's pinned; or a painting: a landscape behind a
// whole screen, a card with one, or a portrait, of which nothing is seen without art. Later lines lie in
// front of earlier ones. The line "screen" means the view itself, and the lines below the name of a field
// that is a view know its fields.
//
//     at=X,Y,WIDTH,HEIGHT    or X,Y to keep the size
//     pin=top-left           what of its parent it sticks to when that's larger than in the design: left,
//                            right, top, bottom, center and such corners; fill, wide, top-wide, bottom-wide,
//                            high, left-high, right-high grow with it; of what it's wider, 0,0.6 takes six
//                            tenths, and 0.6,1 the rest; two more numbers share what it's higher, from below:
//                            1,1,0,0.5 is at the right, and grows by half of it
//     text= icon= picture=ADDRESS figure=NAME
//                            the text of an input field or a list is seen while it's empty
//     round=RADIUS           the corners of a picture
//     mirror=yes             a picture or icon that looks the other way
//     whole=yes              a picture of somebody, smaller where some of him would be cut off
//     unless=ADDRESS         goes as soon as the device has this painting
//     gap=WIDTH              what is in it stands side by side, if it's visible, with so much between; in a
//                            column below each other; with align=end behind it they stand at the right or
//                            lower end, where a hidden one moves only those before it, and with
//                            align=center in the middle
//     scrolls=yes            of a column, or of what stands side by side, each with a size of its own: the
//                            player pulls it when it's longer than its place
//     scrolls=sideways       of a list, whose items can then be pulled upwards out of it
//     color=#rrggbb          of a picture or icon also two, from its upper edge to its lower:
//     #fff0c0,#d98e2c;
//                            with two more digits what is behind it shows through: #1c3f7a99
//     font=SIZE align=left|center|right lines=NUMBER
//                            align=center of a group: pictures that don't fill a row stand in its middle
//     outline=WIDTH          around each character, for a text on a picture
//     style=                 a button: plain, main, quiet, row, chosen, unseen
//                            a panel or group: window, sunken, row, chosen, head, bar, badge, none; heard
//                            or said, the speech bubbles of others and the player; a
//                            fade makes what is behind it dark below, for text
//     label=                 what stands beside or above it; "" for none
//     hidden=yes|no on=yes|no
//     closes=yes|no          whether Escape presses this button, as it does those named close, back or cancel
//
// Only for "screen":
//
//     size=WIDTH,HEIGHT      what the places are meant for, if it doesn't fill the screen
//     frame=none             without the usual window
//     style=none             the row of a list without its panel
//     backdrop=none|dim|sky  what lies behind all of it; or the address of a painting, which is the sky
//                            without art
//     others=absent          fields that the file doesn't name are left out, as none of the screen's widgets
//     FIELD=VALUE            of a field that is a value
struct LayoutLine {
    int number = 0;
    int indent = 0;
    std::string adds;  // "panel" in "+panel card", else empty
    std::string name;
    std::vector<std::pair<std::string, std::string>> values;
};

// What can't be understood is named in the log, and the rest of its line left out.
std::vector<LayoutLine> ParseLayout(std::string_view text, std::string_view file);

}  // namespace engine
