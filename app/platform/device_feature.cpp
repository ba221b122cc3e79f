#include <cmath>
#include <cstdio>
#include <optional>

#include "app/feature.h"
#include "engine/audio/audio_clip.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/http.h"

namespace game {

namespace {

bool ReadPosition(const char* text) {
    engine::PlaceOnEarth position;
    const bool is_place = std::sscanf(text, "%f,%f", &position.latitude, &position.longitude) == 2 &&
                          std::abs(position.latitude) <= 90 && std::abs(position.longitude) <= 180;
    if (is_place) engine::Device().position = position;
    return is_place;
}
bool ReadPicture(const char* path) {
    engine::Device().picture = path;
    return engine::FileExists(path);
}
bool ReadMicrophone(const char* path) {
    engine::Device().microphone = path;
    const std::optional<engine::Bytes> sound = engine::ReadFile(path);
    return sound && engine::DecodeSound(*sound, 1);
}
bool ReadSpeakers(const char* path) {
    engine::Device().speakers = path;
    return *path != '\0';
}
bool ReadCamera(const char* path) {
    engine::Device().camera = path;
    return engine::FileExists(path);
}
bool ReadSpeech(const char* url) {
    engine::Device().speech = engine::NormalizeUrl(url);
    return !engine::Device().speech.empty();
}

constexpr LaunchOption options[] = {
    {"--position", "LATITUDE,LONGITUDE", "where the player is; without it nobody is told", ReadPosition},
    {"--picture", "FILE", "what is chosen where a picture of the player's own is wanted", ReadPicture},
    {"--microphone", "FILE", "a sound, OGG or WAV, that is heard in place of the microphone", ReadMicrophone},
    {"--speakers", "FILE", "a WAV file that gets what would be heard, in place of the speakers",
     ReadSpeakers},
    {"--camera", "FILE", "a picture that is seen in place of what is before the camera", ReadCamera},
    {"--speech", "URL", "what turns speech into text, as http://127.0.0.1:8000/v1/audio/transcriptions",
     ReadSpeech},
};

}  // namespace

namespace features {
extern const Feature device{.options = options};
}

}  // namespace game
