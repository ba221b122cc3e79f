#include "engine/templates/picture_loader.h"

#include <utility>

#include "engine/assets/placeholder.h"
#include "engine/scene/scene_object.h"

namespace engine {

void PictureLoader::Show(const std::string& address, Size size, Callback<void()> done) {
    if (address.find_first_not_of(" \t\r\n") == std::string::npos || address == "empty") return;
    address_ = address;
    size_ = size;
    if (created_) Begin(std::move(done));
}

void PictureLoader::OnCreate() {
    created_ = true;
    Assets::Current().new_files.Add(Bind<&PictureLoader::OnNewFiles>(this));
    if (!address_.empty()) Begin({});
}

void PictureLoader::OnDestroy() {
    if (load_) load_->Release();
}

void PictureLoader::Begin(Callback<void()> done) {
    // The new one first: when both are the same asset, it stays loaded.
    const Load load = Assets::Current().Load<Texture>(address_);
    if (load_) load_->Release();
    load_ = load;
    if (const Ref<Texture> early = load->Early()) {
        Put(early);
    } else if (address_.starts_with("engine/")) {
        // Made, not read: nothing stands in for it, not even for a frame.
        Put(Assets::Current().BuiltIn<Texture>(address_));
    } else if (auto* picture = Object().Get<Picture>()) {
        // What is on its way comes at once: a huge icon that flashes for a moment is worse than none.
        const bool comes = Assets::Current().HasFile<Texture>(address_);
        picture->SetSprite({.name = comes ? "" : PlaceholderFor(address_).icon});
    }
    load->WhenDone([self = Ref(this), load, done = std::move(done)] {
        if (self) self->Land(load, done);
    });
}

void PictureLoader::OnNewFiles() {
    if (load_ && load_->StandsIn() && Assets::Current().HasFile<Texture>(address_)) Begin({});
}

void PictureLoader::Land(const Load& load, const Callback<void()>& done) {
    if (load != load_ || !load->Succeeded() || !Object().Get<Picture>()) return;
    Put(load->Result());
    if (done) done();
}

void PictureLoader::Put(const Ref<Texture>& texture) {
    auto* picture = Object().Get<Picture>();
    if (!picture) return;
    picture->SetSprite({.name = address_, .texture = texture});
    if (size_ == Size::Native) picture->UseNativeSize();
}

}  // namespace engine
