#include "ui/scripts/zq_runtime_utils.h"

#include "app/assets/download_sync_keeper.h"
#include "app/text/text_of.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/script/script_object.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

using engine::Vec3;
using Keeper = DownloadSyncKeeper;

namespace {

Keeper::Size SizeOf(std::optional<bool> has_native_size) {
    return has_native_size.value_or(false) ? Keeper::Size::Native : Keeper::Size::Kept;
}
Keeper::Meanwhile MeanwhileOf(std::optional<bool> has_notice) {
    return has_notice.value_or(false) ? Keeper::Meanwhile::Notice : Keeper::Meanwhile::Nothing;
}

}  // namespace

void ZQRuntimeUtils::SetAddressableRawImage(Picture& picture, const std::string& image_url,
                                            std::optional<bool> has_native_size,
                                            std::optional<bool> has_notice) {
    Keeper::SetAddressableRawImage(picture, image_url, SizeOf(has_native_size), MeanwhileOf(has_notice));
}

void ZQRuntimeUtils::SetRawImage(Picture& picture, const std::string& icon_url) {
    SetAddressableRawImage(picture, icon_url);
}

void ZQRuntimeUtils::SetImage(Picture& picture, const std::string& image_url,
                              std::optional<bool> has_native_size, std::optional<bool> has_notice) {
    SetAddressableRawImage(picture, image_url, has_native_size, has_notice);
}

void ZQRuntimeUtils::SetUrlRawImage(Picture& picture, const std::string& image_url,
                                    std::optional<bool> has_native_size, std::optional<bool> has_notice) {
    Keeper::SetUrlRawImage(picture, image_url, SizeOf(has_native_size), MeanwhileOf(has_notice));
}

void ZQRuntimeUtils::CommonErrorUI(int32_t err_code) {
    const MainSceneCanvasUI* const hall = MainSceneCanvasUI::Instance();
    if (!hall || !hall->error_ui) return;
    hall->error_ui->OpenError(TextOf(engine::Concat("KEY_ERROR_", err_code)), TextOf("SYSTEM_TIPS_1"));
}

void ZQRuntimeUtils::DoMove(SceneObject& object, Vec3 end, float duration) {
    engine::PlayTween(engine::MoveToWorld(object, end, duration));
}

void ZQRuntimeUtils::DoLocalMove(SceneObject& object, Vec3 end, float duration) {
    engine::PlayTween(engine::MoveTo(object, end, duration));
}

void ZQRuntimeUtils::DoJump(SceneObject& object, Vec3 end, float jump_power, int32_t jumps, float duration) {
    const Vec3 below = object.Parent() ? object.Parent()->ToLocal(end) : end;
    engine::PlayTween(engine::JumpTo(object, below, jump_power, jumps, duration));
}

Vec3 ZQRuntimeUtils::CovertUIPos(const SceneObject& target, const SceneObject& root) {
    const Vec3 place = root.ToLocal(target.Position());
    return {place.x, place.y, 0};
}

namespace {

using engine::Bound;
constexpr engine::ScriptOffer utility_functions[] = {
    {"ZQRuntimeUtils", "SetAddressableRawImage", Bound<&ZQRuntimeUtils::SetAddressableRawImage>},
    {"ZQRuntimeUtils", "SetRawImage", Bound<&ZQRuntimeUtils::SetRawImage>},
    {"ZQRuntimeUtils", "SetImage", Bound<&ZQRuntimeUtils::SetImage>},
    {"ZQRuntimeUtils", "SetUrlRawImage", Bound<&ZQRuntimeUtils::SetUrlRawImage>},
    {"ZQRuntimeUtils", "CommonErrorUI", Bound<&ZQRuntimeUtils::CommonErrorUI>},
    {"ZQRuntimeUtils", "DoMove", Bound<&ZQRuntimeUtils::DoMove>},
    {"ZQRuntimeUtils", "DoLocalMove", Bound<&ZQRuntimeUtils::DoLocalMove>},
    {"ZQRuntimeUtils", "DoJump", Bound<&ZQRuntimeUtils::DoJump>},
    {"ZQRuntimeUtils", "CovertUIPos", Bound<&ZQRuntimeUtils::CovertUIPos>},
};

}  // namespace

const std::span<const engine::ScriptOffer> runtime_utils_offers = utility_functions;

}  // namespace game
