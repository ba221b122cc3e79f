#pragma once

#include <any>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "app/scripts/script_call.h"
#include "engine/core/bytes.h"

namespace game {

// Answers yes, and writes down what it is asked.
struct TestScripts final : ScriptLayer {
    std::any Invoke(std::string_view type, std::string_view method,
                    const std::vector<std::any>& arguments) override {
        std::string call(type.substr(type.rfind('.') + 1));
        call += '.';
        call += method;
        for (const std::any& argument : arguments) {
            if (const auto* number = std::any_cast<int32_t>(&argument)) call += ' ' + std::to_string(*number);
            if (const auto* text = std::any_cast<std::string>(&argument)) call += ' ' + *text;
            if (const auto* bytes = std::any_cast<engine::Bytes>(&argument))
                call += " bytes:" + std::to_string(bytes->size());
        }
        calls.push_back(call);
        return true;
    }
    static inline std::vector<std::string> calls;

    // One byte, signed by the owner of this key.
    static constexpr const char* code = "\x72";
    static constexpr const char* publisher =
        "3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c";
    static std::string Signature() {
        constexpr uint8_t bytes[] = {
            0x92, 0xa0, 0x09, 0xa9, 0xf0, 0xd4, 0xca, 0xb8, 0x72, 0x0e, 0x82, 0x0b, 0x5f, 0x64, 0x25, 0x40,
            0xa2, 0xb2, 0x7b, 0x54, 0x16, 0x50, 0x3f, 0x8f, 0xb3, 0x76, 0x22, 0x23, 0xeb, 0xdb, 0x69, 0xda,
            0x08, 0x5a, 0xc1, 0xe4, 0x3e, 0x15, 0x99, 0x6e, 0x45, 0x8f, 0x36, 0x13, 0xd0, 0xf1, 0x1d, 0x8c,
            0x38, 0x7b, 0x2e, 0xae, 0xb4, 0x30, 0x2a, 0xee, 0xb0, 0x0d, 0x29, 0x16, 0x12, 0xbb, 0x0c, 0x00};
        return {std::begin(bytes), std::end(bytes)};
    }
};

}  // namespace game
