#pragma once

#include <cstdint>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/resources.h"

namespace game {

// The pages of the emoji picker in chats.
class EmojiConfigManager : public tolvi::ManifestData<EmojiConfigManager, EmojiConfigVO> {
  public:
    const tolvi::Rows<EmojiDataVO>& GetEmojiConfigData() const { return Data().emoji_sum; }
    // The first or last page when there is no such page.
    const EmojiDataVO* GetEmojiPageConfigData(int32_t page) const {
        return NearestRow(Data().emoji_sum, page);
    }
};

}  // namespace game
