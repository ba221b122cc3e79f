#include "base/utils.h"

#include <charconv>
#include <chrono>
#include <ctime>
#include <random>

namespace tolvi {

namespace {

template <class Unit>
int64_t Since1970() {
    return std::chrono::duration_cast<Unit>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Local time in steps of 100 ns since the year 1.
int64_t LocalTicks() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    constexpr int64_t ticks_until_1970 = 621'355'968'000'000'000;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return ticks_until_1970 + Since1970<Ticks>() + local.tm_gmtoff * Ticks::period::den;
}

}  // namespace

int64_t Utils::GetCurrentSecond() {
    return Since1970<std::chrono::seconds>();
}

int64_t Utils::GetCurrentMillisecond() {
    return Since1970<std::chrono::milliseconds>();
}

std::string Utils::GuidTo16String() {
    std::random_device random;
    int64_t value = 1;
    for (int i = 0; i < 16; ++i) value *= static_cast<int64_t>(random() % 256) + 1;
    value -= LocalTicks();
    char digits[16];
    const auto end = std::to_chars(digits, digits + sizeof digits, static_cast<uint64_t>(value), 16).ptr;
    return std::string(digits, end);
}

}  // namespace tolvi
