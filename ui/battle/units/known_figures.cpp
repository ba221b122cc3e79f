// The looks of known figures. Heroes are built after their portraits.
#include <algorithm>
#include <array>

#include "engine/core/text.h"
#include "ui/battle/units/figure_shapes.h"

namespace game {

namespace {

using Body = FigureShape::Body;
using Head = FigureShape::Head;
using Weapon = FigureShape::Weapon;
using enum FigureShape::Extra;

constexpr uint32_t fair = 0xf6dcc0, tan = 0xe2b48a, green = 0x8fb85a, teal = 0x8fd3c8, bone = 0xece7d6;
constexpr float small = 1.6f, usual = 1.9f, tall = 2.1f;

struct KnownFigure {
    std::string_view word;
    FigureShape shape;
};
// The first row whose word is in the key counts.
constexpr KnownFigure known_figures[] = {
    {"602801",
     {Body::Tunic, Head::FeatherHat, Weapon::Bow, 0x3f7a34, 0x5a4030, 0xf0d080, fair, Ears | Cape, usual}},
    {"602901", {Body::Robe, Head::LongHair, Weapon::Staff, 0x7f928c, 0xece7d6, 0x9a4a22, fair, Cape, usual}},
    {"603501", {Body::Armour, Head::Helmet, Weapon::Hammer, 0x5a6470, 0x3a4a52, 0x22252f, tan, Shield, tall}},
    {"603601", {Body::Tunic, Head::Helmet, Weapon::Bow, 0x8a6a4a, 0x9aa4ae, 0x3a2a22, tan, 0, usual}},
    {"604001",
     {Body::Robe, Head::FeatherHat, Weapon::Sword, 0x2f4a4e, 0xc9a06a, 0x3a2a22, tan, Beard, usual}},
    {"602001",
     {Body::Armour, Head::Helmet, Weapon::Hammer, 0x8d97a3, 0xb5323a, 0x22252f, tan, Shield, usual}},
    {"604101", {Body::Armour, Head::Helmet, Weapon::Spear, 0xc3cad2, 0x8a4a34, 0x9a4a22, tan, Beard, usual}},
    {"604301", {Body::Robe, Head::Hood, Weapon::Staff, 0xe6ecef, 0xa9c4d4, 0x3a2a22, fair, Cape, usual}},
    {"600100",
     {Body::Armour, Head::Helmet, Weapon::Sword, 0xb4bcc6, 0xd9a93a, 0x5a3a24, fair, Shield, usual}},
    {"600200", {Body::Robe, Head::LongHair, Weapon::Staff, 0xeeeade, 0xd9a441, 0x8a5a34, fair, Cape, usual}},
    {"600300",
     {Body::Armour, Head::Helmet, Weapon::Spear, 0xb8c8de, 0xd23b3b, 0x5a3a24, fair, Wings | Cape, tall}},
    {"600400",
     {Body::Robe, Head::Wreath, Weapon::Staff, 0x4fbf8a, 0xf7a8d8, 0xf2d58a, fair, Wings | Ears, usual}},
    {"600500",
     {Body::Armour, Head::Horns, Weapon::None, 0xa83420, 0xff8a2a, 0x5a1c18, 0xd0492a, Wings | Snout | Tail,
      tall}},
    {"600600",
     {Body::Robe, Head::LongHair, Weapon::Staff, 0x2f2540, 0x5a3a8a, 0xb9a0e0, 0xe8d6e0, Cape, usual}},
    {"600700", {Body::Ghost, Head::Hood, Weapon::None, 0x2f5fa8, 0x274a8a, 0x1d3f7a, 0x8a5a3a, 0, tall}},
    {"600800",
     {Body::Tunic, Head::Band, Weapon::None, 0x9fb8cc, 0xa8522f, 0x9a7a5a, tan, Wings | Beard, small}},
    {"600900", {Body::Ghost, Head::Hood, Weapon::Sword, 0x2f3a52, 0x4a6a9a, 0x1f2533, 0x9fe8ff, Cape, usual}},
    {"601000",
     {Body::Armour, Head::Horns, Weapon::Sword, 0x3a3f52, 0x5a6a9a, 0x22252f, 0x6a7a9a, Wings | Snout | Tail,
      tall}},
    {"601100",
     {Body::Beast, Head::Horns, Weapon::None, 0xc22f22, 0xf08a2a, 0x7a1a18, 0xd8452a, Wings | Snout | Tail,
      tall}},
    {"601200",
     {Body::Robe, Head::Crown, Weapon::Staff, 0xfff3cf, 0xf2c14e, 0xf0d080, fair, Cape | Wings, usual}},
    {"601300",
     {Body::Tunic, Head::Crown, Weapon::Bow, 0x2f7d4b, 0x1f5a3a, 0xd9b45a, fair, Cape | Ears, usual}},
    {"601400",
     {Body::Armour, Head::Crown, Weapon::Axe, 0x9a2f2f, 0xb8862a, 0xf0b03a, tan, Cape | Beard, small}},
    {"601500",
     {Body::Robe, Head::Wreath, Weapon::None, 0x6f9a3a, 0xdfeed0, 0xc9d46a, fair, Wings | Ears, usual}},
    {"601600", {Body::Armour, Head::Helmet, Weapon::Spear, 0xc3cad2, 0xf0e8c8, 0x5a3a24, fair, Cape, usual}},
    {"601700", {Body::Armour, Head::Helmet, Weapon::Sword, 0xb02a2a, 0xd23b3b, 0x3a2a22, tan, Cape, usual}},
    {"601800",
     {Body::Armour, Head::Horns, Weapon::Axe, 0xd8742a, 0xf2b04a, 0x8a3a1a, 0xe08a3a, Wings | Snout | Tail,
      tall}},
    {"601900",
     {Body::Robe, Head::Wreath, Weapon::Staff, 0x4a7a44, 0x7a3a44, 0xece0b0, fair, Cape | Ears, usual}},
    {"602000", {Body::Armour, Head::Helmet, Weapon::Hammer, 0xe0a82a, 0xf2c14e, 0x7a4a22, tan, Cape, usual}},
    {"602100", {Body::Robe, Head::Wreath, Weapon::Staff, 0x3f9a8a, 0xb5423a, 0x2a5a4a, teal, Ears, usual}},
    {"602200",
     {Body::Robe, Head::Crown, Weapon::Staff, 0x3a2a4a, 0x6a4aa0, 0x3a2a4a, bone, Skull | Cape, usual}},
    {"602300",
     {Body::Beast, Head::Crest, Weapon::None, 0xb88a52, 0xf4efe2, 0xe8dcc0, 0xf4efe2, Wings | Snout | Tail,
      usual}},
    {"602400", {Body::Robe, Head::LongHair, Weapon::Staff, 0x8a6a44, 0xece2d0, 0x9a7a5a, fair, 0, usual}},
    {"602500",
     {Body::Robe, Head::Crest, Weapon::Staff, 0x3f8fc8, 0x9fe8ff, 0x2a5a8a, 0x7ab8b0, Snout | Tail, usual}},
    {"602600", {Body::Robe, Head::Band, Weapon::Hammer, 0x7a3f2a, 0xd9b03a, 0xe8e4da, tan, Beard, small}},
    {"602700", {Body::Robe, Head::Wreath, Weapon::None, 0x4a6a2a, 0xd98aa8, 0xd8cf9a, fair, Ears, usual}},
    {"602800",
     {Body::Tunic, Head::LongHair, Weapon::Bow, 0x3a8a4a, 0x2a6a3a, 0xf0d080, fair, Ears | Cape, usual}},
    {"602900", {Body::Robe, Head::Hood, Weapon::Staff, 0xa03a2a, 0x6a4a34, 0xd08a3a, fair, Cape, usual}},
    {"603000", {Body::Tunic, Head::Hood, Weapon::Dagger, 0x2f2f3a, 0x4a3a5a, 0x1f1a1a, fair, Cape, usual}},
    {"603100",
     {Body::Tunic, Head::FeatherHat, Weapon::Sword, 0x2f5aa8, 0x4a8ae0, 0x3a2a22, fair, Cape, usual}},
    {"603200",
     {Body::Armour, Head::Horns, Weapon::Spear, 0xd4dce4, 0xb8c47a, 0x4a5a6a, 0x5a8a4a, Wings | Snout | Tail,
      tall}},
    {"603300", {Body::Tunic, Head::Bare, Weapon::Gun, 0x8a8f96, 0x7a4a2a, 0x9a4a22, tan, Beard, small}},
    {"603400",
     {Body::Armour, Head::Helmet, Weapon::Spear, 0x2a8a8a, 0x3fc0b0, 0x1f5a6a, teal, Shield, usual}},
    {"603500", {Body::Armour, Head::Helmet, Weapon::Hammer, 0x3f4452, 0x5a6070, 0x2a2a2a, tan, 0, tall}},
    {"603600", {Body::Tunic, Head::Helmet, Weapon::Bow, 0xa0343f, 0x3a4a5a, 0x4a3222, fair, Cape, usual}},
    {"603700", {Body::Giant, Head::Hair, Weapon::Staff, 0x8a4a2a, 0xf08a2a, 0x3a4a3a, 0x7a9a7a, 0, usual}},
    {"603800", {Body::Tunic, Head::FeatherHat, Weapon::Bow, 0x4a8a34, 0x3a9a4a, 0xece0b0, fair, Ears, usual}},
    {"603900", {Body::Robe, Head::Band, Weapon::Staff, 0x4a7a34, 0x5fae4a, 0xece0b0, fair, Ears, usual}},
    {"604000", {Body::Tunic, Head::LongHair, Weapon::Sword, 0x6f8a9c, 0xc23b3f, 0xd9a03a, fair, 0, usual}},
    {"604100", {Body::Tunic, Head::Helmet, Weapon::Spear, 0xa0522a, 0xd08a3a, 0x3a2a22, fair, Shield, usual}},
    {"604200", {Body::Tunic, Head::Helmet, Weapon::Axe, 0x8a96a2, 0x6a5a4a, 0xe4dcc8, tan, Beard, small}},
    {"604300", {Body::Robe, Head::Hood, Weapon::Staff, 0x5a3a2a, 0x4a2e22, 0x3a2a22, fair, 0, usual}},
    {"604400", {Body::Tunic, Head::Band, Weapon::Dagger, 0x7a5232, 0x4a3222, 0xd0d0d8, fair, 0, usual}},
    {"604500",
     {Body::Tunic, Head::FeatherHat, Weapon::Trident, 0xb08a5a, 0xe8c878, 0x8a6a4a, tan, Beard, usual}},
    {"604600",
     {Body::Tunic, Head::Crest, Weapon::Spear, 0xa0703a, 0xe0562a, 0x3a6a2a, green, Snout | Tail, small}},
    {"604700", {Body::Tunic, Head::Crest, Weapon::Trident, 0x2a6ab0, 0x4ac0e0, 0x2a6ab0, teal, 0, usual}},
    {"604800", {Body::Armour, Head::Helmet, Weapon::Axe, 0x7a8aa0, 0x9fc8f0, 0x3a2a22, fair, 0, usual}},
    {"604900",
     {Body::Robe, Head::Hair, Weapon::Staff, 0x3a2a34, 0x6a4a5a, 0xd8d8e0, tan, Cape | Beard, usual}},
    {"605000",
     {Body::Tunic, Head::Band, Weapon::Spear, 0x8a7a4a, 0xb03a30, 0xe0e0e0, tan, Ears | Cape, small}},
    {"605100", {Body::Robe, Head::Band, Weapon::Staff, 0xb8a888, 0xc2452e, 0x3a2a22, tan, 0, usual}},
    {"609700",
     {Body::Armour, Head::Helmet, Weapon::Hammer, 0x7a8490, 0xa03a2a, 0x8a5228, tan, Beard | Shield, small}},
    {"610200",
     {Body::Beast, Head::Horns, Weapon::None, 0xe0b040, 0xf4e0a0, 0xa87820, 0xd8a030, Wings | Snout | Tail,
      tall}},

    // Everybody else's hero, where pictures are simple.
    {"role_xiao_hei_ren",
     {Body::Tunic, Head::Hood, Weapon::None, 0x2a2a34, 0x3a3a48, 0x1c1c22, 0x24242c, 0, usual}},

    // Whom heroes call.
    {"bone_guard",
     {Body::Armour, Head::Helmet, Weapon::Sword, 0x6a4a9a, 0xb58aff, 0x3a2a4a, bone, Skull | Shield, 1.4f}},
    {"hound",
     {Body::Beast, Head::Bare, Weapon::None, 0xb8bcc8, 0xd8442f, 0x8a8e9a, 0xd0d4de, Ears | Snout | Tail,
      1.2f}},

    {"moss", {Body::Rock, Head::Crest, Weapon::Club, 0x8c7f6e, 0x55803c, 0x55803c, 0xb5cf5f, 0, 1.5f}},
    {"colossus", {Body::Giant, Head::Bare, Weapon::None, 0x6a4a30, 0x5a3e28, 0x4a3422, 0x9a744c, 0, 1.9f}},
    {"goblin", {Body::Tunic, Head::Bare, Weapon::Spear, 0x8a5a36, 0x6a4028, 0x4a3020, 0x86b84a, Ears, 1.5f}},
    {"wolf",
     {Body::Beast, Head::Crest, Weapon::None, 0x7d7f88, 0x9a3b2f, 0x5a5c66, 0x9a9ca6,
      Ears | Snout | Tail | Rider, 1.5f}},
    {"rat",
     {Body::Beast, Head::Bare, Weapon::None, 0x8b7360, 0xd99a94, 0x6b5340, 0xb89a84, Ears | Snout | Tail,
      1.1f}},
    {"boar", {Body::Beast, Head::Horns, Weapon::None, 0x6b4a38, 0xeae2cc, 0x3a2a22, 0x86604a, Snout, 1.5f}},
    {"spider", {Body::Crawler, Head::Bare, Weapon::None, 0x3b3f4a, 0xc2453a, 0x2a2c34, 0x5b4a6b, 0, 1.3f}},
    {"scorpion",
     {Body::Crawler, Head::Bare, Weapon::None, 0x4d7f96, 0xf2a03a, 0x2a5a70, 0x79b4c9, Tail, 1.3f}},
    {"bat", {Body::Flyer, Head::Bare, Weapon::None, 0x9a3b3b, 0x6b2430, 0x4a1a22, 0xc65a4e, Ears, 1.3f}},
    {"skeleton", {Body::Tunic, Head::Bare, Weapon::Sword, 0xa8a28e, 0x5a4a3a, 0x3b3f4a, bone, Skull, 1.7f}},
    {"ghost", {Body::Ghost, Head::Hood, Weapon::None, 0x9fc6d8, 0xc8e8f2, 0x7fa9c0, 0xe8fbff, 0, 1.7f}},
    {"ghoul", {Body::Tunic, Head::Bare, Weapon::None, 0x5a5468, 0x3b3f4a, 0x3a3a3a, 0xa3b08c, Ears, 1.6f}},
    {"orc", {Body::Armour, Head::Horns, Weapon::Axe, 0x7a3a2a, 0x8a2f2f, 0x2a2a2a, 0x6f9a52, 0, 1.8f}},
    {"troll", {Body::Giant, Head::Hair, Weapon::Club, 0x8a6a44, 0x6a4a34, 0x39463f, 0x7f9a86, Ears, 1.9f}},
    {"yeti", {Body::Giant, Head::Horns, Weapon::None, 0xdfe9ef, 0x6f8699, 0xf4f8fb, 0x9fbfd4, 0, 1.9f}},
    {"red_dragon",
     {Body::Beast, Head::Horns, Weapon::None, 0xb32a1f, 0xf08a2a, 0x7a1a18, 0xd8452a, Wings | Snout | Tail,
      tall}},
    {"black_dragon",
     {Body::Beast, Head::Horns, Weapon::None, 0x3a3450, 0x7a4ac0, 0x221d33, 0x544a73, Wings | Snout | Tail,
      tall}},
    {"white_dragon",
     {Body::Beast, Head::Horns, Weapon::None, 0xcfe4f4, 0x6fb8e8, 0x8fa8c0, 0xeaf6ff, Wings | Snout | Tail,
      tall}},
    {"warlord",
     {Body::Armour, Head::Crown, Weapon::Axe, 0x8a2f2f, 0xb02a2a, 0x2a2a2a, 0x7a9a56, Cape | Ears, 1.9f}},

    // What may lie on the way.
    {"thing/virtual_enemy_door",
     {Body::Door, Head::Bare, Weapon::None, 0x8d8a9c, 0x8a5a30, 0, 0x9a4ae8, 0, 2.3f}},
    {"thing/virtual_enemy_tunnel",
     {Body::Burrow, Head::Bare, Weapon::None, 0x8a6038, 0xa8a29a, 0, 0x1c1410, 0, 1.3f}},
    {"thing/virtual_enemy_heal",
     {Body::Spring, Head::Bare, Weapon::None, 0xa8a8b0, 0x3fd88a, 0, 0xc8ffe0, 0, 1.5f}},
    {"thing/ice", {Body::Ice, Head::Bare, Weapon::None, 0xc8efff, 0x8fd4f8, 0, 0, 0, 2.9f}},
};

// A figure without a row gets a look from its key, so that it differs from others.
FigureShape ShapeFromNumber(std::string_view key) {
    uint32_t number = engine::StableHash(key);
    const auto pick = [&](const auto& choices) {
        number = number * 1664525 + 1013904223;
        return choices[(number >> 16) % choices.size()];
    };
    constexpr std::array bodies = {Body::Tunic, Body::Robe, Body::Armour};
    constexpr std::array heads = {Head::Hair,  Head::LongHair,   Head::Helmet,     Head::Band,  Head::Hood,
                                  Head::Crown, Head::PointedHat, Head::FeatherHat, Head::Wreath};
    constexpr std::array weapons = {Weapon::Spear, Weapon::Sword, Weapon::Axe, Weapon::Staff, Weapon::Bow};
    constexpr std::array colors = {0xf2c14eu, 0x6b3fa0u, 0x2f7d5bu, 0x3a6bb0u,
                                   0xb8433au, 0x8a5a34u, 0xd8e0e8u};
    constexpr std::array hairs = {0x5a3a24u, 0xf0d080u, 0xa04a22u, 0x2a2422u, 0xe4e4eau};
    constexpr std::array skins = {fair, tan, 0xc99468u};
    FigureShape shape;
    if (key.starts_with("wing/")) {
        shape.body = Body::Nobody;
        shape.gear = pick(colors);
        shape.extras = Wings;
        return shape;
    }
    if (key.starts_with("pet/")) {
        constexpr std::array furs = {0xf4efe2u, 0xf2c98au, 0xc9d8f0u, 0xd8b0e0u, 0xa8d8a0u};
        constexpr std::array crests = {Head::Crest, Head::Horns, Head::Wreath};
        shape.body = Body::Beast;
        shape.head = pick(crests);
        shape.cloth = shape.skin = pick(furs);
        shape.gear = shape.hair = pick(colors);
        shape.extras = Ears | Tail;
        shape.height = 1.3f;
        return shape;
    }
    shape.body = pick(bodies);
    shape.head = pick(heads);
    shape.weapon = pick(weapons);
    shape.cloth = pick(colors);
    shape.gear = pick(colors);
    shape.hair = pick(hairs);
    shape.skin = pick(skins);
    shape.extras = Cape;
    return shape;
}

}  // namespace

FigureShape ShapeOf(std::string_view key) {
    const auto known = std::find_if(std::begin(known_figures), std::end(known_figures), [&](const auto& row) {
        return key.find(row.word) != std::string_view::npos;
    });
    return known == std::end(known_figures) ? ShapeFromNumber(key) : known->shape;
}

std::vector<std::string_view> KnownFigures() {
    std::vector<std::string_view> words;
    for (const KnownFigure& row : known_figures) words.push_back(row.word);
    return words;
}

}  // namespace game
