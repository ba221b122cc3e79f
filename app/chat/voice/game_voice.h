#pragma once

#include <cstdint>
#include <string>

#include "engine/core/signal.h"

namespace game {

struct S2C_FilePathHolder;

// Records what the player says into files, sends them, and plays those of others. Codes are 0 when all went
// well. Main thread only.
class IGameVoice {
  public:
    using Told = engine::Callback<void(const std::string& text)>;

    virtual ~IGameVoice() = default;

    virtual bool HasMicrophone() const = 0;
    // Whether anything turns what is said into text.
    virtual bool HasRecogniser() const = 0;

    virtual void Poll() = 0;  // each frame
    virtual int32_t StartRecording() = 0;
    // What he says becomes text, too. OnStreamingRecognition tells some of it while he speaks,
    // OnStreamingRecognitionComplete all of it when he has stopped, unless he has begun anew by then.
    virtual int32_t StartRecordingWithStreamingRecognition() = 0;
    // Answers the path of the file that is being written; OnRecordFileComplete tells when it's there.
    virtual std::string StopRecording() = 0;
    virtual void CancelRecording() = 0;
    virtual bool IsRecording() const = 0;
    virtual void PlayRecordFile(const std::string& path) = 0;  // in place of what plays
    virtual void StopPlayFile() = 0;                           // without OnPlayFileComplete
    virtual float GetPlayed() const = 0;                       // how much of it has been heard, 0 to 1
    virtual void UploadRecordFile(const std::string& path) = 0;
    virtual void TakeUploaded(const S2C_FilePathHolder& stored) = 0;
    virtual void DownloadRecordedFile(const std::string& url, const std::string& path) = 0;
    // What is said in an uploaded file. Nothing follows when that can't be told.
    virtual void SpeechToText(const std::string& url, const Told& told) = 0;

    virtual int32_t GetDuration(const std::string& path) const = 0;  // whole seconds
    virtual int64_t GetSize(const std::string& path) const = 0;
    // 0 to 100.
    virtual int32_t GetMicLevel() const = 0;
    virtual int32_t GetMicVolume() const = 0;
    virtual int32_t GetSpeakerLevel() const = 0;

    // Whoever plays something stops, and whoever has the microphone lets go of it: some open only once.
    engine::Signal<> BeforeRecording;
    engine::Signal<int32_t, const std::string&> OnRecordFileComplete;  // code, path
    engine::Signal<int32_t, const std::string&> OnPlayFileComplete;
    engine::Signal<int32_t, const std::string&, const std::string&> OnUploadFileComplete;  // code, path, url
    engine::Signal<int32_t, const std::string&, const std::string&> OnDownloadFileComplete;
    // Code, path, url and text. What is only being said has no file and no url yet.
    using Recognised = engine::Signal<int32_t, const std::string&, const std::string&, const std::string&>;
    Recognised OnStreamingRecognition;
    Recognised OnStreamingRecognitionComplete;
};

// Where nobody says anything.
class GameVoiceNoVoice final : public IGameVoice {
  public:
    bool HasMicrophone() const override { return false; }
    bool HasRecogniser() const override { return false; }
    void Poll() override {}
    int32_t StartRecording() override { return 0; }
    int32_t StartRecordingWithStreamingRecognition() override { return 0; }
    std::string StopRecording() override { return {}; }
    void CancelRecording() override {}
    bool IsRecording() const override { return false; }
    void PlayRecordFile(const std::string&) override {}
    void StopPlayFile() override {}
    float GetPlayed() const override { return 0; }
    void UploadRecordFile(const std::string&) override {}
    void TakeUploaded(const S2C_FilePathHolder&) override {}
    void DownloadRecordedFile(const std::string&, const std::string&) override {}
    void SpeechToText(const std::string&, const Told&) override {}
    int32_t GetDuration(const std::string&) const override { return 0; }
    int64_t GetSize(const std::string&) const override { return 1; }
    int32_t GetMicLevel() const override { return 1; }
    int32_t GetMicVolume() const override { return 1; }
    int32_t GetSpeakerLevel() const override { return 1; }
};

}  // namespace game
