#include "ui/battle/field/opening_clouds.h"

#include "engine/render/display.h"
#include "engine/render/paint_list.h"
#include "ui/battle/field/camera_move.h"

namespace game {

namespace {

// Parts of the screen's width and height.
constexpr struct {
    float x, y, width;
} clouds[] = {{0.08f, 0.92f, 0.5f},  {0.36f, 0.8f, 0.46f}, {0.2f, 0.56f, 0.56f}, {0.4f, 0.36f, 0.5f},
              {0.1f, 0.24f, 0.5f},   {0.34f, 0.06f, 0.5f}, {0.62f, 0.94f, 0.5f}, {0.92f, 0.8f, 0.5f},
              {0.66f, 0.62f, 0.46f}, {0.9f, 0.46f, 0.5f},  {0.64f, 0.2f, 0.56f}, {0.94f, 0.1f, 0.46f}};

}  // namespace

void OpeningClouds::Draw(const StageFrame& frame) {
    const float left = CameraMove::OpeningLeft();
    if (left <= 0 || !engine::Display::Exists()) return;
    const engine::Host& screen = engine::Display::Current().Screen();
    const auto width = static_cast<float>(screen.Width()), height = static_cast<float>(screen.Height());
    const float way = 0.6f * (1 - left) * (1 - left);
    for (const auto& cloud : clouds) {
        const float x = cloud.x + (cloud.x < 0.5f ? -way : way);
        const engine::Vec2 size = engine::Vec2{1, 0.3f} * (cloud.width * width);
        frame.above.Shadow({x * width - size.x / 2, cloud.y * height - size.y / 2, size.x, size.y},
                           size.y / 2,
                           {.offset = {}, .blur = size.y / 2, .color = engine::Hex(0xf2f7ff, 0.9f * left)});
    }
}

}  // namespace game

INSTANCE(game::OpeningClouds)
