#include "app/scripts/event_offers.h"

#include <algorithm>

#include "app/scripts/script_events.h"
#include "app/scripts/script_records.h"
#include "base/game_event_manager.h"
#include "base/serialization/own_records.h"
#include "engine/core/text.h"

namespace game {

RECORD(RecommendParams, level, hero_id, session_id, server_flag, game_mode);

namespace {

using engine::Passed;
using engine::Sandbox;

tolvi::GameEventManager& Bus() {
    return tolvi::GameEventManager::Instance();
}

// All three get the name, the letters and the rest.
struct Shape {
    std::string_view letters;
    int (*raise)(lua_State* state);
    int (*listen)(lua_State* state);
    int (*ignore)(lua_State* state);
};
constexpr int first = 3;

template <class... Arguments>
constexpr Shape ShapeOf(std::string_view letters) {
    using Handler = engine::Callback<void(Arguments...)>;
    return {letters,
            [](lua_State* state) {
                [&]<int... at>(std::integer_sequence<int, at...>) {
                    Bus().DispatchEvent(engine::script::ReadText(state, 1),
                                        Passed<Arguments>::Read(state, first + at)...);
                }
                (std::make_integer_sequence<int, sizeof...(Arguments)>());
                return 0;
            },
            [](lua_State* state) {
                const Handler handler = Passed<Handler>::Read(state, first);
                if (!handler) engine::Throw(engine::ErrorKind::NullReference, "nobody listens");
                Bus().RegisterEvent(engine::script::ReadText(state, 1), handler);
                return 0;
            },
            [](lua_State* state) {
                Bus().UnRegisterEvent(engine::script::ReadText(state, 1),
                                      Passed<Handler>::Read(state, first));
                return 0;
            }};
}

constexpr Shape shapes[] = {
    ShapeOf<>(""),
    ShapeOf<std::string>("s"),
    ShapeOf<int64_t>("l"),
    ShapeOf<int32_t>("i"),
    ShapeOf<float>("f"),
    ShapeOf<bool>("b"),
    ShapeOf<int32_t, std::string>("is"),
    ShapeOf<std::string, int32_t>("si"),
    ShapeOf<std::string, std::string>("ss"),
    ShapeOf<int32_t, int32_t>("ii"),
    ShapeOf<int32_t, bool>("ib"),
    ShapeOf<int32_t, int32_t, int32_t>("iii"),
    ShapeOf<int32_t, int32_t, bool>("iib"),
    ShapeOf<int32_t, int32_t, bool, int32_t>("iibi"),
    ShapeOf<RecommendParams>("RecommendParams"),
    ShapeOf<tolvi::Rows<ResourceCountVO>, tolvi::Rows<ItemRewardConfigVO>>("rewards"),
};

template <auto act>
int Act(lua_State* state) {
    return Sandbox::CallNative(state, [](lua_State* called) {
        const std::string_view letters = engine::script::ReadText(called, 2);
        const auto* const shape = std::ranges::find(shapes, letters, &Shape::letters);
        if (shape == std::end(shapes))
            engine::Throw(engine::ErrorKind::NotSupported,
                          engine::Concat("no event has the arguments ", letters));
        return (shape->*act)(called);
    });
}

constexpr engine::ScriptOffer event_rows[] = {{"", "Raise", Act<&Shape::raise>},
                                              {"", "Listen", Act<&Shape::listen>},
                                              {"", "Ignore", Act<&Shape::ignore>}};

}  // namespace

const std::span<const engine::ScriptOffer> event_offers = event_rows;

}  // namespace game
