#include "ui/star_map/constellations.h"

#include <iterator>

namespace game {

namespace {

using StarWay = Constellation::Way;
using engine::Vec2;

// The book: eight arms around an open page. Its inner stars are open from the start.
constexpr Vec2 book[] = {{0, -112}, {0, -222},  {112, -79},  {212, -157}, {158, 0},   {300, 0},
                         {112, 79}, {212, 157}, {0, 112},    {0, 222},    {-112, 79}, {-212, 157},
                         {-158, 0}, {-300, 0},  {-112, -79}, {-212, -157}};
constexpr StarWay book_ways[] = {{0, 1}, {2, 3}, {4, 5}, {6, 7}, {8, 9},  {10, 11}, {12, 13}, {14, 15},
                                 {0, 2}, {2, 4}, {4, 6}, {6, 8}, {8, 10}, {10, 12}, {12, 14}, {14, 0}};

// The ore: a cut stone.
constexpr Vec2 ore[] = {{0, 232},     {-105, 135}, {105, 135},  {-205, 40}, {205, 40},
                        {0, 50},      {-292, -70}, {-110, -62}, {110, -62}, {292, -70},
                        {-178, -188}, {0, -196},   {178, -188}};
constexpr StarWay ore_ways[] = {{0, 1}, {0, 2}, {1, 3},  {2, 4},  {1, 5},  {2, 5},  {3, 6},  {5, 7},
                                {5, 8}, {4, 9}, {6, 10}, {7, 10}, {7, 11}, {8, 11}, {8, 12}, {9, 12}};

// The crown.
constexpr Vec2 crown[] = {{0, 225},  {-140, 200}, {140, 200}, {-255, 120},  {255, 120},  {0, 105}, {-292, -5},
                          {292, -5}, {-122, 10},  {122, 10},  {-212, -150}, {212, -150}, {0, -206}};
constexpr StarWay crown_ways[] = {{0, 1}, {0, 2},  {0, 5},  {1, 3},  {2, 4},  {3, 6},  {4, 7}, {5, 8},
                                  {5, 9}, {6, 10}, {8, 10}, {7, 11}, {9, 11}, {8, 12}, {9, 12}};

// The wheat: an ear.
constexpr Vec2 wheat[] = {{0, 235},    {0, 118},   {-160, 190}, {160, 190},   {-190, 72},  {190, 72}, {0, 0},
                          {-190, -48}, {190, -48}, {0, -112},   {-155, -170}, {155, -170}, {0, -232}};
constexpr StarWay wheat_ways[] = {{0, 1}, {0, 2}, {0, 3}, {1, 4},  {1, 5},  {1, 6},
                                  {6, 7}, {6, 8}, {6, 9}, {9, 10}, {9, 11}, {9, 12}};

// The bow, drawn, with an arrow in it.
constexpr Vec2 bow[] = {{0, 243},    {-112, 192}, {112, 192}, {0, 131},     {-217, 120}, {217, 120},
                        {-100, 55},  {100, 55},   {-290, 23}, {290, 23},    {0, -43},    {-114, -142},
                        {114, -142}, {-304, -92}, {304, -92}, {-242, -198}, {242, -198}, {0, -232}};
constexpr StarWay bow_ways[] = {{0, 1},   {0, 2},   {0, 3},   {1, 4},   {2, 5},   {3, 6},   {3, 7},
                                {4, 8},   {5, 9},   {6, 10},  {7, 10},  {8, 13},  {9, 14},  {13, 15},
                                {14, 16}, {10, 11}, {10, 12}, {11, 15}, {12, 16}, {11, 17}, {12, 17}};

// The body: a person who reaches for the sky.
constexpr Vec2 body[] = {{0, 0},     {0, -115},   {0, -230},    {-130, -75}, {130, -75},
                         {-232, 10}, {232, 10},   {-304, -105}, {304, -105}, {-92, 112},
                         {92, 112},  {-160, 222}, {160, 222}};
constexpr StarWay body_ways[] = {{0, 1}, {1, 2}, {0, 3}, {0, 4},  {3, 5},  {4, 6},
                                 {5, 7}, {6, 8}, {0, 9}, {0, 10}, {9, 11}, {10, 12}};

constexpr Constellation parts[] = {
    {},
    {book, book_ways},
    {ore, ore_ways},
    {crown, crown_ways},
    {wheat, wheat_ways},
    {bow, bow_ways},
    {body, body_ways},
};

}  // namespace

Constellation Constellation::Of(StarMapType type) {
    const auto part = static_cast<size_t>(type);
    return part < std::size(parts) ? parts[part] : Constellation();
}

}  // namespace game
