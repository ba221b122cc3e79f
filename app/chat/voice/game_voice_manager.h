#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "app/chat/voice/game_voice.h"
#include "base/singleton.h"

namespace game {

// What players say into their microphones: one is heard at a time, and the music is silent meanwhile. Main
// thread only.
//
//     GameVoiceManager& voices = GameVoiceManager::Instance();
//     voices.Engine().StartRecording();
//     const std::string path = voices.Engine().StopRecording();  // OnRecordFileComplete: it's there
//     voices.PlayVoice("812_1700000000.silk", "5f3a");           // what somebody else has said
class GameVoiceManager : public tolvi::Singleton<GameVoiceManager> {
  public:
    GameVoiceManager();

    IGameVoice& Engine() { return *engine_; }
    // The key of a tip that says why he can't say anything; empty when he can.
    std::string_view WhyNotSpeak() const;
    // The same when he hears nobody.
    static std::string_view WhyNotHear();

    // The file of this name, and where it is if this device doesn't have it yet. Others may make up both.
    void PlayVoice(const std::string& file_name, const std::string& file_url);
    // What somebody says of himself on his page.
    void PlayVoice(int64_t time_stamp, const std::string& file_url);
    void StopVoice();

    // The name of the file that speaks, or is on its way; empty: none.
    const std::string& Speaking() const { return speaking_; }
    bool IsPlaying() const { return !speaking_.empty(); }
    engine::Signal<> changed;

    static std::string PathOf(const std::string& file_name);

    void MainThreadUpdate();
    // The files of long ago.
    static void TidyUp();

  private:
    void SetSpeaking(const std::string& file_name);
    void OnDownloadFileComplete(int32_t code, const std::string& path, const std::string& url);
    void OnPlayFileComplete(int32_t code, const std::string& path);

    const std::unique_ptr<IGameVoice> engine_;
    std::string speaking_;
    bool is_music_silent_ = false;
};

}  // namespace game
