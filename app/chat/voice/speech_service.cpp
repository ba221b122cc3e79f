#include "app/chat/voice/speech_service.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <string_view>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/io/device.h"

namespace game {

namespace {

struct SpeechAnswer {
    std::optional<std::string> text;

    static const tolvi::RecordType Type;
};
RECORD(SpeechAnswer, text);

// Recognisers make up sentences out of silence.
bool IsSilent(const engine::Sound& said) {
    constexpr int quietest = 600;  // of 32768: a whisper is louder
    return std::ranges::all_of(said.samples, [](int sample) { return std::abs(sample) < quietest; });
}

void AppendText(engine::Bytes& bytes, std::string_view text) {
    bytes.insert(bytes.end(), text.begin(), text.end());
}
void AppendNumber(engine::Bytes& bytes, size_t number, int size) {
    for (int byte = 0; byte < size; ++byte) bytes.push_back(static_cast<uint8_t>(number >> (8 * byte)));
}

void AppendWav(engine::Bytes& bytes, const engine::Sound& said) {
    constexpr int sample = 2;  // bytes
    const size_t size = said.samples.size() * sample;
    const auto rate = static_cast<size_t>(said.rate), channels = static_cast<size_t>(said.channels);
    AppendText(bytes, "RIFF");
    AppendNumber(bytes, size + 36, 4);
    AppendText(bytes, "WAVEfmt ");
    AppendNumber(bytes, 16, 4);
    AppendNumber(bytes, 1, 2);  // plain samples
    AppendNumber(bytes, channels, 2);
    AppendNumber(bytes, rate, 4);
    AppendNumber(bytes, rate * channels * sample, 4);
    AppendNumber(bytes, channels * sample, 2);
    AppendNumber(bytes, 8 * sample, 2);
    AppendText(bytes, "data");
    AppendNumber(bytes, size, 4);
    for (const int16_t one : said.samples) AppendNumber(bytes, static_cast<uint16_t>(one), sample);
}

constexpr std::string_view boundary = "what-is-said-86a1f1c4e0d94b57";

// Without a file name, most recognisers take it for no file. No model is named: some know only their own.
engine::Bytes FormWith(const engine::Sound& said) {
    constexpr std::pair<std::string_view, std::string_view> fields[] = {
        {"language", "zh"},
        {"response_format", "json"},
        {"prompt", "以下是普通话的句子。"},  // or traditional characters come between the others
    };
    const auto begin = [](engine::Bytes& form, std::string_view name) {
        AppendText(form,
                   engine::Concat("--", boundary, "\r\nContent-Disposition: form-data; name=\"", name, '"'));
    };
    engine::Bytes form;
    for (const auto& [name, value] : fields) {
        begin(form, name);
        AppendText(form, engine::Concat("\r\n\r\n", value, "\r\n"));
    }
    begin(form, "file");
    AppendText(form, "; filename=\"said.wav\"\r\nContent-Type: audio/wav\r\n\r\n");
    AppendWav(form, said);
    AppendText(form, engine::Concat("\r\n--", boundary, "--\r\n"));
    return form;
}

// Nothing when it's no answer. Recognisers put blanks around what they have heard.
std::optional<std::string> TextIn(const engine::HttpReply& reply) {
    constexpr std::string_view blanks = " \t\r\n";
    if (!reply.Ok()) {
        if (reply.outcome != engine::HttpReply::Outcome::Aborted)
            engine::LogWarning("The recogniser doesn't answer: ", reply.status, ' ', reply.problem);
        return {};
    }
    auto answer =
        tolvi::JsonManager::ReadVO<SpeechAnswer>("what a recogniser answers", engine::AsText(reply.body));
    if (!answer || !answer->text) return {};
    std::string text = *std::move(answer->text);
    text.erase(text.find_last_not_of(blanks) + 1);
    text.erase(0, text.find_first_not_of(blanks));
    return text;
}

}  // namespace

engine::HttpClient::Handle Recognise(const engine::Sound& said,
                                     std::function<void(int32_t code, const std::string& text)> told) {
    constexpr int32_t done = 0, failed = 1;
    if (IsSilent(said)) {
        engine::MainThread::Post([told = std::move(told)] { told(done, ""); });
        return {};
    }
    engine::HttpRequest request{.method = engine::HttpRequest::Method::Post, .url = engine::Device().speech};
    request.headers = {{"Content-Type", engine::Concat("multipart/form-data; boundary=", boundary)}};
    request.body = FormWith(said);
    request.connect_timeout = request.timeout = 10;
    request.most_bytes = 64 << 10;
    request.most_redirects = 0;  // what he says is for this address alone
    request.done = [told = std::move(told)](const engine::HttpReply& reply) {
        const std::optional<std::string> text = TextIn(reply);
        told(text ? done : failed, text.value_or(""));
    };
    return engine::HttpClient::Shared().Send(std::move(request));
}

}  // namespace game
