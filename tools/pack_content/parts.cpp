#include "tools/pack_content/parts.h"

#include <iterator>
#include <map>
#include <utility>

#include "engine/core/text.h"
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

std::string Told(const SourcePlace& place) {
    return engine::Concat(place.file, ":", place.line);
}

// Moves what is new into the whole, and calls join(key, value of the whole, value of the part) for all else.
template <class Join>
void JoinKeys(Source& whole, Source& part, Problems& problems, const Join& join) {
    if (whole.kind != Source::Kind::Object || part.kind != Source::Kind::Object) {
        return problems.Add(
            part.place, "",
            engine::Concat("can't be joined with ", Told(whole.place), ": both must be objects"));
    }
    std::map<std::string, size_t, std::less<>> known;
    for (size_t i = 0; i < whole.keys.size(); ++i) known.emplace(whole.keys[i], i);
    for (size_t i = 0; i < part.keys.size(); ++i) {
        const auto found = known.find(part.keys[i]);
        if (found != known.end()) {
            join(part.keys[i], whole.items[found->second], part.items[i]);
        } else {
            whole.keys.push_back(std::move(part.keys[i]));
            whole.items.push_back(std::move(part.items[i]));
        }
    }
}

// The field by which the rows of a list are found; empty when their places count.
std::string_view KeyOf(std::string_view table, std::string_view list) {
    const std::string path = engine::Concat(table, ".", list, ".");
    for (const ContentFeature* const family : ContentFeatures()) {
        for (const std::string_view key : family->keys) {
            if (key.starts_with(path)) return key.substr(path.size());
        }
    }
    return {};
}

void JoinRows(std::string_view list, std::string_view key, Source& whole, Source& part, Problems& problems) {
    std::map<std::string, SourcePlace, std::less<>> known;
    for (const Source* const rows : {&whole, &part}) {
        for (const Source& row : rows->items) {
            const Source* const value = row.Find(key);
            if (!value) {
                problems.Add(row.place, list,
                             engine::Concat("is in several parts, so each row needs its ", key));
                continue;
            }
            const auto [first, is_new] = known.emplace(value->text, row.place);
            if (is_new) continue;
            problems.Add(row.place, engine::Concat(list, ".", value->text),
                         engine::Concat("is there already, in ", Told(first->second)));
        }
    }
    std::move(part.items.begin(), part.items.end(), std::back_inserter(whole.items));
}

}  // namespace

void JoinTable(std::string_view table, Source& whole, Source part, Problems& problems) {
    JoinKeys(whole, part, problems, [&](std::string_view field, Source& first, Source& second) {
        const auto both = [&](Source::Kind kind) { return first.kind == kind && second.kind == kind; };
        const std::string_view key = KeyOf(table, field);
        if (both(Source::Kind::Object)) {
            JoinMap(first, std::move(second), problems);
        } else if (both(Source::Kind::List) && !key.empty()) {
            JoinRows(field, key, first, second, problems);
        } else {
            problems.Add(second.place, field,
                         engine::Concat("must stand in one part, and is in ", Told(first.place), " already"));
        }
    });
}

void JoinMap(Source& whole, Source part, Problems& problems) {
    JoinKeys(whole, part, problems, [&](std::string_view key, const Source& first, const Source& second) {
        problems.Add(second.place, key, engine::Concat("is there already, in ", Told(first.place)));
    });
}

}  // namespace game
