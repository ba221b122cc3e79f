#include "engine/templates/painting.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/render/picture_part.h"

namespace engine {

Painting::~Painting() {
    Release();
}

void Painting::SetAddress(std::string address) {
    if (address == address_) return;
    Release();
    address_ = std::move(address);
    if (repaint_) Look();
}

void Painting::Release() {
    for (Load* load : {&load_, &coming_}) {
        if (*load) std::exchange(*load, nullptr)->Release();
    }
}

void Painting::Want(Callback<void()> repaint) {
    repaint_ = std::move(repaint);
    Signal<>& new_files = Assets::Current().new_files;
    new_files.Remove(Bind<&Painting::Look>(this));
    new_files.Add(Bind<&Painting::Look>(this));
    Look();
}

Ref<Texture> Painting::For(Vec2 size) {
    // In steps, so that a window that grows doesn't ask for it again with each pixel.
    constexpr float step = 128;
    const auto rounded = [](float length) { return std::ceil(length / step) * step; };
    room_ = {std::max(room_.x, rounded(size.x)), std::max(room_.y, rounded(size.y))};
    if (fits_place_) Look();
    return Picture();
}

void Painting::Look() {
    if (address_.empty() || (fits_place_ && room_ == Vec2()) || !Assets::Current().HasFile<Texture>(address_))
        return;
    const std::string wanted =
        fits_place_ ? Concat(address_, '@', static_cast<int>(room_.x), 'x', static_cast<int>(room_.y))
                    : address_;
    const Load& latest = coming_ ? coming_ : load_;
    if (latest && latest->Address() == wanted && !latest->StandsIn()) return;
    if (coming_) coming_->Release();
    coming_ = Assets::Current().Load<Texture>(wanted);
    coming_->WhenDone([self = Ref(this), load = std::weak_ptr(coming_)] {  // a load doesn't hold itself
        if (self) self->Land(load.lock());
    });
}

void Painting::Land(const Load& load) {
    if (load != coming_) return;
    if (load_) load_->Release();
    load_ = std::exchange(coming_, nullptr);
    if (repaint_) repaint_();
}

Rect Painting::PartFor(Vec2 size) const {
    return engine::PartFor(size, *Picture());
}

}  // namespace engine
