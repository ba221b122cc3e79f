#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/assets/asset_load.h"
#include "engine/core/callback.h"
#include "engine/math/vector.h"
#include "engine/render/texture.h"

namespace engine {

// A picture that a graphic shows if there is art for it. Nothing takes its place: without it the graphic
// paints something of its own.
class Painting : public Referable {
  public:
    explicit Painting(std::string address = {}) : address_(std::move(address)) {}
    // A copy loads for itself.
    Painting(const Painting& other) : Referable(), address_(other.address_), fits_place_(other.fits_place_) {}
    Painting& operator=(const Painting&) = delete;
    ~Painting();

    void SetAddress(std::string address);
    // Of one that is only seen in small places, no more is kept in memory than they need. It's loaded when
    // For() has named the first.
    void FitPlace() { fits_place_ = true; }

    // Loads it as soon as the device has it, and calls `repaint`, if there is one, when it has come.
    void Want(Callback<void()> repaint);
    // For a place of this size in pixels. Null until it has come.
    Ref<Texture> For(Vec2 size);
    // Null until then.
    Ref<Texture> Picture() const { return load_ && !load_->StandsIn() ? load_->Result() : Ref<Texture>(); }
    // The part of it that has the shape of a place with this size, from its middle.
    Rect PartFor(Vec2 size) const;

  private:
    using Load = std::shared_ptr<Loaded<Texture>>;

    void Look();
    void Land(const Load& load);
    void Release();

    std::string address_;
    bool fits_place_ = false;
    Vec2 room_;  // of the largest place so far, roughly
    Load load_;
    Load coming_;  // takes its place
    Callback<void()> repaint_;
};

}  // namespace engine
