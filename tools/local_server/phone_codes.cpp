#include "tools/local_server/phone_codes.h"

#include <random>

#include "engine/core/log.h"

namespace game {

std::string RandomDigits() {
    std::random_device random;
    return std::to_string(100'000 + random() % 900'000);
}

void PhoneCodes::Send(const std::string& phone) {
    const std::string digits = RandomDigits();
    engine::LogInfo("the code for ", phone, " is ", digits);
    const std::lock_guard lock(mutex_);
    codes_[phone] = {digits};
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
    if (code == codes_.end()) return false;
    const bool is_right = code->second.digits == digits;
    if (is_right || ++code->second.tries == most_tries) codes_.erase(code);
    return is_right;
}

}  // namespace game
