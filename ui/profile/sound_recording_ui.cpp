#include "ui/profile/sound_recording_ui.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/chat/voice/game_voice_manager.h"
#include "app/platform/permitted.h"
#include "app/services/segmented_utils.h"
#include "app/stores/server.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"

namespace game {

using engine::Concat;

FIELDS(SoundRecordingPlayUI, btn_play, btn_pause, playSoundObj, pauseSoundObj, time_text);
FIELDS(SoundRecordingUI, time_text, pro_bar, In(start_gob, btn_start), In(stop_gob, btn_stop, stop_no_gob),
       In(play_gob, btn_play, play_no_gob), btn_remove, btn_complete, btn_upload, btn_close);

namespace {

float FrameTime() {
    return static_cast<float>(engine::Runtime::Current().Clock().real_delta);
}

// "00:05:25": minutes, seconds, hundredths.
std::string ClockText(float seconds) {
    const auto hundredths = static_cast<int>(std::floor(seconds * 100 + 0.001f));
    const auto two = [](int number) { return Concat(number < 10 ? "0" : "", number); };
    return Concat(two(hundredths / 6000), ':', two(hundredths / 100 % 60), ':', two(hundredths % 100));
}

GameVoiceManager& Voices() {
    return GameVoiceManager::Instance();
}

}  // namespace

// ---- heard

void SoundRecordingPlayUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_play, Bind<&SoundRecordingPlayUI::OnPlay>(this));
    Listen(btn_pause, Bind<&SoundRecordingPlayUI::OnPause>(this));
    Listen(EVENT_DEFINE::EVENT_STARTPLAYSOUND,
           Callback<void(int32_t)>([this](int32_t) { SetPlaying(true); }));
    const auto follow = Bind<&SoundRecordingPlayUI::FollowVoice>(this);
    Voices().changed.Add(follow);
    WhenItEnds([follow] { Voices().changed.Remove(follow); });
    SetPlaying(false);
}

void SoundRecordingPlayUI::OnHide() {
    OnPause();
    BasicUIScreen::OnHide();
}

void SoundRecordingPlayUI::InitData(const S2C_SimplePannel& player) {
    isAudition_ = false;
    Show(player.session_id, player.sound);
}
void SoundRecordingPlayUI::InitData(int32_t player, const S2C_AccompanySoundInfo& sound) {
    isAudition_ = false;
    Show(player, {.path = sound.path, .seconds = sound.seconds, .time = sound.times});
}
void SoundRecordingPlayUI::InitData(int32_t player, const std::string& record_file_path, int32_t seconds) {
    isAudition_ = true;
    Show(player, {.path = record_file_path, .seconds = seconds});
}

void SoundRecordingPlayUI::Show(int32_t player, const S2C_SoundInfo& sound) {
    // Who hears it goes on hearing it.
    const bool is_same = player == session_id && sound.path == sound_.path && sound.time == sound_.time &&
                         sound.seconds == sound_.seconds;
    if (is_same && is_play) return;
    OnPause();
    session_id = player;
    sound_ = sound;
    Object().SetActive(sound.seconds > 0);
    SetPlaying(false);
}

void SoundRecordingPlayUI::OnPlay() {
    if (is_play) return;
    if (const auto why_not = Voices().WhyNotHear(); !why_not.empty()) return UIUtils::ShowTip(why_not);
    if (isAudition_) {
        Voices().PlayVoice(sound_.path.substr(sound_.path.rfind('/') + 1), "");
    } else {
        Voices().PlayVoice(sound_.time, sound_.path);
    }
    speaking_ = Voices().Speaking();
    SetPlaying(Voices().IsPlaying());
}

void SoundRecordingPlayUI::OnPause() {
    if (!speaking_.empty() && std::exchange(speaking_, "") == Voices().Speaking()) Voices().StopVoice();
    SetPlaying(false);
}

void SoundRecordingPlayUI::SetPlaying(bool is_playing) {
    is_play = is_playing;
    cd_time_ = is_playing ? static_cast<float>(sound_.seconds) : 0;
    btn_play.SetActive(!is_playing);
    playSoundObj.SetActive(!is_playing);
    btn_pause.SetActive(is_playing);
    pauseSoundObj.SetActive(is_playing);
    time_text->SetValue(Concat(sound_.seconds, '\''));
}

// The recording has ended, or another one is being played.
void SoundRecordingPlayUI::FollowVoice() {
    if (speaking_.empty() || Voices().Speaking() == speaking_) return;
    speaking_.clear();
    SetPlaying(false);
}

void SoundRecordingPlayUI::OnStep() {
    BasicUIScreen::OnStep();
    if (cd_time_ <= 0) return;
    cd_time_ = std::max(cd_time_ - FrameTime(), 0.0f);
    time_text->SetValue(Concat(static_cast<int>(cd_time_), '\''));
    if (cd_time_ == 0 && speaking_.empty()) SetPlaying(false);
}

// ---- recorded

void SoundRecordingUI::OnShow() {
    BasicUIScreen::OnShow();
    record_time_ = record_limit_ = 0;
    record_file_path_.clear();
    btn_upload->SetWaiting(false);  // for the answer about the one before
    Listen(btn_close, Bind<&SoundRecordingUI::Close>(this));
    Listen(btn_start, Bind<&SoundRecordingUI::StartRecord>(this));
    Listen(btn_stop, Bind<&SoundRecordingUI::StopRecord>(this));
    Listen(btn_play, Bind<&SoundRecordingUI::PlayRecord>(this));
    Listen(btn_upload, Bind<&SoundRecordingUI::UploadRecord>(this));
    Listen(btn_complete, Bind<&SoundRecordingUI::CompleteRecord>(this));
    Listen(btn_remove, Bind<&SoundRecordingUI::RemoveRecord>(this));
    Listen(S2C_MESSAGE_TYPE::USER_UPLOAD_SOUND, Bind<&SoundRecordingUI::Close>(this));
    const auto take = Bind<&SoundRecordingUI::TakeFile>(this);
    Voices().Engine().OnRecordFileComplete.Add(take);
    WhenItEnds([take] { Voices().Engine().OnRecordFileComplete.Remove(take); });
}

void SoundRecordingUI::OnHide() {
    if (state_ == RecordState::Start) Voices().Engine().CancelRecording();
    if (state_ == RecordState::Play) Voices().StopVoice();
    state_ = RecordState::Wait;
    BasicUIScreen::OnHide();
}

void SoundRecordingUI::OpenIntroduction(bool has_one, const Callback<void()>& closed) {
    Open(RecordType::Game, {});
    closed_ = closed;
    btn_remove.SetActive(has_one);
}

void SoundRecordingUI::Open(RecordType type, const SoundCallback& callback) {
    myRecordType_ = type;
    mySoundCallback_ = callback;
    closed_ = {};
    Object().SetActive(true);
    btn_upload.SetActive(type == RecordType::Game);
    btn_complete.SetActive(type == RecordType::Accompany);
    btn_remove.SetActive(false);
    SetState(RecordState::Wait);
}

void SoundRecordingUI::Close() {
    Object().SetActive(false);
    if (closed_) closed_();
}

void SoundRecordingUI::SetState(RecordState state) {
    state_ = state;
    const bool is_there = state == RecordState::Stop || state == RecordState::Play;
    btn_upload->SetInteractable(is_there);
    btn_complete->SetInteractable(is_there);
    start_gob.SetActive(state == RecordState::Wait);
    stop_gob.SetActive(state != RecordState::Wait);
    btn_stop.SetActive(state == RecordState::Start);
    stop_no_gob.SetActive(is_there);
    play_gob.SetActive(state != RecordState::Wait);
    btn_play.SetActive(state == RecordState::Stop);
    play_no_gob.SetActive(state == RecordState::Start || state == RecordState::Play);
}

void SoundRecordingUI::OnStep() {
    BasicUIScreen::OnStep();
    if (state_ == RecordState::Start || state_ == RecordState::Play) {
        record_time_ = std::min(record_time_ + FrameTime(), record_limit_);
        if (record_time_ >= record_limit_)
            state_ == RecordState::Start ? StopRecord() : SetState(RecordState::Stop);
    }
    time_text->SetValue(ClockText(record_time_));
    pro_bar->SetValue(record_limit_ > 0 ? record_time_ / record_limit_ : 0);
}

void SoundRecordingUI::StartRecord() {
    if (const auto why_not = Voices().WhyNotSpeak(); !why_not.empty()) return UIUtils::ShowTip(why_not);
    IfPermitted(EnumPermissions::Microphone, "SYSTEM_TIPS_841", [self = engine::Ref(this)] {
        if (!self || !self->Visible()) return;
        if (Voices().Engine().StartRecording() != 0) return UIUtils::ShowTip("CHAT_NO_MICROPHONE");
        self->record_time_ = 0;
        self->record_limit_ = RECORD_LIMIT;
        self->SetState(RecordState::Start);
    });
}

void SoundRecordingUI::StopRecord() {
    Voices().Engine().StopRecording();
    // A length of 0 would mean that there is no recording.
    seconds_ = std::max(static_cast<int32_t>(record_time_), 1);
    SetState(RecordState::Stop);
}

void SoundRecordingUI::TakeFile(int32_t code, const std::string& path) {
    if (code == 0) record_file_path_ = path;
}

void SoundRecordingUI::PlayRecord() {
    if (const auto why_not = Voices().WhyNotHear(); !why_not.empty()) return UIUtils::ShowTip(why_not);
    record_limit_ = record_time_;
    record_time_ = 0;
    SetState(RecordState::Play);
    if (!record_file_path_.empty())
        Voices().PlayVoice(record_file_path_.substr(record_file_path_.rfind('/') + 1), "");
}

void SoundRecordingUI::UploadRecord() {
    const auto file = record_file_path_.empty() ? std::nullopt : engine::ReadFile(record_file_path_);
    if (!file || myRecordType_ != RecordType::Game) return;
    std::string key;
    for (C2S_SegmentFile& piece : SegmentedUtils::FileToSegments(*file, key))
        Server::Send(C2S_MESSAGE_TYPE::USER_UPLOAD_SOUND, {.file = std::move(piece), .seconds = seconds_});
    LockUntilAnswer(btn_upload, {S2C_MESSAGE_TYPE::USER_UPLOAD_SOUND});
}

void SoundRecordingUI::CompleteRecord() {
    const auto file = record_file_path_.empty() ? std::nullopt : engine::ReadFile(record_file_path_);
    if (!file || file->empty() || myRecordType_ != RecordType::Accompany || !mySoundCallback_) return;
    std::string key;
    mySoundCallback_({.file = AccompanyFileUtils::FileToAccompanyFile(*file, key)[0], .seconds = seconds_},
                     record_file_path_);
}

void SoundRecordingUI::RemoveRecord() {
    if (myRecordType_ != RecordType::Game) return;
    Server::Send(C2S_MESSAGE_TYPE::DELETE_SOUND);
    btn_remove.SetActive(false);
}

}  // namespace game
