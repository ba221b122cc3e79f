#pragma once

#include <string_view>

#include "engine/core/ref.h"

namespace engine {

class CopyMap;
class SceneObject;

// What a figure without art does while it plays something: it breathes, hops, lunges or falls over, by the
// words in the name. It moves an object that exists for nothing else, below the one that others place.
class PlainMotion {
  public:
    enum class Room {
        Deep,  // it lunges forwards
        Flat,  // it's seen from the side, and lunges to the right
    };

    // `size` is the height of the figure, in the body's own units.
    void SetBody(const Ref<SceneObject>& body, float size = 1, Room room = Room::Deep) {
        body_ = body;
        size_ = size;
        room_ = room;
    }
    const Ref<SceneObject>& Body() const { return body_; }
    // Time in lengths of the clip.
    void Show(std::string_view name, double time) const;
    void Follow(const CopyMap& copies);

  private:
    Ref<SceneObject> body_;
    float size_ = 1;
    Room room_ = Room::Deep;
};

}  // namespace engine
