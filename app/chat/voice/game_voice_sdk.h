#pragma once

#include <map>
#include <memory>
#include <string>

#include "app/chat/voice/game_voice.h"
#include "engine/audio/microphone.h"
#include "engine/core/ref.h"
#include "engine/io/http.h"

namespace game {

// The microphone and the speakers of this machine, and files that the server keeps for all.
class GameVoiceSdk final : public IGameVoice, public engine::Referable {
  public:
    bool HasMicrophone() const override;
    bool HasRecogniser() const override;

    void Poll() override;
    int32_t StartRecording() override;
    int32_t StartRecordingWithStreamingRecognition() override;
    std::string StopRecording() override;
    void CancelRecording() override;
    bool IsRecording() const override { return microphone_ != nullptr; }
    void PlayRecordFile(const std::string& path) override;
    void StopPlayFile() override;
    float GetPlayed() const override;
    void UploadRecordFile(const std::string& path) override;
    void TakeUploaded(const S2C_FilePathHolder& stored) override;
    void DownloadRecordedFile(const std::string& url, const std::string& path) override;
    void SpeechToText(const std::string& url, const Told& told) override;

    int32_t GetDuration(const std::string& path) const override;
    int64_t GetSize(const std::string& path) const override;
    int32_t GetMicLevel() const override { return level_; }
    int32_t GetMicVolume() const override;
    int32_t GetSpeakerLevel() const override;

  private:
    struct Upload {
        std::string path;
        double patience = 0;  // until then the answer has to be there
    };

    std::string NewFile();
    void Recognise(const engine::Sound& said, const std::string& path, const Recognised& recognised);
    void StopAsking();
    void Send(const std::string& path, engine::ByteView file);
    static float SpeakerVolume();
    void Play(const std::string& path, const std::shared_ptr<const engine::Sound>& sound);

    std::unique_ptr<engine::Microphone> microphone_;  // while it hears
    int32_t level_ = 0;
    int64_t last_file_ = 0;  // seconds, of its name

    bool becomes_text_ = false;  // what the microphone hears
    double asked_ = 0;           // when the recogniser was asked last
    bool is_asked_ = false;      // and hasn't answered yet
    int64_t question_ = 0;       // counts what it has been asked
    engine::HttpClient::Handle request_;

    std::string playing_;  // or still to be read; empty: nothing
    int64_t play_ = 0;     // counts what has been asked for
    std::shared_ptr<const engine::Sound> sound_;
    int64_t voice_ = 0;  // of the mixer
    float heard_ = 0;    // its volume
    double began_ = 0;   // by the clock's real time, as all others

    std::map<std::string, Upload> uploads_;  // by their keys
};

}  // namespace game
