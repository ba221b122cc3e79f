/*
 * Checks events that are declared once with their argument types and then raised, queued and heard
 * through that declaration. The compile-time part pins which handlers and arguments fit; the rest
 * shows that these events go through the same GameEventManager as events given by name.
 */
#include "base/event.h"

#include <gtest/gtest.h>

#include "base/game_event_manager.h"
#include "engine/core/error.h"

namespace tolvi {
namespace {

using engine::Callback;

EVENT(ORDER, int32_t, std::string)
EVENT(CRIED, int64_t)
EVENT_FAMILY(SOLD, int32_t)

// What doesn't fit doesn't compile.
template <class... Taken>
constexpr bool CanHear(const auto& event) {
    return requires(const Callback<void(Taken...)>& handler) {
        event.Listen(handler);
    };
}
template <class... Given>
constexpr bool CanRaise(const auto& event) {
    return requires(const Given&... arguments) {
        event.Raise(arguments...);
    };
}
// A handler may take an argument in another form, such as a view of the string, but not with
// another number type.
static_assert(CanHear<int32_t, std::string>(ORDER) && CanHear<const int32_t&, std::string_view>(ORDER));
static_assert(!CanHear<int64_t, std::string>(ORDER) && !CanHear<int32_t>(ORDER) && !CanHear<>(ORDER));
// Arguments may widen, as int32_t to int64_t here, but the next line refuses narrowing and float
// to integer.
static_assert(CanRaise<int32_t, char[4]>(ORDER) && CanRaise<int32_t>(CRIED));
static_assert(!CanRaise<int64_t, char[4]>(ORDER) && !CanRaise<float>(CRIED) && !CanRaise<>(CRIED));

TEST(Event, ReachesItsHandlersNowAndLater) {
    std::string heard;
    const Callback<void(int32_t, std::string_view)> note = [&](int32_t id, std::string_view text) {
        heard += std::to_string(id) + std::string(text) + " ";
    };
    ORDER.Listen(note);
    EXPECT_TRUE(ORDER.IsHeard());
    // Queued before the Raise but heard after it, because it waits for MainThreadUpdate.
    ORDER.Queue(2, "later");
    ORDER.Raise(1, "now");
    GameEventManager::Instance().MainThreadUpdate();
    ORDER.Ignore(note);
    EXPECT_FALSE(ORDER.IsHeard());
    ORDER.Raise(3, "gone");
    EXPECT_EQ(heard, "1now 2later ");
}

TEST(Event, OfAFamilyBelongsToItsOwner) {
    int32_t heard = 0;
    const Callback<void(int32_t)> count = [&](int32_t stars) { heard += stars; };
    SOLD(-17).Listen(count);
    SOLD(17).Raise(100);
    SOLD(-17).Raise(1);
    // The owner's number is simply appended to the name, so this reaches SOLD(-17) too. With the 1
    // above that makes 3; the 100 went to another owner.
    GameEventManager::Instance().DispatchEvent("SOLD-17", 2);
    EXPECT_EQ(heard, 3);
    SOLD(-17).Ignore(count);
    EXPECT_EQ(std::string_view(SOLD("GAME_STATE_", 4).name), "SOLDGAME_STATE_4");
    EXPECT_THROW(SOLD(std::string(100, 'X')), engine::Error);
}

}  // namespace
}  // namespace tolvi
