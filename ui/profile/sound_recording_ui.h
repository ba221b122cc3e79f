#pragma once

#include <cstdint>
#include <string>

#include "app/stores/people/player_card.h"
#include "base/event.h"
#include "net/messages/companion_records.h"
#include "net/messages/profile_records.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(EVENT_STARTPLAYSOUND, int32_t)
}

// Plays the spoken introduction of a player, and shows its length.
class SoundRecordingPlayUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    // Hides for a player without an introduction.
    void InitData(const S2C_SimplePannel& player);
    void InitData(int32_t player, const S2C_AccompanySoundInfo& sound);
    // For a recording that the player has just made.
    void InitData(int32_t player, const std::string& record_file_path, int32_t seconds);

    Widget<Button> btn_play, btn_pause;
    Widget<Text> time_text;
    Widget<SceneObject> playSoundObj, pauseSoundObj;

    int32_t session_id = PlayerCard::nobody;
    bool is_play = false;

  private:
    void Show(int32_t player, const S2C_SoundInfo& sound);
    void OnPlay();
    void OnPause();
    void SetPlaying(bool is_playing);
    void FollowVoice();

    S2C_SoundInfo sound_;
    bool isAudition_ = false;
    std::string speaking_;  // the file that it has begun
    float cd_time_ = 0;     // seconds that are left
};

enum class RecordState : int32_t { Wait, Start, Stop, Play };
// What the recording is for: the player's introduction (Game), or another use, whose caller sends it.
enum class RecordType : int32_t { Game, Accompany };

// Records up to nine seconds, which the player can hear before he sends them.
class SoundRecordingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int RECORD_LIMIT = 9;
    using SoundCallback = Callback<void(const C2S_AccompanySoundIntroduce&, const std::string& path)>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    void Open(RecordType type, const SoundCallback& callback);
    // Records the player's introduction, or deletes the one that he has. `closed` is called when it may have
    // changed.
    void OpenIntroduction(bool has_one, const Callback<void()>& closed);
    void Close();
    float GetRecordTime() const { return record_time_; }

    Widget<Text> time_text;
    Widget<ProgressBar> pro_bar;
    Widget<SceneObject> start_gob, stop_gob, play_gob, stop_no_gob, play_no_gob;
    Widget<Button> btn_start, btn_stop, btn_play;
    Widget<Button> btn_upload, btn_complete, btn_remove, btn_close;

  private:
    void SetState(RecordState state);
    void StartRecord();
    void StopRecord();
    void PlayRecord();
    void UploadRecord();
    void CompleteRecord();
    void RemoveRecord();
    void TakeFile(int32_t code, const std::string& path);

    RecordType myRecordType_ = RecordType::Game;
    SoundCallback mySoundCallback_;
    Callback<void()> closed_;
    RecordState state_ = RecordState::Wait;
    float record_limit_ = 0, record_time_ = 0;  // seconds
    std::string record_file_path_;
    int32_t seconds_ = 0;  // of that
};

}  // namespace game
