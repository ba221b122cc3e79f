#include "tools/pack_films/pack_films.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <sstream>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "tools/pack_content/art_table.h"
#include "tools/pack_content/pack_content.h"
#include "tools/pack_films/film_writer.h"
#include "tools/pack_films/mask_writer.h"
#include "tools/pack_films/moving_portrait.h"

namespace game {

using engine::Bytes;
using engine::Concat;
using engine::Image;
using Motion = MovingPortrait::Motion;

namespace {

constexpr int portrait_height = 480;
constexpr std::string_view samples = "test/";

std::optional<Motion> MotionOf(std::string_view name) {
    if (name == "enter") return Motion::Enter;
    if (name == "idle") return Motion::Idle;
    if (name == "shot") return Motion::Shot;
    return std::nullopt;
}

// A part of the picture with this shape and size, from its middle, as large as it goes over `zoom`.
Image Cut(const Image& picture, int width, int height, float zoom) {
    Image part(width, height);
    const float scale = std::min(static_cast<float>(picture.width) / static_cast<float>(width),
                                 static_cast<float>(picture.height) / static_cast<float>(height)) /
                        zoom;
    const auto between = [](uint8_t a, uint8_t b, float share) {
        return static_cast<float>(a) * (1 - share) + static_cast<float>(b) * share;
    };
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            const float x =
                (static_cast<float>(column - width / 2)) * scale + static_cast<float>(picture.width) / 2;
            const float y =
                (static_cast<float>(row - height / 2)) * scale + static_cast<float>(picture.height) / 2;
            const int left = std::clamp(static_cast<int>(x), 0, picture.width - 2);
            const int low = std::clamp(static_cast<int>(y), 0, picture.height - 2);
            const float across = std::clamp(x - static_cast<float>(left), 0.0f, 1.0f);
            const float up = std::clamp(y - static_cast<float>(low), 0.0f, 1.0f);
            const auto channel = [&](uint8_t engine::Pixel::*which) {
                const float lower =
                    between(picture.At(left, low).*which, picture.At(left + 1, low).*which, across);
                const float upper =
                    between(picture.At(left, low + 1).*which, picture.At(left + 1, low + 1).*which, across);
                return static_cast<uint8_t>(std::lround(lower * (1 - up) + upper * up));
            };
            part.At(column, row) = {channel(&engine::Pixel::r), channel(&engine::Pixel::g),
                                    channel(&engine::Pixel::b), 255};
        }
    }
    return part;
}

class Packer {
  public:
    Packer(const std::string& content, std::string package, std::string folder)
        : content_(content), package_(std::move(package)), folder_(std::move(folder)) {
        Problems problems;
        for (ArtRow& row : ReadArtTables(content, problems)) art_[{row.kind, row.key}] = std::move(row.file);
    }

    std::vector<std::string> Pack() {
        std::istringstream list(engine::ReadTextFile(content_ + "/films.txt").value_or(""));
        for (std::string line; std::getline(list, line);) {
            std::string path, motion, kind, key;
            if (line.empty() || line[0] == '#') continue;
            if (!(std::istringstream(line) >> path >> motion >> kind >> key)) {
                skipped_.push_back("films.txt: what is this? " + line);
                continue;
            }
            const Image* const picture = PictureOf(kind, key);
            if (!picture) {
                skipped_.push_back(Concat("films.txt: there is no art for ", path));
            } else if (const std::optional<Motion> moves = MotionOf(motion)) {
                AddHero(path, *picture, *moves);
            } else if (motion == "preview") {
                AddPreview(path, *picture);
            } else if (motion == "drift") {
                AddLandscape(path, *picture);
            } else {
                skipped_.push_back(Concat("films.txt: nobody can ", motion));
            }
        }
        if (const Image* const picture = PictureOf("hero", "600400")) AddSamples(*picture);
        WriteFiles(files_, folder_);
        return skipped_;
    }

  private:
    const Image* PictureOf(const std::string& kind, const std::string& key) {
        const auto row = art_.find({kind, key});
        if (row == art_.end()) return nullptr;
        const auto [picture, is_new] = pictures_.try_emplace(row->second);
        const auto file =
            is_new ? engine::ReadFile(Concat(package_, "/", row->second)) : std::optional<Bytes>();
        if (file) picture->second = engine::DecodeImage(*file);
        return picture->second ? &*picture->second : nullptr;
    }

    // Its pictures as they are drawn, too.
    Bytes Film(const MovingPortrait& hero, Motion motion, std::vector<AlphaMask>& masks) {
        return WriteFilm({.width = hero.Width(),
                          .height = hero.Height(),
                          .rate = MovingPortrait::rate,
                          .count = MovingPortrait::LengthOf(motion),
                          .draw =
                              [&](int index) {
                                  Image picture = hero.Picture(motion, index);
                                  masks.push_back(MaskOf(picture));
                                  return picture;
                              }},
                         folder_);
    }
    static MaskPlan PlanFor(const std::vector<AlphaMask>& masks) {
        return {.width = masks[0].width,
                .height = masks[0].height,
                .rate = MovingPortrait::rate,
                .count = static_cast<int>(masks.size()),
                .draw = [&masks](int index) { return masks[static_cast<size_t>(index)]; }};
    }

    void AddHero(const std::string& path, const Image& painting, Motion motion) {
        std::vector<AlphaMask> masks;
        const Bytes film = Film(MovingPortrait(painting, portrait_height), motion, masks);
        files_[path] = PackFilm(film, WriteMasks(PlanFor(masks)));
    }

    // He strikes, and one hears it.
    void AddPreview(const std::string& path, const Image& painting) {
        const MovingPortrait hero(painting, portrait_height);
        const int breath = MovingPortrait::LengthOf(Motion::Idle),
                  shot = MovingPortrait::LengthOf(Motion::Shot);
        const auto draw = [&](int index) {
            Image picture = index < breath ? hero.Picture(Motion::Idle, index)
                                           : hero.Picture(Motion::Shot, index - breath);
            for (int y = 0; y < picture.height; ++y) {
                const int light = 24 + 40 * (picture.height - y) / picture.height;
                for (int x = 0; x < picture.width; ++x) {
                    engine::Pixel& pixel = picture.At(x, y);
                    const auto over = [&](int colour, int behind) {
                        return static_cast<uint8_t>((colour * pixel.a + behind * (255 - pixel.a)) / 255);
                    };
                    pixel = {over(pixel.r, light / 2), over(pixel.g, light), over(pixel.b, light * 3 / 2),
                             255};
                }
            }
            return picture;
        };
        files_[path] = WriteFilm({.width = hero.Width(),
                                  .height = hero.Height(),
                                  .count = breath + shot,
                                  .draw = draw,
                                  .sound = Stroke(breath)},
                                 folder_);
    }

    // A tone that falls, when this picture comes.
    static std::shared_ptr<const engine::Sound> Stroke(int picture) {
        engine::Sound sound{44100, 1, {}};
        const size_t start = static_cast<size_t>(picture) * 44100 / MovingPortrait::rate + 13230;
        sound.samples.resize(start);
        double turn = 0;
        for (int i = 0; i < 22050; ++i) {
            const double left = 1 - i / 22050.0;
            turn += 2 * std::numbers::pi * (90 + 260 * left * left) / 44100;
            sound.samples.push_back(static_cast<int16_t>(std::sin(turn) * 12000 * left * left));
        }
        return std::make_shared<const engine::Sound>(std::move(sound));
    }

    // A still of it stands beside it.
    void AddLandscape(const std::string& path, const Image& painting) {
        constexpr int width = 960, height = 540, rate = 20, count = 160;
        const auto draw = [&](int index) {
            const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(index) / count;
            return Cut(painting, width, height, 1.04f - 0.04f * std::cos(turn));
        };
        const Bytes film = WriteFilm(
            {.width = width, .height = height, .rate = rate, .count = count, .draw = draw, .quality = 30},
            folder_);
        files_[path] = PackFilm(film, {});
        files_[WithEnding(path, ".jpg")] = engine::EncodeJpeg(draw(0));
    }

    // One for each format, for ./run --screen test/films.
    void AddSamples(const Image& painting) {
        const MovingPortrait hero(painting, 240);
        std::vector<AlphaMask> masks;
        const Bytes film = Film(hero, Motion::Shot, masks);
        const auto add = [&](std::string_view name, Bytes file) {
            files_[Concat(samples, name)] = std::move(file);
        };
        using Codec = MaskPlan::Codec;
        constexpr std::pair<std::string_view, Codec> codecs[] = {
            {"blocks.avpk", Codec::Blocks},
            {"new_blocks.avpk", Codec::NewBlocks},
            {"distances.avpk", Codec::Distances},
            {"runs.avpk", Codec::Runs},
            {"runs_and_edges.avpk", Codec::RunsAndEdges}};
        for (const auto& [name, codec] : codecs) {
            MaskPlan plan = PlanFor(masks);
            plan.codec = codec;
            add(name, PackFilm(film, WriteMasks(plan)));
        }
        add("opaque.avpk", PackFilm(film, {}));
        MaskPlan plan = PlanFor(masks);
        plan.codec = Codec::Blocks;
        plan.has_short_header = true;
        add("beside_it.mp4", film);
        add("beside_it.alpha", WriteMasks(plan));
        for (const bool is_above : {true, false}) {
            const std::string_view name = is_above ? "halves_above" : "halves_beside";
            add(Concat(name, ".mp4"), WithHalves(hero, is_above));
            const auto mode = engine::AsBytes(is_above ? R"({"mode": "TB"})" : R"({"mode": "lr"})");
            add(Concat(name, ".dualstream"), Bytes(mode.begin(), mode.end()));
        }
    }

    Bytes WithHalves(const MovingPortrait& hero, bool is_above) const {
        const int width = hero.Width(), height = hero.Height();
        const auto draw = [&](int index) {
            const Image picture = hero.Picture(Motion::Shot, index);
            Image both(is_above ? width : 2 * width, is_above ? 2 * height : height);
            for (int y = 0; y < height; ++y) {
                for (int x = 0; x < width; ++x) {
                    const engine::Pixel& pixel = picture.At(x, y);
                    both.At(x, is_above ? y + height : y) = pixel;
                    both.At(is_above ? x : x + width, y) = {pixel.a, pixel.a, pixel.a, 255};
                }
            }
            return both;
        };
        return WriteFilm({.width = is_above ? width : 2 * width,
                          .height = is_above ? 2 * height : height,
                          .count = MovingPortrait::LengthOf(Motion::Shot),
                          .draw = draw},
                         folder_);
    }

    const std::string content_, package_, folder_;
    std::map<std::pair<std::string, std::string>, std::string> art_;  // files, by kind and key
    std::map<std::string, std::optional<Image>> pictures_;
    std::map<std::string, Bytes, std::less<>> files_;
    std::vector<std::string> skipped_;
};

}  // namespace

std::vector<std::string> PackFilms(const std::string& content, const std::string& package,
                                   const std::string& folder) {
    return Packer(content, package, folder).Pack();
}

}  // namespace game
