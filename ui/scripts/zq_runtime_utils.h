#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/script/sandbox.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Functions that scripts' screens often need.
class ZQRuntimeUtils {
  public:
    // Loads a published picture by its path. Does nothing if it's shown already.
    static void SetAddressableRawImage(Picture& picture, const std::string& image_url,
                                       std::optional<bool> has_native_size = {},
                                       std::optional<bool> has_notice = {});
    static void SetRawImage(Picture& picture, const std::string& icon_url);
    static void SetImage(Picture& picture, const std::string& image_url, std::optional<bool> has_native_size,
                         std::optional<bool> has_notice);
    // Loads a picture from any address.
    static void SetUrlRawImage(Picture& picture, const std::string& image_url,
                               std::optional<bool> has_native_size, std::optional<bool> has_notice);

    // Explains an error code of the server. Only works in the hall.
    static void CommonErrorUI(int32_t err_code);

    static void DoMove(SceneObject& object, engine::Vec3 end, float duration);       // in the world
    static void DoLocalMove(SceneObject& object, engine::Vec3 end, float duration);  // below its parent
    static void DoJump(SceneObject& object, engine::Vec3 end, float jump_power, int32_t jumps,
                       float duration);

    // The place of an object of the interface, relative to another one.
    static engine::Vec3 CovertUIPos(const SceneObject& target, const SceneObject& root);
};

extern const std::span<const engine::ScriptOffer> runtime_utils_offers;

}  // namespace game
