#pragma once

#include <cstdint>
#include <fstream>
#include <span>
#include <string>

namespace engine {

// What stands before the samples of a WAV file, which are numbers of 16 bits and take so many bytes.
std::string WavHead(int rate, int channels, uint32_t bytes);

// A sound file that grows. It can be read at any time, also when the program never ends it: then a moment of
// it may be missing.
class WavFile {
  public:
    // Both sides, at Mixer::rate.
    explicit WavFile(const std::string& path);
    ~WavFile();
    WavFile(const WavFile&) = delete;

    bool Works() const { return file_.good(); }
    void Write(std::span<const float> both_sides);

  private:
    void WriteHead();

    std::ofstream file_;
    uint32_t size_ = 0;   // bytes of samples
    uint32_t known_ = 0;  // the same, that the head tells of
};

}  // namespace engine
