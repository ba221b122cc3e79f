#include "tools/local_server/phone_codes.h"

#include <random>

#include "engine/core/log.h"

namespace game {

std::string RandomDigits() {
    std::random_device random;
    return std::to_string(100'000 + random() % 900'000);
}

bool PhoneCodes::Send(const std::string& phone) {
    constexpr size_t most_phones = 100'000, longest_phone = 30;
    const std::string digits = RandomDigits();
    const std::lock_guard lock(mutex_);
    if (phone.size() > longest_phone) return false;
    // So many numbers can only be an attack. Forgetting all codes keeps the memory small.
    if (codes_.size() >= most_phones) codes_.clear();
    Code& code = codes_[phone];
    const Pace::Clock::time_point now = clock();
    if (!code.of_minute.Take(now) || !code.of_day.Take(now)) return false;
    engine::LogInfo("the code for ", phone, " is ", digits);
    code.digits = digits;
    code.tries = 0;
    return true;
}

std::string PhoneCodes::For(const std::string& phone) const {
    const std::lock_guard lock(mutex_);
    const auto code = codes_.find(phone);
    return code == codes_.end() ? std::string() : code->second.digits;
}

bool PhoneCodes::Take(const std::string& phone, const std::string& digits) {
    constexpr int most_tries = 5;
    const std::lock_guard lock(mutex_);
    const auto code = codes_.find(phone);
    if (code == codes_.end() || code->second.digits.empty()) return false;
    const bool is_right = code->second.digits == digits;
    if (is_right || ++code->second.tries == most_tries) code->second.digits.clear();
    return is_right;
}

}  // namespace game
