#include "app/scripts/yvk_res.h"

#include "engine/render/texture.h"
#include "engine/script/script_object.h"
#include "engine/ui/picture.h"

template <>
constexpr engine::ObjectFamily engine::family_of<engine::Texture>{
    [](const Referable&) { return std::string("Texture"); }, "Texture"};

namespace game {

namespace {

using engine::Callback;
using engine::Picture;
using engine::SceneObject;
using engine::Texture;

void LoadTexture(const std::string& address, const Callback<void(Texture*)>& loaded) {
    YVKRes::Load<Texture>(address, loaded);
}
void LoadObject(const std::string& address, const Callback<void(SceneObject*)>& loaded) {
    YVKRes::Load<SceneObject>(address, loaded);
}
void SetTexture(Picture& picture, Texture* texture) {
    picture.SetTexture(texture);
}

constexpr engine::ScriptOffer asset_rows[] = {
    {"YVKRes", "LoadTexture", engine::Bound<&LoadTexture>},
    {"YVKRes", "LoadObject", engine::Bound<&LoadObject>},
    {"Picture", "SetTexture", engine::Bound<&SetTexture>},
};

}  // namespace

const std::span<const engine::ScriptOffer> asset_offers = asset_rows;

}  // namespace game
