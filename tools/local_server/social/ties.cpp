#include "tools/local_server/social/ties.h"

#include "base/serialization/record_fields.h"

namespace game {

using tolvi::value_type;

const tolvi::RecordType Visit::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"player", offsetof(Visit, player), value_type<int32_t>},
        {"time", offsetof(Visit, time), value_type<int64_t>},
        {"day", offsetof(Visit, day), value_type<int64_t>},
    };
    return tolvi::MakeRecordType<Visit>("Visit", fields);
}();

const tolvi::RecordType Ties::Type = [] {
    using Ids = std::vector<int32_t>;
    using Counts = tolvi::OrderedMap<int32_t, int32_t>;
    static constexpr tolvi::Field fields[] = {
        {"players", offsetof(Ties, followed), value_type<Ids>},  // as in the first files
        {"friends", offsetof(Ties, friends), value_type<Ids>},
        {"blocked", offsetof(Ties, blocked), value_type<Ids>},
        {"asking", offsetof(Ties, asking), value_type<Ids>},
        {"answered", offsetof(Ties, answered), value_type<Ids>},
        {"was_asked", offsetof(Ties, was_asked), value_type<bool>},
        {"fans", offsetof(Ties, fans), value_type<Ids>},
        {"followed_closely", offsetof(Ties, followed_closely), value_type<Ids>},
        {"announced", offsetof(Ties, announced), value_type<Ids>},
        {"likers", offsetof(Ties, likers), value_type<Counts>},
        {"liked", offsetof(Ties, liked), value_type<Counts>},
        {"visits", offsetof(Ties, visits), value_type<std::vector<Visit>>},
        {"address", offsetof(Ties, address), value_type<std::string>},
    };
    return tolvi::MakeRecordType<Ties>("Ties", fields);
}();

}  // namespace game
