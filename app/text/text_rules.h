#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Rules for texts that players, tables and servers write.
struct TextRules {
    static constexpr int phone_digits = 11;
    static bool IsValidPhoneNumber(std::string_view text);
    // The key of what to tell who has entered this as his telephone's number; empty when it can be one.
    static std::string_view WhyNoPhoneNumber(std::string_view text);
    static bool IsIDNumber(std::string_view text);  // of an identity card

    // Whether a list such as "3,5" names this channel; -1, or no list, means all.
    static bool CheckChannel(std::string_view channels, int32_t channel_id);
    // Empty for what is no Base64.
    static std::string Base64Decode(std::string_view text);
    // Without what stands in brackets.
    static std::string GetExclusiveEquipmentNameSimple(std::string_view name);
    // Without the two characters that all graded suits begin with.
    static std::string_view GetSuitNameSimple(std::string_view name);
    // Without the grades that the suits of pets have in their names.
    static std::string PetSubSuitNameStr(std::string_view name);

    // "VALUE#CODE#DESCRIPTION#TITLE", as tables write the buff of that code. Nothing for any other text.
    struct SpecialBuff {
        int32_t target_value = 0;
        std::string desc_key;
        std::string title_key;  // may be missing
    };
    static std::optional<SpecialBuff> GetSpecialBuffDesc(std::string_view key_code, std::string_view source);
};

}  // namespace game
