#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/vector.h"
#include "engine/render/damage.h"
#include "engine/render/paint_list.h"
#include "engine/render/quad_drawer.h"

namespace engine {

// Where and how a list is drawn.
struct Placement {
    static constexpr Rect everywhere = {-1e6f, -1e6f, 2e6f, 2e6f};

    // Of the list's origin; to whole pixels unless the list is turned, so that it stays sharp.
    Vec2 offset = {};
    float scale = 1;    // for movement; what is to stay larger is sharper when the list is made larger
    float degrees = 0;  // counter-clockwise about its origin
    float opacity = 1;
    Rect clip = everywhere;  // to whole pixels

    constexpr bool operator==(const Placement&) const = default;
};

// What is on the framebuffer before the lists are drawn.
enum class Under {
    LastFrame,  // the picture that this painter left there
    Other,      // something that has been drawn anew: a battle, a film
};

// Draws lists, the later ones over the earlier. It compares them with those of the last frame and touches
// only the parts of the screen that look different; a screen on which nothing happens costs next to nothing.
// Needs the context of a host.
class Painter {
  public:
    void Begin(int width, int height, Under under = Under::LastFrame);
    // The list has to live, unchanged, until End.
    void Draw(const PaintList& list, const Placement& placement = {});
    // Draws into the framebuffer that is bound. False when there was nothing to do.
    bool End();

    // In the last frame.
    int Quads() const { return drawer_.Quads(); }
    int DrawCalls() const { return drawer_.DrawCalls(); }

  private:
    struct Entry {
        const PaintList* list;
        LifeMark life;
        uint64_t revision;
        uint64_t textures;
        Placement placement;
        Rect area;   // on the screen
        Rect solid;  // the part of it behind which nothing can be seen

        bool LooksLike(const Entry& other) const {
            return revision == other.revision && textures == other.textures && placement == other.placement;
        }
    };

    void Compare();
    size_t FirstSeen(const Rect& area) const;
    void DrawInside(const Entry& entry, const Rect& damaged);

    QuadDrawer drawer_;
    Damage damage_;
    std::vector<Entry> entries_;
    std::vector<Entry> last_entries_;
    std::vector<Quad> placed_;  // kept for its memory
    PaintList black_;           // covers what the last frame left
    int width_ = 0;
    int height_ = 0;
    bool everything_ = true;
};

}  // namespace engine
