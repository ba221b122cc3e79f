#include "engine/render/vector_shape.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <ft2build.h>
#include <numbers>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/math/vector.h"

namespace engine {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

Vec2 Turned(Vec2 v, float angle) {
    return {v.x * std::cos(angle) - v.y * std::sin(angle), v.x * std::sin(angle) + v.y * std::cos(angle)};
}

// What FreeType fills: contours of points, some of which only pull at the curve.
class Outline {
  public:
    Outline(float scale, int size) : scale_(scale), size_(size) {}

    void Begin(Vec2 point) {
        End();
        Add(point, FT_CURVE_TAG_ON);
    }
    void Line(Vec2 to) { Add(to, FT_CURVE_TAG_ON); }
    void Quadratic(Vec2 pull, Vec2 to) {
        Add(pull, FT_CURVE_TAG_CONIC);
        Add(to, FT_CURVE_TAG_ON);
    }
    void Cubic(Vec2 first, Vec2 second, Vec2 to) {
        Add(first, FT_CURVE_TAG_CUBIC);
        Add(second, FT_CURVE_TAG_CUBIC);
        Add(to, FT_CURVE_TAG_ON);
    }
    void End() {
        if (!points_.empty() && (ends_.empty() || ends_.back() + 1 < static_cast<int>(points_.size()))) {
            ends_.push_back(static_cast<short>(points_.size() - 1));
        }
    }

    std::vector<uint8_t> Fill() {
        static FT_Library library = [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }();
        if (points_.empty() || points_.size() > 32000) return {};
        FT_Outline outline = {};
        outline.n_contours = static_cast<short>(ends_.size());
        outline.n_points = static_cast<short>(points_.size());
        outline.points = points_.data();
        outline.tags = tags_.data();
        outline.contours = ends_.data();
        std::vector<uint8_t> coverage(static_cast<size_t>(size_) * size_, 0);
        FT_Bitmap bitmap = {};
        bitmap.rows = bitmap.width = static_cast<unsigned>(size_);
        bitmap.pitch = -size_;  // the lowest row first
        bitmap.buffer = coverage.data();
        bitmap.num_grays = 256;
        bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
        if (FT_Outline_Get_Bitmap(library, &outline, &bitmap)) return {};
        return coverage;
    }

  private:
    void Add(Vec2 point, int tag) {
        const auto in_64ths = [](float value) { return static_cast<FT_Pos>(std::lround(value * 64)); };
        // SVG counts downwards.
        points_.push_back(
            {in_64ths(point.x * scale_), in_64ths(static_cast<float>(size_) - point.y * scale_)});
        tags_.push_back(static_cast<char>(tag));
    }

    float scale_;
    int size_;
    std::vector<FT_Vector> points_;
    std::vector<char> tags_;
    std::vector<short> ends_;
};

class PathReader {
  public:
    PathReader(std::string_view path, Outline& outline) : left_(path), outline_(outline) {}

    // False when the path is broken.
    bool Read() {
        char command = 0;
        while (SkipSpace(), !left_.empty()) {
            if (std::isalpha(static_cast<unsigned char>(left_[0]))) {
                command = left_[0];
                left_.remove_prefix(1);
            } else if (command == 0 || command == 'z' || command == 'Z') {
                return false;
            }
            if (!Draw(command)) return false;
            // More numbers behind a move are lines.
            if (command == 'm') command = 'l';
            if (command == 'M') command = 'L';
        }
        outline_.End();
        return true;
    }

  private:
    void SkipSpace() {
        while (!left_.empty() && (left_[0] == ',' || std::isspace(static_cast<unsigned char>(left_[0])))) {
            left_.remove_prefix(1);
        }
    }

    bool Number(float& value) {
        SkipSpace();
        const auto [end, error] = std::from_chars(left_.data(), left_.data() + left_.size(), value);
        if (error != std::errc()) return false;
        left_.remove_prefix(static_cast<size_t>(end - left_.data()));
        return true;
    }
    // One digit, which may stand right before the next number.
    bool Flag(bool& value) {
        SkipSpace();
        if (left_.empty() || (left_[0] != '0' && left_[0] != '1')) return false;
        value = left_[0] == '1';
        left_.remove_prefix(1);
        return true;
    }
    bool Point(Vec2& point) {
        if (!Number(point.x) || !Number(point.y)) return false;
        if (relative_) point += at_;
        return true;
    }

    bool Draw(char command) {
        relative_ = std::islower(static_cast<unsigned char>(command));
        const char kind = static_cast<char>(std::tolower(static_cast<unsigned char>(command)));
        const char before = std::exchange(last_kind_, kind);
        Vec2 to = at_;
        Vec2 first;
        Vec2 second;
        switch (kind) {
            case 'm':
                if (!Point(to)) return false;
                outline_.Begin(to);
                start_ = to;
                break;
            case 'z':
                outline_.End();
                to = start_;
                break;
            case 'l':
                if (!Point(to)) return false;
                Continue(before).Line(to);
                break;
            case 'h':
                if (!Number(to.x)) return false;
                if (relative_) to.x += at_.x;
                Continue(before).Line(to);
                break;
            case 'v':
                if (!Number(to.y)) return false;
                if (relative_) to.y += at_.y;
                Continue(before).Line(to);
                break;
            case 'c':
                if (!Point(first) || !Point(second) || !Point(to)) return false;
                Continue(before).Cubic(first, second, to);
                pull_ = second;
                break;
            case 's':
                first = before == 'c' || before == 's' ? at_ * 2 - pull_ : at_;
                if (!Point(second) || !Point(to)) return false;
                Continue(before).Cubic(first, second, to);
                pull_ = second;
                break;
            case 'q':
                if (!Point(first) || !Point(to)) return false;
                Continue(before).Quadratic(first, to);
                pull_ = first;
                break;
            case 't':
                first = before == 'q' || before == 't' ? at_ * 2 - pull_ : at_;
                if (!Point(to)) return false;
                Continue(before).Quadratic(first, to);
                pull_ = first;
                break;
            case 'a': {
                Vec2 radii;
                float turn = 0;
                bool large = false;
                bool clockwise = false;
                if (!Number(radii.x) || !Number(radii.y) || !Number(turn) || !Flag(large) ||
                    !Flag(clockwise) || !Point(to)) {
                    return false;
                }
                Continue(before);
                Arc({std::abs(radii.x), std::abs(radii.y)}, turn * pi / 180, large, clockwise, to);
                break;
            }
            default:
                return false;
        }
        at_ = to;
        return true;
    }

    // Behind a closed contour, the next one begins where that began.
    Outline& Continue(char before) {
        if (before == 'z') outline_.Begin(at_);
        return outline_;
    }

    // A part of an ellipse through two points, by way of its centre and angles, in quarters as cubic curves.
    void Arc(Vec2 radii, float turn, bool large, bool clockwise, Vec2 to) {
        if (radii.x == 0 || radii.y == 0 || at_ == to) {
            outline_.Line(to);
            return;
        }
        const Vec2 half = Turned((at_ - to) / 2, -turn);
        const float reach = std::hypot(half.x / radii.x, half.y / radii.y);
        if (reach > 1) radii = radii * reach;
        const float across =
            (half.x * half.x) / (radii.x * radii.x) + (half.y * half.y) / (radii.y * radii.y);
        const float away = std::sqrt(std::max(0.0f, 1 / across - 1)) * (large == clockwise ? -1.0f : 1.0f);
        const Vec2 centre = {away * radii.x * half.y / radii.y, -away * radii.y * half.x / radii.x};
        const Vec2 middle = Turned(centre, turn) + (at_ + to) / 2;

        const auto angle_of = [&](Vec2 v) { return std::atan2(v.y / radii.y, v.x / radii.x); };
        const float begin = angle_of(half - centre);
        float sweep = angle_of(-half - centre) - begin;
        if (clockwise && sweep < 0) sweep += 2 * pi;
        if (!clockwise && sweep > 0) sweep -= 2 * pi;

        const int pieces = std::max(1, static_cast<int>(std::ceil(std::abs(sweep) / (pi / 2) - 1e-3f)));
        const float step = sweep / static_cast<float>(pieces);
        const float pull = 4.0f / 3 * std::tan(step / 4);
        const auto on_ellipse = [&](Vec2 unit) { return middle + Turned(unit * radii, turn); };
        for (int i = 0; i < pieces; ++i) {
            const float from = begin + step * static_cast<float>(i);
            const Vec2 a = {std::cos(from), std::sin(from)};
            const Vec2 b = {std::cos(from + step), std::sin(from + step)};
            outline_.Cubic(on_ellipse(a + Vec2{-a.y, a.x} * pull), on_ellipse(b - Vec2{-b.y, b.x} * pull),
                           i + 1 == pieces ? to : on_ellipse(b));
        }
    }

    std::string_view left_;
    Outline& outline_;
    bool relative_ = false;
    char last_kind_ = 0;
    Vec2 at_;
    Vec2 start_;
    Vec2 pull_;  // of the last curve
};

}  // namespace

std::vector<uint8_t> FillPath(std::string_view path, float side, int size) {
    Outline outline(static_cast<float>(size) / side, size);
    if (!PathReader(path, outline).Read()) return {};
    return outline.Fill();
}

}  // namespace engine
