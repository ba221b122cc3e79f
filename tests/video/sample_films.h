#pragma once

#include <cmath>
#include <numbers>
#include <string>

#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_films/film_writer.h"
#include "tools/pack_films/mask_writer.h"

namespace game {

// Ten pictures, each brighter than the one before: the upper half red, the lower green. In the middle stands
// a round figure, which grows; all around it is transparent.
struct SampleFilm {
    static constexpr int size = 64, count = 10;

    static engine::Image Picture(int index) {
        engine::Image picture(size, size);
        const auto light = static_cast<uint8_t>(60 + index * 20);
        const float radius = 16 + static_cast<float>(index);
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x) {
                const float away = std::hypot(static_cast<float>(x) - 31.5f, static_cast<float>(y) - 31.5f);
                const auto opacity =
                    static_cast<uint8_t>(std::lround(255 * std::clamp(radius - away + 0.5f, 0.0f, 1.0f)));
                picture.At(x, y) =
                    y >= size / 2 ? engine::Pixel{light, 0, 0, opacity} : engine::Pixel{0, light, 0, opacity};
            }
        }
        return picture;
    }

    static engine::Bytes Film(std::shared_ptr<const engine::Sound> sound = nullptr) {
        const test::TemporaryFolder folder;
        return WriteFilm(
            {.width = size, .height = size, .count = count, .draw = &Picture, .sound = sound, .quality = 12},
            folder.Path());
    }
    static engine::Bytes Masks(MaskPlan plan = {}) {
        plan.width = plan.height = size;
        plan.count = count;
        plan.group = 4;
        plan.draw = [](int index) { return MaskOf(Picture(index)); };
        return WriteMasks(plan);
    }
    static engine::Bytes Packed() { return PackFilm(Film(), Masks()); }
};

}  // namespace game
