#include "ui/payment/vip_badge.h"

#include <algorithm>
#include <array>
#include <string>

#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(VipBadge, img_bg, img_lv);

void VipBadge::Show(int32_t lv) {
    // Every second level has another metal, beginning with these.
    static constexpr std::array metals = {engine::Hex(0x8a97a8), engine::Hex(0xc98a5a), engine::Hex(0xd5dee8),
                                          engine::Hex(0xf9c65a)};
    const auto metal = static_cast<size_t>(std::max(0, (lv + 1) / 2));
    img_bg->SetTint(metals[std::min(metal, metals.size() - 1)]);
    img_lv->SetValue(std::to_string(lv));
}

}  // namespace game
