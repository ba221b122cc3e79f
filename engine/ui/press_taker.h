#pragma once

namespace engine {

// What a component of a widget derives from that may make something else of a press than a click, as a long
// press does.
class PressTaker {
  public:
    virtual ~PressTaker() = default;
    // Whether it has done so with the one that ends now.
    virtual bool HasTakenPress() const = 0;
};

}  // namespace engine
