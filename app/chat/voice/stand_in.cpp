#include "app/chat/voice/stand_in.h"

#include "engine/io/files.h"

namespace game {

std::optional<std::shared_ptr<const engine::Sound>> StandIn(const std::string& file) {
    constexpr int longest = 60;  // seconds
    if (file.empty()) return nullptr;
    const std::optional<engine::Bytes> bytes = engine::ReadFile(file);
    if (std::shared_ptr<const engine::Sound> sound = bytes ? engine::DecodeSound(*bytes, longest) : nullptr)
        return sound;
    return std::nullopt;
}

}  // namespace game
