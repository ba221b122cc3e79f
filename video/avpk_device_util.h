#pragma once

#include <cstdint>
#include <string>

namespace game {

enum class HardwareAccelMode { Auto, DisableOES, ForceSoftware };
enum class GammaMode { Auto, ForceOn, ForceOff };

// What players have chosen for films on their device. Here the processor decodes all of them, in the colours
// of the screen, so that nothing depends on it.
struct AvpkDeviceUtil {
    static inline HardwareAccelMode HardwareAccel = HardwareAccelMode::Auto;
    static inline GammaMode GammaOverride = GammaMode::Auto;

    // Whether the colours of a film have to be changed for the screen.
    static bool ShouldApplyGamma() { return GammaOverride == GammaMode::ForceOn; }
};

// How packed films are played in general.
struct AvpkPlayerConfig {
    enum class SourceType { StreamingAssets, PersistentData, Fallback };

    SourceType defaultSourceType = SourceType::Fallback;
    std::string persistentDataSubPath;  // of downloaded ones
    int32_t localServerPort = 18888;
    bool autoStartLocalServer = true;
    bool loopBackground = true;
    bool autoPlay = true;
    bool enableDebugLog = false;
};

}  // namespace game
