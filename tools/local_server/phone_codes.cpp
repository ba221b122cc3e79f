/*
 * Makes, shows and checks codes that belong to a pair of telephone number and asker. Send stores a
 * new code if all paces allow it, For reads the latest one of a number, and Take compares and uses
 * it up; all three hold the same mutex.
 */
#include "tools/local_server/phone_codes.h"

#include <random>

#include "engine/core/log.h"

namespace game {

// Ranges from 100000 to 999999, so there is never a leading zero to lose.
std::string RandomDigits() {
    std::random_device random;
    return std::to_string(100'000 + random() % 900'000);
}

bool PhoneCodes::Send(const std::string& phone, const std::string& asker) {
    constexpr size_t most_phones = 100'000, longest_phone = 30;
    const std::string digits = RandomDigits();
    const std::lock_guard lock(mutex_);
    const Pace::Clock::time_point now = clock();
    // Accounts without a telephone have an empty number.
    if (phone.empty() || phone.size() > longest_phone || !askers_.Take(asker, now)) return false;
    // So many numbers can only be an attack. Forgetting all codes keeps the memory small.
    if (phones_.size() >= most_phones) phones_.clear();
    Phone& known = phones_[phone];
    Code& code = known.codes[asker];
    // The pace of the minute is asked first, so a call that comes too soon uses up neither
    // allowance for the day. A refusal leaves the earlier code valid.
    if (!code.of_minute.Take(now) || !code.of_day.Take(now) || !known.of_day.Take(now)) return false;
    engine::LogInfo("the code for ", phone, " is ", digits);
    code.digits = digits;
    code.tries = 0;
    known.latest = asker;
    return true;
}

std::string PhoneCodes::For(const std::string& phone) const {
    const std::lock_guard lock(mutex_);
    const auto known = phones_.find(phone);
    if (known == phones_.end()) return {};
    const auto code = known->second.codes.find(known->second.latest);
    return code == known->second.codes.end() ? std::string() : code->second.digits;
}

bool PhoneCodes::Take(const std::string& phone, const std::string& asker, const std::string& digits) {
    constexpr int most_tries = 5;
    const std::lock_guard lock(mutex_);
    const auto known = phones_.find(phone);
    if (known == phones_.end()) return false;
    const auto found = known->second.codes.find(asker);
    // Without the check for empty digits, an empty attempt would match a code that is used up.
    if (found == known->second.codes.end() || found->second.digits.empty()) return false;
    Code& code = found->second;
    const bool is_right = code.digits == digits;
    // The fifth wrong attempt raises tries from 4 to 5 and clears the code; Send starts again at
    // 0.
    if (is_right || ++code.tries == most_tries) code.digits.clear();
    return is_right;
}

}  // namespace game
