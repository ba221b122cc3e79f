#include "app/chat/voice/speech_service.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <string_view>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "engine/audio/wav_file.h"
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

// Without a file name, most recognisers take it for no file. No model is named: some know only their own.
std::string FormWith(const engine::Sound& said, std::string_view boundary) {
    constexpr std::pair<std::string_view, std::string_view> fields[] = {
        {"language", "zh"},
        {"response_format", "json"},
        {"prompt", "以下是普通话的句子。"},  // or traditional characters come between the others
    };
    const std::string part = engine::Concat("--", boundary, "\r\nContent-Disposition: form-data; name=");
    std::string form;
    for (const auto& [name, value] : fields)
        form += engine::Concat(part, '"', name, "\"\r\n\r\n", value, "\r\n");
    form += part + "\"file\"; filename=\"said.wav\"\r\nContent-Type: audio/wav\r\n\r\n";
    form += engine::WavHead(said.rate, said.channels, static_cast<uint32_t>(2 * said.samples.size()));
    for (const int16_t sample : said.samples)
        form += {static_cast<char>(sample), static_cast<char>(sample >> 8)};
    return form + engine::Concat("\r\n--", boundary, "--\r\n");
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
    constexpr std::string_view boundary = "what-is-said-86a1f1c4e0d94b57";
    if (IsSilent(said)) {
        engine::MainThread::Post([told = std::move(told)] { told(done, ""); });
        return {};
    }
    engine::HttpRequest request{.method = engine::HttpRequest::Method::Post, .url = engine::Device().speech};
    request.headers = {{"Content-Type", engine::Concat("multipart/form-data; boundary=", boundary)}};
    const std::string form = FormWith(said, boundary);
    request.body.assign(form.begin(), form.end());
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
