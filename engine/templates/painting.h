#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/render/texture.h"
#include "engine/ui/graphic.h"

namespace engine {

// A picture that a graphic shows if there is art for it. Nothing takes its place: without it the graphic
// paints something of its own.
class Painting {
  public:
    explicit Painting(std::string address = {}) : address_(std::move(address)) {}
    // A copy loads for itself.
    Painting(const Painting& other) : address_(other.address_) {}
    Painting& operator=(const Painting&) = delete;
    ~Painting() {
        if (load_) load_->Release();
    }

    // Begins to load it as soon as the device has it; `repaint` is called when it has come. Whoever shows it
    // asks each time he is shown.
    void Want(Callback<void()> repaint) {
        if (load_ || address_.empty() || !Assets::Current().HasFile<Texture>(address_)) return;
        load_ = Assets::Current().Load<Texture>(address_);
        load_->WhenDone(std::move(repaint));
    }
    // Null until then.
    Ref<Texture> Picture() const { return load_ ? load_->Result() : Ref<Texture>(); }

  private:
    std::string address_;
    std::shared_ptr<Loaded<Texture>> load_;
};

}  // namespace engine
