#include "tests/support/held_memory.h"

#include <cstdio>
#include <cstdlib>
#include <malloc.h>
#include <string_view>

size_t test::HeldMemory() {
    char* text = nullptr;
    size_t length = 0;
    std::FILE* file = open_memstream(&text, &length);
    malloc_info(0, file);
    std::fclose(file);
    // The last ones are those of all threads: <total type="rest" count="12" size="3456"/>
    const auto size = [report = std::string_view(text, length)](std::string_view type) -> size_t {
        const size_t entry = report.rfind(type);
        if (entry == std::string_view::npos) return 0;
        constexpr std::string_view key = "size=\"";
        return std::strtoull(report.data() + report.find(key, entry) + key.size(), nullptr, 10);
    };
    const size_t held =
        size("type=\"current\"") + size("type=\"mmap\"") - size("type=\"fast\"") - size("type=\"rest\"");
    std::free(text);
    return held;
}
