#include "ui/rewards/resource_icon.h"

#include <algorithm>
#include <iterator>

#include "app/text/asset_paths.h"

namespace game {

namespace {

using engine::Hex;

struct ResourceLook {
    int32_t type;
    const char* icon;
    engine::Color color;
};
constexpr ResourceLook looks[] = {
    {0, "two-coins", Hex(0xb4cdf5)},  {1, "cut-diamond", Hex(0x1bc9ff)}, {2, "spectre", Hex(0xd2a8ff)},
    {19, "laurels", Hex(0x4fbf7a)},   {21, "brick-pile", Hex(0xe0915d)}, {22, "metal-bar", Hex(0xff7b72)},
    {-1, "two-coins", Hex(0x9db2cc)},  // all others
};

const ResourceLook& LookOf(int32_t type) {
    const auto look = std::find_if(std::begin(looks), std::end(looks),
                                   [&](const ResourceLook& look) { return look.type == type; });
    return look == std::end(looks) ? looks[std::size(looks) - 1] : *look;
}

}  // namespace

engine::Color ResourceColor(int32_t type) {
    return LookOf(type).color;
}

void ShowResourceIcon(const Widget<Picture>& picture, int32_t type) {
    const ResourceLook& look = LookOf(type);
    DownloadSyncKeeper::SetAddressableRawImage(picture, AssetPaths::GetResourceIconName(type),
                                               {.name = look.icon, .color = look.color});
}

}  // namespace game
