#include "ui/tower/tower_screen.h"

#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"

namespace game {

void TowerScreen::ShowSign(const Widget<Picture>& picture, const std::string& address,
                           const engine::Color& color) {
    if (engine::Assets::Current().HasFile<engine::Texture>(address)) {
        picture->SetTint({});
        SetAddressableRawImage(picture, address);
    } else {
        picture->SetTint(color);
        picture->SetSprite({.name = engine::IconNamedIn(address)});
    }
}

}  // namespace game
