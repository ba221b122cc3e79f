#include "app/services/lobby_reports.h"

#include <algorithm>
#include <utility>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "net/connection_events.h"
#include "net/messages/refusal_of.h"
#include "net/udp_net_manager.h"

namespace game {

using engine::Bind;

namespace {

engine::Bytes BytesOf(int32_t request, Payload record) {
    const C2S_Message_VO message{.type = request, .data = std::move(record)};
    tolvi::ByteBuf bytes(message.bit_length());
    message.write(bytes);
    return bytes.GetSafeBytes();
}

// The same result, of the battle with this number.
Payload WithNumber(const Payload& result, const std::string& number) {
    const tolvi::RecordType& type = *result.RecordType();
    tolvi::ByteBuf before(result.bit_length());
    result.write(before);
    tolvi::AnyRow row;
    void* const record = row.Create(*type.row);
    type.read(record, before);
    const auto field = std::ranges::find(type.fields, "battle_uid", &tolvi::Field::name);
    *static_cast<std::string*>(field->In(record)) = number;
    constexpr bool is_absent = false;
    tolvi::ByteBuf after(1 + type.bit_length(record));
    after.Write(is_absent);
    type.write(record, after);
    return Payload::Read(type, after);
}

}  // namespace

struct LobbyReports::Report {
    int32_t request = 0;
    engine::Bytes message;         // as it is saved
    std::vector<int32_t> answers;  // the refusal is one
    std::vector<Report> result;    // one at most: takes its place when the answer tells the number for it
    HearNumber hear_number;

    bool IsAnswered() const { return answers.size() > 1; }
    Payload Record() const {
        tolvi::ByteBuf bytes(message, tolvi::ByteBuf::Content::Borrowed);
        C2S_Message_VO whole;
        whole.read(bytes);
        return whole.data;
    }
    static const tolvi::RecordType Type;
};
PARTIAL_RECORD(LobbyReports::Report, (hear_number), request, message, answers, result);

LobbyReports::LobbyReports() {
    EVENT_DEFINE::SOCKET_SATBLE_CONNNETED.Listen(Bind<&LobbyReports::OnConnection>(this));
}
LobbyReports::~LobbyReports() = default;

LobbyReports::Report LobbyReports::ReportOf(News news) {
    news.answers.push_back(RefusalOf(news.request));
    return {.request = news.request,
            .message = BytesOf(news.request, std::move(news.record)),
            .answers = std::move(news.answers)};
}

void LobbyReports::Keep(News news) {
    LoadOwn();
    SendFirst(ReportOf(std::move(news)));
}

void LobbyReports::HoldBack(News news) {
    LoadOwn();
    held_ = {ReportOf(std::move(news))};
    Save();
}

void LobbyReports::KeepNumbered(News question, News result, const HearNumber& hear_number) {
    LoadOwn();
    Report report = ReportOf(std::move(question));
    report.result.push_back(ReportOf(std::move(result)));
    report.hear_number = hear_number;
    SendFirst(std::move(report));
}

void LobbyReports::SendFirst(Report report) {
    const int32_t request = report.request;
    Payload record = report.Record();
    const bool is_answered = report.IsAnswered();
    std::erase_if(held_, [&](const Report& held) { return held.request == request; });
    Add(std::move(report));
    Save();
    // Else both can be lost, if this client ends now. Steps of lessons can be done again.
    if (is_answered) tolvi::SaveQueue::Instance().Finish();
    Server::SendById(request, std::move(record));
    DropUnanswered();
}

void LobbyReports::SendAgain() {
    LoadOwn();
    for (const Report& report : reports_) Server::SendById(report.request, report.Record());
    DropUnanswered();
}

// What has just been sent and gets no answer.
void LobbyReports::DropUnanswered() {
    if (!UDPNetManager::Instance().IsConnected()) return;
    if (std::ranges::all_of(reports_, &Report::IsAnswered)) return;
    for (auto report = reports_.begin(); report != reports_.end();)
        report = report->IsAnswered() ? std::next(report) : Drop(report);
    Save();
}

void LobbyReports::TakeAnswer(const S2C_MessageVO& answer) {
    const auto report = std::find_if(reports_.begin(), reports_.end(), [&](const Report& report) {
        return std::count(report.answers.begin(), report.answers.end(), answer.type) > 0;
    });
    if (report == reports_.end()) return;
    if (!report->result.empty() && answer.data.Is<S2C_StrHolder>())
        return TakeNumber(report, answer.GetData<S2C_StrHolder>().value);
    Drop(report);
    Save();
}

void LobbyReports::TakeNumber(std::vector<Report>::iterator question, const std::string& number) {
    if (!used_.insert(number).second) return;
    if (question->hear_number) question->hear_number(number);
    Report result = std::move(question->result.front());
    result.message = BytesOf(result.request, WithNumber(result.Record(), number));
    Drop(question);
    SendFirst(std::move(result));
}

// Heard once however many wait for it: an answer is that of the oldest one alone.
bool LobbyReports::IsAwaited(int32_t answer) const {
    return std::ranges::any_of(
        reports_, [&](const Report& report) { return std::ranges::count(report.answers, answer) > 0; });
}
void LobbyReports::Add(Report report) {
    for (const int32_t answer : report.answers) {
        if (!IsAwaited(answer))
            UDPNetManager::Instance().RegCallBack(answer, Bind<&LobbyReports::TakeAnswer>(this));
    }
    reports_.push_back(std::move(report));
}
std::vector<LobbyReports::Report>::iterator LobbyReports::Drop(std::vector<Report>::iterator report) {
    const std::vector<int32_t> answers = std::move(report->answers);
    const auto next = reports_.erase(report);
    for (const int32_t answer : answers) {
        if (!IsAwaited(answer))
            UDPNetManager::Instance().UnRegCallBack(answer, Bind<&LobbyReports::TakeAnswer>(this));
    }
    return next;
}

// On the network's thread. Before the login there is nobody whose reports they are.
void LobbyReports::OnConnection(std::string, int32_t) {
    engine::MainThread::Post([] { Instance().SendAgain(); });
}

void LobbyReports::LoadOwn() {
    const int32_t player = Store<UserCurrentDBVO>().session_id;
    if (player == player_) return;
    while (!reports_.empty()) Drop(reports_.begin());
    held_.clear();
    player_ = player;
    const auto saved = tolvi::SaveQueue::Instance().ReadEncryptionDB(engine::Concat("LOBBY_REPORTS", player));
    auto kept = tolvi::JsonManager::ReadVO<std::vector<Report>>("reports", saved.value_or(""));
    if (!kept) return;
    for (Report& report : *kept) Add(std::move(report));
}

void LobbyReports::Save() const {
    std::vector<Report> all = reports_;
    all.insert(all.end(), held_.begin(), held_.end());
    tolvi::SaveQueue::Instance().SaveEncryptionDB(engine::Concat("LOBBY_REPORTS", player_),
                                                  tolvi::JsonManager::JsonVoToString(all));
}

}  // namespace game

INSTANCE(game::LobbyReports)
