#pragma once

namespace engine {

// What a component of a widget derives from that may make something else of a press than a click, as a long
// press does.
class PressTaker {
  public:
    virtual ~PressTaker() = default;
    // Told of each press on the widget, and on those that lie on it.
    virtual void BeginPress() = 0;
    // Whether it has made something else of the one that ends now.
    virtual bool HasTakenPress() const = 0;
};

}  // namespace engine
