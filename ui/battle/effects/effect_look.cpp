/*
 * Turns the address of an effect into a shape and a colour, and draws that shape from sprites and
 * lines. EffectLook::Of reads an address once and keeps the result. DrawEffect builds an
 * EffectPicture for a single call, which picks the drawing method by shape. Nothing is remembered
 * between frames: each picture follows from the part of the time that has passed and from turn,
 * which seeds the scatter. So a caller has to keep turn the same while an effect lasts, or its
 * sparks would jump about.
 */
#include "ui/battle/effects/effect_look.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <optional>
#include <string>

#include "engine/assets/placeholder.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/stage_part.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Vec3;

namespace {

using Shape = EffectLook::Shape;

// Without a colour of its own, a row leaves the placeholder's colour in place.
struct ShapeWord {
    std::string_view word;
    Shape shape;
    std::optional<Color> color = {};
};
constexpr Color ice = Hex(0x9fe4ff);
constexpr Color fire = Hex(0xff8a2b);
constexpr Color thunder = Hex(0xb9a2ff);
constexpr Color dust = Hex(0xcfc4b0);
constexpr Color pale_dust = Hex(0xfff8e8);  // seen also on sand
constexpr Color light = Hex(0xffe08a);
// The first row whose word is in the address gives the shape.
constexpr ShapeWord shape_words[] = {
    {"empty", Shape::None},
    {"arrow", Shape::Arrow, Hex(0xfff4d8)},
    {"coin", Shape::Coins, Hex(0xffc93c)},
    {"jinbi", Shape::Coins, Hex(0xffc93c)},
    {"death", Shape::Smoke, pale_dust},
    {"landing", Shape::Smoke, pale_dust},
    {"smoke", Shape::Smoke, dust},
    {"fire", Shape::Flames, fire},
    {"flame", Shape::Flames, fire},
    {"dianran", Shape::Flames, fire},
    {"ice", Shape::Shards, ice},
    {"frost", Shape::Shards, ice},
    {"chixu", Shape::Ice, ice},
    {"bingdongyingxiong", Shape::Splinters, ice},
    {"crystal", Shape::Shards},
    {"lightning", Shape::Bolt, thunder},
    {"thunder", Shape::Bolt, thunder},
    {"levelup", Shape::Pillar, light},
    {"fetter", Shape::Pillar},
    {"heal", Shape::Pillar, Hex(0x7ff0a4)},
    {"summon", Shape::Pillar, Hex(0xb07bff)},
    {"zhaohuanhuwei", Shape::Pillar, Hex(0xb07bff)},
    {"chuansong", Shape::Pillar, Hex(0xb07bff)},
    {"holy", Shape::Pillar, light},
    {"ditu", Shape::Ring, Hex(0x8fe8ff)},
    {"chongnengeffect", Shape::Ring, Hex(0x8fe8ff)},
    {"ring", Shape::Ring},
    {"quake", Shape::Ring, dust},
    {"wave", Shape::Ring, Hex(0x6fc8ff)},
    {"buff", Shape::Ring},
    {"zhen", Shape::Ring},
};

struct ColorWord {
    std::string_view word;
    Color color;
};
// Words here and in shape_words must be in lower case, as RowOf lowers only the letters of the
// address.
constexpr ColorWord color_words[] = {
    {"lan", Hex(0x4fb4ff)},  {"blue", Hex(0x4fb4ff)},  {"zi", Hex(0xc77bff)},    {"purple", Hex(0xc77bff)},
    {"huang", light},        {"jin", light},           {"gold", light},          {"hong", Hex(0xff5a4a)},
    {"red", Hex(0xff5a4a)},  {"lv", Hex(0x66e08a)},    {"green", Hex(0x66e08a)}, {"fen", Hex(0xff8fc8)},
    {"pink", Hex(0xff8fc8)}, {"white", Hex(0xf4f8ff)}, {"dark", Hex(0x8a5cd0)},
};

// Finds the row of a word, whatever its case.
template <class Row, size_t count>
const Row* RowOf(const Row (&rows)[count], std::string_view word) {
    // The whole word has to match, not a part of it: "firewall" wouldn't find "fire". The letter
    // is taken as unsigned char because tolower isn't defined for negative values.
    const auto is_it = [&](const Row& row) {
        return std::ranges::equal(row.word, word, {}, {}, [](unsigned char letter) {
            return static_cast<char>(std::tolower(letter));
        });
    };
    const Row* found = std::find_if(std::begin(rows), std::end(rows), is_it);
    return found == std::end(rows) ? nullptr : found;
}

// Splits the address into runs of letters; anything else separates them.
// "FX/crystal/shuijing_blue" gives fx, crystal, shuijing and blue: Shards from the third-last
// word, and the blue of the last. "FX/Ditu/dianji" gives a Ring in the colour of the row "ditu".
// An address without known words becomes a Burst in its placeholder's colour.
EffectLook ReadLook(std::string_view address) {
    const auto is_letter = [](char letter) { return std::isalpha(static_cast<unsigned char>(letter)) != 0; };
    EffectLook look{address.empty() ? Shape::None : Shape::Burst, engine::PlaceholderFor(address).color};
    const ShapeWord* shape = nullptr;
    const ColorWord* color = nullptr;
    for (auto at = address.begin(); at != address.end();) {
        const auto begin = std::find_if(at, address.end(), is_letter);
        at = std::find_if_not(begin, address.end(), is_letter);
        // Empty when the address ends in something other than a letter; no row matches an empty
        // word.
        const std::string_view word(begin, at);
        // Both pointers point into shape_words, so the smaller one is the earlier row. The order
        // of the table decides, not that of the address: "fire_smoke" is Smoke, as "smoke" stands
        // above "fire".
        if (const ShapeWord* row = RowOf(shape_words, word); row && (!shape || row < shape)) shape = row;
        // For colours it is the other way round: the first colour word in the address wins,
        // wherever its row stands.
        if (!color) color = RowOf(color_words, word);
    }
    if (shape) look.shape = shape->shape;
    // From weakest to strongest: the placeholder's colour, that of the shape's row, and a colour
    // word of the address.
    if (shape && shape->color) look.color = *shape->color;
    if (color) look.color = color->color;
    return look;
}

}  // namespace

const EffectLook& EffectLook::Of(std::string_view address) {
    // Nodes of a map never move, so references handed out earlier outlast later insertions.
    // std::less<> lets find take the string_view without building a string.
    static std::map<std::string, EffectLook, std::less<>> looks;
    const auto found = looks.find(address);
    return found != looks.end() ? found->second
                                : looks.emplace(std::string(address), ReadLook(address)).first->second;
}

// ---- drawing

namespace {

constexpr float whole_turn = 6.2831853f;
// Pure light would look green on grass, whatever its colour. So this share of the colour covers the ground.
constexpr float coloring = 0.3f;

// Offsets and sizes inside are in units of the effect; Spot and Streak multiply them by its size
// and add its place.
class EffectPicture {
  public:
    EffectPicture(const StageFrame& frame, const EffectLook& look, const EffectMoment& moment)
        : world_(frame.world),
          color_(look.color),
          now_(moment),
          left_(1 - moment.part),
          to_player_(Normalized(frame.eye - moment.place)) {}

    void Draw(Shape shape) {
        switch (shape) {
            case Shape::None:
                return;
            case Shape::Burst:
            case Shape::Arrow:
                return DrawBurst();
            case Shape::Bolt:
                return DrawBolt();
            case Shape::Flames:
                return DrawFlames();
            case Shape::Shards:
                return DrawShards();
            case Shape::Ice:
                return DrawIce();
            case Shape::Splinters:
                now_.place += Vec3(0, 1, 0);  // whoever was frozen stands on a pad, which hides the ground
                return DrawShards();
            case Shape::Ring:
                return DrawRing(1.6f);
            case Shape::Pillar:
                return DrawPillar();
            case Shape::Smoke:
                return DrawSmoke();
            case Shape::Coins:
                return DrawSparks(8, Hex(0xffd75e));
        }
    }

  private:
    // Plain effects get half of the sparks, such as 5 for 10. The ring, the bolt and the ice keep
    // their number of pieces, since with fewer they would fall apart.
    int Count(int usual) const { return now_.is_plain ? usual / 2 : usual; }
    // A direction on the ground with length 1, turned by the effect's own turn. A height is added
    // on top, so such a vector is longer than 1.
    Vec3 Around(float angle, float height = 0) const {
        return {std::cos(angle + now_.turn), height, std::sin(angle + now_.turn)};
    }
    // Between 0 and 1, the same for each i in all frames.
    float Chance(int i) const {
        // The fraction of a large multiple of a sine serves as a random number without state.
        // Calls use i + 3, i + 7 and the like to get further numbers for the same spark.
        const float number = std::sin(static_cast<float>(i) * 12.9898f + now_.turn * 78.233f) * 43758.547f;
        return number - std::floor(number);
    }
    void Spot(Vec3 offset, float size, const Color& color, float glow = coloring) {
        world_.DrawSprite(now_.place + offset * now_.size, engine::Vec2{size, size} * now_.size,
                          {.color = color, .glow = glow});
    }
    void Streak(Vec3 from, Vec3 to, float width, const Color& color, float glow = coloring) {
        world_.DrawLine(now_.place + from * now_.size, now_.place + to * now_.size, width * now_.size,
                        {.color = color, .glow = glow});
    }

    // Sparks fly off, slow down and fall.
    void DrawSparks(int count, const Color& color) {
        count = Count(count);
        // Fast at first, then slower: after half of the time 1 - 0.25 = 0.75 of the way is done.
        const float out = 1 - left_ * left_;
        for (int i = 0; i < count; ++i) {
            // Each spark has its own sector of the circle, and chance moves it only within that,
            // so no side stays bare.
            const float angle = (static_cast<float>(i) + Chance(i)) / static_cast<float>(count) * whole_turn;
            const Vec3 way = Around(angle, 0.35f + Chance(i + 7));
            const Vec3 head =
                way * (out * (0.7f + 0.5f * Chance(i + 3))) - Vec3(0, 0.9f * now_.part * now_.part, 0);
            Streak(head - way * (0.28f * left_), head, 0.1f * left_ + 0.02f, color.WithAlpha(left_));
        }
    }
    void DrawFlash(const Color& color) {
        Spot({}, 1.5f + now_.part, color.WithAlpha(0.75f * left_));
        // The white core is gone after 1 / 1.8, about 0.56 of the time, while the coloured glow
        // lasts to the end.
        const float core = std::max(0.0f, 1 - now_.part * 1.8f);
        Spot({}, 0.35f + 0.75f * core, Color{1, 1, 1, core});
    }

    void DrawBurst() {
        DrawFlash(color_);
        DrawSparks(8, Hex(0xfff2c8));
    }
    void DrawShards() {
        DrawFlash(color_);
        const int count = Count(10);
        for (int i = 0; i < count; ++i) {
            const float angle = static_cast<float>(i) / static_cast<float>(count) * whole_turn;
            const Vec3 way = Around(angle, 0.25f + 0.9f * Chance(i));
            // The root throws the shards out quickly: from 0.25 to 0.7 in the first quarter of the
            // time, and to 1.15 by the end.
            const float out = 0.25f + 0.9f * std::sqrt(now_.part);
            Streak(way * (out - 0.3f * left_), way * out, 0.14f * left_,
                   i % 2 ? color_.WithAlpha(left_) : Color{1, 1, 1, left_});
        }
    }
    // Crystals around somebody, and a veil before him, in which the light moves.
    void DrawIce() {
        constexpr int crystals = 9;
        const Vec3 before = to_player_ * 0.9f;
        // One full wave in the effect's time, so the veil's opacity moves between 0.5 and 0.7 and
        // ends where it began.
        const float light = 0.1f * std::sin(now_.part * whole_turn);
        Streak(before - Vec3(0, 0.2f, 0), before + Vec3(0, 1.9f, 0), 2.2f, color_.WithAlpha(0.6f + light), 0);
        for (int i = 0; i < crystals; ++i) {
            const Vec3 way = Around(static_cast<float>(i) / crystals * whole_turn);
            const Vec3 foot = way * 0.8f + Vec3(0, 0.2f, 0);
            const Vec3 tip = way + Vec3(0, 0.8f + 0.8f * Chance(i), 0);
            Streak(foot, tip, 0.6f, color_, 0);
            Streak(foot, tip, 0.15f, Color{1, 1, 1, 0.9f});
        }
    }
    void DrawFlames() {
        Spot({0, 0.2f, 0}, 2.2f, color_.WithAlpha(0.5f * left_));
        const int count = Count(12);
        for (int i = 0; i < count; ++i) {
            // Each flame rises twice while the effect lasts.
            const float rise = std::fmod(now_.part * 2 + Chance(i), 1.0f);
            const Vec3 foot = Around(Chance(i + 5) * whole_turn) * (0.65f * Chance(i + 9));
            // A flame shrinks as it rises, from 0.75 to 0.2; in the last quarter of the effect all
            // shrink to nothing together.
            const float size = (0.75f - 0.55f * rise) * std::min(1.0f, left_ * 4);
            const Color color = rise < 0.3f ? Hex(0xffe68a) : rise < 0.65f ? color_ : Hex(0xd8401c);
            Spot(foot + Vec3(0, rise * 1.5f, 0), size, color.WithAlpha(0.85f * (1 - rise)), 0.8f);
        }
    }
    void DrawBolt() {
        Spot({}, 2.4f, color_.WithAlpha(0.7f * left_));
        // Starts 5 above the place, up to 0.2 to either side, and comes down in equal steps.
        Vec3 from = {0.4f * (Chance(1) - 0.5f), 5, 0};
        constexpr int bends = 6;
        for (int i = 1; i <= bends; ++i) {
            const float down = static_cast<float>(i) / bends;
            // The whole number of part * 6 shifts the index, so the bolt jumps to a new zigzag at
            // each sixth of its time and holds it in between. The last bend has no offset: the
            // bolt ends exactly at the place.
            const float aside = i == bends ? 0 : 0.8f * (Chance(i + static_cast<int>(now_.part * 6)) - 0.5f);
            const Vec3 to = {aside, 5 * (1 - down), 0};
            Streak(from, to, 0.34f, color_.WithAlpha(0.7f * left_));
            Streak(from, to, 0.12f, Color{1, 1, 1, left_});
            from = to;
        }
    }
    void DrawRing(float reach) {
        constexpr int corners = 40;
        // Starts at a quarter of the reach, so a reach of 1.6 runs from 0.4 to 1.6.
        const float radius = reach * (0.25f + 0.75f * std::sqrt(now_.part));
        const auto at = [&](int corner) {
            return Around(static_cast<float>(corner) / corners * whole_turn) * radius + Vec3(0, 0.12f, 0);
        };
        // Corner 40 is a whole turn and falls on corner 0, which closes the ring.
        for (int i = 0; i < corners; ++i) Streak(at(i), at(i + 1), 0.2f, color_.WithAlpha(0.85f * left_));
        Spot({0, 0.2f, 0}, 1.2f * reach, color_.WithAlpha(0.35f * left_));
    }
    void DrawPillar() {
        DrawRing(1.2f);
        // Half a sine wave that starts at about 0.45, is full at a quarter of the time and reaches
        // 0 at about 0.61. From then on only the ring and the sparks are left.
        const float strength = std::sin(std::min(1.0f, now_.part * 1.4f + 0.15f) * whole_turn / 2);
        // Drawn a little towards the player, as somebody who stands there would hide it.
        const Vec3 before = to_player_ * 0.9f;
        Streak(before, before + Vec3(0, 3.6f, 0), 1.5f * left_, color_.WithAlpha(0.45f * strength));
        Streak(before, before + Vec3(0, 3.2f, 0), 0.5f * left_, Color{1, 1, 1, 0.6f * strength});
        const int count = Count(10);
        for (int i = 0; i < count; ++i) {
            // Sparks climb one and a half times their height during the effect, each from its own
            // start. fmod brings them back to the foot, where they are brightest, as 1 - rise
            // fades them on the way up.
            const float rise = std::fmod(now_.part * 1.5f + Chance(i), 1.0f);
            Spot(Around(Chance(i + 4) * whole_turn, rise * 2.6f) * 0.8f, 0.2f,
                 Color{1, 1, 0.9f, (1 - rise) * std::min(1.0f, left_ * 3)});
        }
    }
    void DrawSmoke() {
        const int count = Count(8);
        for (int i = 0; i < count; ++i) {
            const Vec3 way = Around(static_cast<float>(i) / static_cast<float>(count) * whole_turn);
            // At the end the puffs lie between 0.56 and 0.92 from the middle, so the cloud has an
            // uneven edge.
            const float out = 0.2f + 0.6f * std::sqrt(now_.part) * (0.6f + 0.6f * Chance(i));
            Spot(way * out + Vec3(0, 0.15f + 0.7f * now_.part * Chance(i + 2), 0), 0.6f + 0.7f * now_.part,
                 color_.WithAlpha(0.8f * left_), 0);
        }
    }

    engine::DrawQueue& world_;
    const Color color_;
    EffectMoment now_;
    const float left_;
    const Vec3 to_player_;
};

}  // namespace

// The picture has its own copy of the moment, so raising the place for Splinters doesn't reach the
// caller.
void DrawEffect(const StageFrame& frame, const EffectLook& look, const EffectMoment& moment) {
    EffectPicture(frame, look, moment).Draw(look.shape);
}

}  // namespace game
