#include "engine/templates/painting.h"

#include <algorithm>

#include "engine/assets/assets.h"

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
    if (load_) std::exchange(load_, nullptr)->Release();
}

void Painting::Want(Callback<void()> repaint) {
    repaint_ = std::move(repaint);
    Signal<>& new_files = Assets::Current().new_files;
    new_files.Remove(Bind<&Painting::Look>(this));
    new_files.Add(Bind<&Painting::Look>(this));
    Look();
}

void Painting::Look() {
    if (load_ && !load_->StandsIn()) return;
    Release();
    if (address_.empty() || !Assets::Current().HasFile<Texture>(address_)) return;
    load_ = Assets::Current().Load<Texture>(address_);
    if (repaint_) load_->WhenDone(repaint_);
}

Rect Painting::PartFor(Vec2 size) const {
    const Ref<Texture> picture = Picture();
    const float wanted = size.x / size.y;
    const float own = static_cast<float>(picture->Width()) / static_cast<float>(picture->Height());
    const Vec2 part = {std::min(1.0f, wanted / own), std::min(1.0f, own / wanted)};
    return {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y};
}

}  // namespace engine
