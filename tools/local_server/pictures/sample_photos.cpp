#include "tools/local_server/pictures/sample_photos.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

#include "engine/core/text.h"
#include "tools/local_server/guilds/sample_guilds.h"
#include "tools/local_server/people.h"

namespace game {

using engine::Pixel;

int32_t SamplePhotos::CountOf(int32_t player) {
    return FindPerson(player) ? player * 7 % most + 1 : 0;
}

std::string SamplePhotos::NameOf(int32_t player, int32_t place) {
    return engine::Concat("sample-", player, '-', place);
}

int32_t SamplePhotos::SeedOf(const std::string& name) {
    const std::string_view numbers = std::string_view(name).substr(std::min(name.find('-') + 1, name.size()));
    const size_t between = std::min(numbers.find('-'), numbers.size());
    int32_t player = 0, place = 0;
    const bool is_read = engine::ParseNumber(numbers.substr(0, between), player) &&
                         engine::ParseNumber(numbers.substr(std::min(between + 1, numbers.size())), place);
    const bool is_one = is_read && place >= 0 && place < CountOf(player) && name == NameOf(player, place);
    return is_one ? player * most + place : 0;
}

std::vector<std::string> SamplePhotos::Paths() {
    std::set<int32_t> all;
    for (const Person& person : People()) all.insert(person.player.id);
    for (const GuildRecord& guild : SampleGuilds()) {
        for (const GuildSeat& seat : guild.seats) all.insert(seat.player);
    }
    std::vector<std::string> paths;
    for (const int32_t id : all) {
        for (int32_t place = 0; place < CountOf(id); ++place) {
            paths.push_back(NameOf(id, place));
            paths.push_back(NameOf(id, place) + std::string(small));
        }
    }
    return paths;
}

std::string SamplePhotos::FileOf(const std::string& name) {
    constexpr int usual_size = 512, small_size = 160;
    const bool is_small = name.ends_with(small);
    const int32_t seed = SeedOf(is_small ? name.substr(0, name.size() - small.size()) : name);
    return std::string(engine::AsText(engine::EncodeJpeg(Paint(seed, is_small ? small_size : usual_size))));
}

engine::Image SamplePhotos::Paint(int32_t seed, int size) {
    // Colours of the sky above, of the horizon, and of the nearest hill.
    static constexpr Pixel colours[][3] = {
        {{26, 42, 84}, {247, 168, 104}, {18, 30, 40}},    {{70, 130, 190}, {214, 234, 240}, {34, 74, 52}},
        {{52, 30, 84}, {236, 120, 130}, {30, 20, 44}},    {{12, 22, 48}, {66, 108, 140}, {8, 16, 26}},
        {{120, 170, 200}, {250, 226, 180}, {70, 84, 46}},
    };
    constexpr int hills = 4;
    const auto mix = [](const Pixel& from, const Pixel& to, float part) {
        const auto one = [part](uint8_t a, uint8_t b) {
            return static_cast<uint8_t>(static_cast<float>(a) + (static_cast<float>(b) - a) * part);
        };
        return Pixel{one(from.r, to.r), one(from.g, to.g), one(from.b, to.b)};
    };
    const auto& [sky, horizon, ground] = colours[static_cast<size_t>(seed) % std::size(colours)];
    const auto phase = static_cast<float>(seed % 97);
    const float sun_x = 0.2f + 0.6f * static_cast<float>(seed % 13) / 12;
    const float sun_y = 0.5f + 0.3f * static_cast<float>(seed % 7) / 6;
    engine::Image image(size, size);
    for (int column = 0; column < size; ++column) {
        const float x = static_cast<float>(column) / static_cast<float>(size);
        float heights[hills];  // the nearest one first
        for (int hill = 0; hill < hills; ++hill) {
            const auto far = static_cast<float>(hill);
            heights[hill] = 0.16f + 0.09f * far + 0.05f * std::sin(x * (5 + 2 * far) + phase * (far + 1)) +
                            0.015f * std::sin(x * (23 + 9 * far) + phase);
        }
        for (int row = 0; row < size; ++row) {
            const float y = static_cast<float>(row) / static_cast<float>(size);
            const auto* hill = std::ranges::find_if(heights, [y](float height) { return y < height; });
            if (hill != std::end(heights)) {
                const float far = static_cast<float>(hill - heights) / hills;
                image.At(column, row) = mix(ground, horizon, far * 0.7f);
                continue;
            }
            const float light = std::clamp(1 - (std::hypot(x - sun_x, y - sun_y) - 0.05f) * 12, 0.0f, 1.0f);
            image.At(column, row) = mix(mix(horizon, sky, y), {255, 246, 220}, light);
        }
    }
    return image;
}

}  // namespace game
