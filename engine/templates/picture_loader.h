#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/core/callback.h"
#include "engine/render/texture.h"
#include "engine/ui/picture.h"

namespace engine {

// Shows assets by their address on the picture of its object. The latest request counts, whatever comes
// first; until then an icon stands in, unless somebody has loaded the same already. What is no longer shown
// is released.
//
//     ShowAsset(avatar_image, "hero/600100/icon");
class PictureLoader final : public Component {
  public:
    enum class Size { Kept, Native };  // of the widget

    static PictureLoader& Of(const Picture& picture) { return picture.Object().GetOrAdd<PictureLoader>(); }

    PictureLoader() = default;
    // A copy loads for itself.
    PictureLoader(const PictureLoader& other)
        : Component(other), address_(other.address_), size_(other.size_) {}

    // `done` is called once it's seen, and never if another request comes between. A blank address changes
    // nothing, and neither does "empty", which stands for pictures that nobody has chosen.
    void Show(const std::string& address, Size size = Size::Kept, Callback<void()> done = {});
    // What is shown or will be.
    const std::string& Address() const { return address_; }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    using Load = std::shared_ptr<Loaded<Texture>>;

    void Begin(Callback<void()> done);
    void OnNewFiles();
    void Land(const Load& load, const Callback<void()>& done);
    void Put(const Ref<Texture>& texture);

    std::string address_;
    Size size_ = Size::Kept;
    bool created_ = false;
    Load load_;
};

// On an absent widget it does nothing.
inline void ShowAsset(const Ref<Picture>& picture, const std::string& address,
                      PictureLoader::Size size = PictureLoader::Size::Kept, Callback<void()> done = {}) {
    if (picture) PictureLoader::Of(*picture).Show(address, size, std::move(done));
}

}  // namespace engine
