#include "ui/players/ornament_art.h"

#include <charconv>
#include <cmath>

#include "config/records/play_with.h"
#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/render/texture.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"

namespace game {

using engine::Color;

namespace {

Color Mixed(const Color& from, const Color& to, float part) {
    return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part,
            from.b + (to.b - from.b) * part};
}

enum class Wearing { AroundFace, Floats };

template <Wearing wearing>
class MovingOrnament final : public engine::Graphic {
  public:
    // Reads colour and icon from an address such as "ui_prefabs/frame/ff7a3c/fire-ring.prefab".
    explicit MovingOrnament(std::string_view address) {
        SetBlocksTouches(false);
        const size_t name = address.rfind('/') + 1;
        const size_t color = address.rfind('/', name - 2) + 1;
        art_.icon = address.substr(name, address.find('.', name) - name);
        art_.color = ColorFrom(address.substr(color, name - 1 - color), {});
    }

    void OnStep() override {
        const double time = engine::Runtime::Current().Clock().total;
        if constexpr (wearing == Wearing::AroundFace) {
            constexpr double degrees = 24;  // a second
            Object().SetLocalRotation(
                engine::Quaternion::AngleAxis(static_cast<float>(std::fmod(time * degrees, 360)), {0, 0, 1}));
        } else if (auto* area = engine::Area::Of(Object())) {
            area->SetShift({0, 4 * static_cast<float>(std::sin(time * 1.7))});
        }
    }

  protected:
    void Paint(const engine::Sheet& sheet) override {
        wearing == Wearing::AroundFace ? art_.PaintFrame(sheet) : art_.Paint(sheet, sheet.area);
    }

  private:
    OrnamentArt art_;
};

template <Wearing wearing>
void DefineBelow(const std::string& address) {
    engine::Assets::Current().DefineTemplate(address,
                                             [](engine::SceneObject& root, const std::string& wanted) {
                                                 root.Add<engine::Area>();
                                                 root.Add<MovingOrnament<wearing>>(wanted);
                                             });
}

}  // namespace

Color ColorFrom(std::string_view text, const Color& otherwise) {
    uint32_t rgb = 0;
    const char* end = text.data() + text.size();
    const auto [read, error] = std::from_chars(text.data(), end, rgb, 16);
    return text.size() == 6 && read == end && error == std::errc() ? engine::Hex(rgb) : otherwise;
}

OrnamentArt OrnamentArt::Of(const PlayWithOrnament& ornament) {
    const bool has_picture = engine::Assets::Current().HasFile<engine::Texture>(ornament.icon);
    return {.icon = has_picture ? std::string() : engine::IconNamedIn(ornament.icon),
            .color = ColorFrom(ornament.color_number, engine::PlaceholderFor(ornament.icon).color),
            .has_picture = has_picture};
}

void OrnamentArt::Paint(const engine::Sheet& sheet, const engine::Rect& place) const {
    if (icon.empty()) return;
    const engine::Rect shade = {place.x, place.y - sheet.Size(1.5f), place.width, place.height};
    sheet.list.Icon(icon, shade, Mixed(color, {0, 0, 0}, 0.75f));
    sheet.list.Icon(icon, place,
                    engine::PictureStyle{.tint = Mixed(color, {0, 0, 0}, 0.25f),
                                         .upper_tint = Mixed(color, {1, 1, 1}, 0.45f)});
}

void OrnamentArt::PaintFrame(const engine::Sheet& sheet) const {
    constexpr float least = 60;      // points
    constexpr float beyond = 0.42f;  // of the face
    const engine::Rect& face = sheet.area;
    if (face.width < sheet.Size(least)) return;
    const float more = face.width * beyond;
    Paint(sheet, {face.x - more, face.y - more, face.width + 2 * more, face.height + 2 * more});
}

void DefineMovingOrnaments() {
    DefineBelow<Wearing::AroundFace>("ui_prefabs/frame/");
    DefineBelow<Wearing::Floats>("ui_prefabs/ornament/");
}

}  // namespace game
