#include "tools/local_server/social/ties.h"

#include "base/serialization/own_records.h"

namespace game {

RECORD(Visit, player, time, day);

const tolvi::RecordType Ties::Type = [] {
    ALL_FIELDS(Ties, friends, blocked, asking, answered, followed, fans, followed_closely, announced,
               contacts, likers, liked, visits, new_fans, new_visitors, address, hides_since);
    static constexpr tolvi::Field fields[] = {
        FIELD_AS("players", Ties, followed),  // the name in older files
        EACH_FIELD(Ties, friends, blocked, asking, answered, fans, followed_closely, announced, contacts,
                   likers, liked, visits, new_fans, new_visitors, address, hides_since)};
    return tolvi::MakeRecordType<Ties>("Ties", fields);
}();

}  // namespace game
