/*
 * Turns JSON text into a tree of Source values that know the line they stand on, and lets keys be
 * found, added and removed in it. The parser pulls characters through Reader, which counts lines
 * in a Progress; SourceBuilder receives the parser's events and reads the same Progress to place
 * each value. Its stack of open lists and objects decides where the next value goes. Mistakes are
 * added to Problems, and a text that cannot be parsed gives a Null source.
 */
#include "tools/pack_content/source.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <numeric>

#include "engine/core/text.h"

namespace game {

namespace {

// How far the parser has read. It looks one character ahead where it has to find the end of a number.
struct Progress {
    int lines = 1;  // begun before the last character
    bool last_was_break = false;

    void Read(char character) {
        if (last_was_break) ++lines;
        last_was_break = character == '\n';
    }
};

struct Reader {
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = char;

    const char* at;
    // Shared by the copies that the parser makes; null in the end iterator, which must not be
    // advanced.
    Progress* progress;

    char operator*() const { return *at; }
    Reader& operator++() {
        progress->Read(*at++);
        return *this;
    }
    bool operator==(const Reader& other) const { return at == other.at; }
    bool operator!=(const Reader& other) const { return at != other.at; }
};

class SourceBuilder final : public nlohmann::json_sax<nlohmann::json> {
  public:
    SourceBuilder(const Progress& progress, std::string_view file, Problems& problems)
        : progress_(progress), file_(file), problems_(problems) {}

    Source TakeRoot() { return std::move(root_); }

    bool null() override { return Add(Source::Kind::Null); }
    bool boolean(bool value) override { return Add(Source::Kind::Flag, value ? "true" : "false"); }
    bool number_integer(int64_t value) override { return Add(Source::Kind::Number, std::to_string(value)); }
    bool number_unsigned(uint64_t value) override { return Add(Source::Kind::Number, std::to_string(value)); }
    // Keeps the digits as written, since a trip through double could change them.
    bool number_float(double, const std::string& text) override { return Add(Source::Kind::Number, text); }
    bool string(std::string& text) override { return Add(Source::Kind::Text, std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(Source::Kind::Object); }
    bool end_object() override {
        FindRepeated(*open_.back());
        return Close();
    }
    bool start_array(size_t) override { return Open(Source::Kind::List); }
    bool end_array() override { return Close(); }
    bool key(std::string& key) override {
        // Comes before its value, so keys is one longer than items until NextItem adds that value.
        open_.back()->keys.push_back(std::move(key));
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
        // "[json.exception.parse_error.101] parse error at line 3, column 5: syntax error while ..."
        const std::string_view what = error.what();
        // Only what follows the position is kept, here "syntax error while ...", since Here()
        // gives the line.
        problems_.Add(Here(), "", what.substr(std::min(what.find(": ") + 2, what.size())));
        return false;
    }

  private:
    SourcePlace Here() const { return {file_, progress_.lines}; }
    Source& NextItem() { return open_.empty() ? root_ : open_.back()->items.emplace_back(); }
    bool Add(Source::Kind kind, std::string text = {}) {
        NextItem() = {kind, Here(), std::move(text)};
        return true;
    }
    bool Open(Source::Kind kind) {
        Source& item = NextItem();
        item.kind = kind;
        item.place = Here();
        open_.push_back(&item);
        return true;
    }
    bool Close() {
        open_.pop_back();
        return true;
    }

    void FindRepeated(const Source& object) {
        // Sorts places in the object instead of the keys themselves, which must stay in step with
        // items. The sort is stable, so of equal keys the later one is reported: b, a, b gives the
        // order 1, 0, 2, and item 2 is named. A key that stands three times is reported twice.
        std::vector<size_t> order(object.keys.size());
        std::iota(order.begin(), order.end(), size_t{0});
        const auto key_at = [&](size_t at) -> const std::string& { return object.keys[at]; };
        std::stable_sort(order.begin(), order.end(),
                         [&](size_t a, size_t b) { return key_at(a) < key_at(b); });
        for (size_t i = 1; i < order.size(); ++i) {
            if (key_at(order[i]) != key_at(order[i - 1])) continue;
            problems_.Add(object.items[order[i]].place, key_at(order[i]), "is there twice");
        }
    }

    const Progress& progress_;
    std::string_view file_;
    Problems& problems_;
    Source root_;
    std::vector<Source*> open_;  // each is the latest item of the one before, which does not grow meanwhile
};

}  // namespace

void Problems::Add(const SourcePlace& place, std::string_view where, std::string_view what) {
    lines_.push_back(
        engine::Concat(place.file, ":", place.line, ": ", where, where.empty() ? "" : ": ", what));
}

Source Source::Parse(std::string_view text, std::string_view file, Problems& problems) {
    Progress progress;
    SourceBuilder builder(progress, file, problems);
    constexpr bool whole_text = true;
    constexpr bool with_comments = true;
    const bool good =
        nlohmann::json::sax_parse(Reader{text.data(), &progress}, Reader{text.data() + text.size(), nullptr},
                                  &builder, nlohmann::json::input_format_t::json, whole_text, with_comments);
    return good ? builder.TakeRoot() : Source();
}

Source Source::Number(int64_t number, const SourcePlace& place) {
    return {Kind::Number, place, std::to_string(number)};
}

void Source::Offer(std::string_view key, Source value) {
    // A key that is there keeps its value, even a Null one, as Find looks at keys alone.
    if (Find(key)) return;
    keys.emplace_back(key);
    items.push_back(std::move(value));
}

// Moves the items behind it, so pointers that Find gave into this object no longer hold.
void Source::Remove(std::string_view key) {
    const auto at = std::find(keys.begin(), keys.end(), key) - keys.begin();
    if (at == std::ssize(keys)) return;
    keys.erase(keys.begin() + at);
    items.erase(items.begin() + at);
}

const Source* Source::Find(std::string_view key) const {
    const auto found = std::find(keys.begin(), keys.end(), key);
    const auto at = static_cast<size_t>(found - keys.begin());
    // Other kinds have no keys, so for them this compares 0 with 0 and answers null.
    return at < keys.size() ? &items[at] : nullptr;
}

}  // namespace game
