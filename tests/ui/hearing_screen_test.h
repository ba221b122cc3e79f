#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "tests/ui/screen_test.h"

namespace game {

// Keeps what a screen has sent, not only that it has.
struct HearingScreenTest : ScreenTest {
    template <class Record>
    std::vector<Record> Sent(Request<Record> request) const {
        std::vector<Record> records;
        for (const auto& [type, data] : messages) {
            if (type == request) records.push_back(data.template Get<Record>());
        }
        return records;
    }
    void SendById(int32_t type, Payload data) override {
        sent.push_back(type);
        messages.emplace_back(type, std::move(data));
    }

    std::vector<std::pair<int32_t, Payload>> messages;
};

}  // namespace game
