#include "app/chat/voice/game_voice_runtime_sdk.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/platform/permitted.h"
#include "app/platform/sdk_manager.h"
#include "app/stores/question.h"
#include "app/stores/server.h"
#include "engine/core/text.h"
#include "net/messages/shared.h"
#include "net/messages/voice.h"
#include "net/voice_line.h"

namespace game {

namespace {

int32_t PlayerOf(const std::string& user_id) {
    int32_t player = 0;
    engine::ParseNumber(user_id, player);
    return player;
}

// One half leaves a voice as it was said.
float FactorOf(float volume) {
    return volume / 0.5f;
}

}  // namespace

GameVoiceRuntimeSdk::GameVoiceRuntimeSdk() = default;
GameVoiceRuntimeSdk::~GameVoiceRuntimeSdk() {
    CloseLine();
}

// ---- the room

void GameVoiceRuntimeSdk::EnterRoom(const std::string& room_id, const std::string&) {
    CloseLine();
    is_entered_ = has_left_ = false;
    refusal_ = 0;
    members_.clear();
    talkers_.clear();
    engine::ParseNumber(room_id, room_);
    began_ = time_;
    AskForPass();
}

void GameVoiceRuntimeSdk::ExitRoom() {
    if (std::exchange(room_, 0) == 0) return;
    ++asks_;
    EnableMic(false);
    EnableSpeaker(false);
    CloseLine();
    is_entered_ = false;
    has_left_ = true;
}

void GameVoiceRuntimeSdk::CloseLine() {
    said_.SetLine(nullptr);
    line_ = nullptr;
    heard_.TakeMembers({});
}

void GameVoiceRuntimeSdk::AskForPass() {
    if (!Server::IsConnected()) return;
    asked_ = time_;
    const int32_t number = ++asks_;
    Question::AskOnce(*this, C2S_MESSAGE_TYPE::VOICE_PASS, {.int_value = room_}, S2C_MESSAGE_TYPE::VOICE_PASS,
                      [this, number](const S2C_VoicePass& pass) {
                          if (number == asks_) TakePass(pass);
                      },
                      {S2C_MESSAGE_TYPE::VOICE_PASS_ERROR, [this, number](const S2C_Lobby_Error& error) {
                           if (number == asks_) refusal_ = error.error_code;
                       }});
}

void GameVoiceRuntimeSdk::TakePass(const S2C_VoicePass& pass) {
    if (pass.room != room_) return;
    CloseLine();
    line_ = std::make_unique<tolvi::VoiceLine>(
        pass.address, static_cast<uint32_t>(pass.ticket), pass.key,
        tolvi::VoiceLink::Events{
            .members = [this](const std::vector<int32_t>& players) { heard_.TakeMembers(players); },
            .heard = [this](int32_t player, engine::ByteView said) { heard_.Take(player, said); }});
    said_.SetLine(line_.get());
}

void GameVoiceRuntimeSdk::PassTime() {
    constexpr double longest = 0.1;
    const auto now = std::chrono::steady_clock::now();
    time_ += std::min(std::chrono::duration<double>(now - std::exchange(polled_, now)).count(), longest);
}

void GameVoiceRuntimeSdk::Poll() {
    constexpr double patience = 5, pause = 3;  // seconds
    constexpr int32_t nobody_answers = 1;
    PassTime();
    if (std::exchange(has_left_, false)) OnExitRoomComplete.Raise();
    if (said_.TakeRefusal()) OnMicRefused.Raise();
    if (room_ == 0) return;
    if (!is_entered_ && time_ > began_ + patience) refusal_ = nobody_answers;
    if (refusal_ != 0) return Fail();
    if (line_ && line_->IsLost()) CloseLine();
    if (!line_ && time_ > asked_ + pause) AskForPass();
    const std::set<int32_t> members = heard_.Members();
    if (!members.empty() && !std::exchange(is_entered_, true)) OnEnterRoomComplete.Raise(0);
    TellChanges(members);
}

void GameVoiceRuntimeSdk::Fail() {
    const bool was_entered = is_entered_;
    ExitRoom();
    if (was_entered) return;  // it's told as any other end
    has_left_ = false;
    OnEnterRoomComplete.Raise(refusal_);
}

void GameVoiceRuntimeSdk::TellChanges(const std::set<int32_t>& members) {
    using enum E_ROOM_VOICE_EVENT;
    const auto tell = [this](E_ROOM_VOICE_EVENT event, const std::set<int32_t>& these,
                             const std::set<int32_t>& others) {
        std::vector<std::string> names;
        for (const int32_t player : these) {
            if (!others.contains(player)) names.push_back(std::to_string(player));
        }
        if (!names.empty()) OnStateUpdate.Raise(event, names);
    };
    const std::set<int32_t> talkers = heard_.Talkers();
    const std::set<int32_t> members_before = std::exchange(members_, members);
    const std::set<int32_t> talkers_before = std::exchange(talkers_, talkers);
    tell(ENTER, members, members_before);
    tell(HAS_AUDIO, talkers, talkers_before);
    tell(NO_AUDIO, talkers_before, talkers);
    tell(EXIT, members_before, members);
}

// ---- microphone and speaker

void GameVoiceRuntimeSdk::EnableMic(bool is_enabled) {
    if (is_enabled == said_.IsOpen()) return;
    if (!is_enabled) return said_.Close();
    IfPermitted(EnumPermissions::Microphone, "SYSTEM_TIPS_841", [self = engine::Ref(this)] {
        if (self && self->room_ != 0) self->said_.Open();
    });
}

void GameVoiceRuntimeSdk::EnableSpeaker(bool is_enabled) {
    is_speaker_open_ = is_enabled;
    heard_.Listen(is_enabled);
}

void GameVoiceRuntimeSdk::SetMicVolume(float value) {
    said_.SetVolume(FactorOf(value));
}
void GameVoiceRuntimeSdk::SetSpeakerVolume(float value) {
    heard_.SetVolume(FactorOf(value));
}

void GameVoiceRuntimeSdk::AddAudioBlackList(const std::string& user_id) {
    heard_.Ignore(PlayerOf(user_id), true);
}
void GameVoiceRuntimeSdk::RemoveAudioBlackList(const std::string& user_id) {
    heard_.Ignore(PlayerOf(user_id), false);
}
int32_t GameVoiceRuntimeSdk::GetOthersVolume(const std::string& open_id) const {
    return heard_.LevelOf(PlayerOf(open_id));
}

}  // namespace game
