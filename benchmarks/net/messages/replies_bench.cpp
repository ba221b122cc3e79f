#include "base/serialization/byte_buf.h"
#include "benchmarks/net/messages/replies_bench.pb.h"
#include "benchmarks/pairs.h"
#include "net/messages/account_records.h"
#include "net/messages/battle_records.h"
#include "net/messages/items_records.h"

// Replies that players wait for: the frames of a battle that was left for a minute, all heroes that a player
// owns, and the servers to choose from. Protocol Buffers' lite runtime reads and writes the same.
namespace {

using tolvi::ByteBuf;

game::S2C_FrameSupplement OurFrames() {
    game::S2C_FrameSupplement supplement;
    for (int32_t frame = 0; frame < 600; ++frame) {
        game::D2D_SyncFrameAction& added = supplement.frames.emplace_back();
        added.frame_index = 4000 + 3 * frame;
        for (int32_t player = 0; player <= frame % 3; ++player) {
            added.actions.push_back({10021000 + player, {{401, frame, player, 7}}});
        }
    }
    return supplement;
}

peer::FrameSupplement PeerFrames() {
    peer::FrameSupplement supplement;
    for (const game::D2D_SyncFrameAction& frame : OurFrames().frames) {
        peer::Frame& added = *supplement.add_frames();
        added.set_frame_index(frame.frame_index);
        for (const game::D2D_PlayerActionsVO& actions : frame.actions) {
            peer::PlayerActions& player = *added.add_actions();
            player.set_session_id(actions.session_id);
            for (const int32_t arg : actions.cmds.args) player.mutable_cmds()->add_args(arg);
        }
    }
    return supplement;
}

game::S2C_GveHeroesPackage OurHeroes() {
    game::S2C_GveHeroesPackage package;
    for (int32_t id = 1; id <= 200; ++id) {
        game::S2C_GveHeroInfo& hero = package.gve_card_package[1000 + id];
        hero = {.level = id % 90,
                .count = 3 * id,
                .exp = 123456 * id,
                .quality = 4,
                .use_times = 7,
                .is_entity = true};
        for (int32_t skin = 0; skin < id % 4; ++skin) hero.have_skin_map[100 * id + skin] = 1;
        package.hero_have_skin_ids.push_back(100 * id);
    }
    return package;
}

peer::HeroesPackage PeerHeroes() {
    peer::HeroesPackage package;
    for (const auto& [id, hero] : OurHeroes().gve_card_package) {
        peer::HeroInfo& added = (*package.mutable_gve_card_package())[id];
        added.set_level(hero.level);
        added.set_count(hero.count);
        added.set_exp(hero.exp);
        added.set_quality(hero.quality);
        added.set_use_times(hero.use_times);
        added.set_is_entity(hero.is_entity);
        for (const auto& [skin, count] : hero.have_skin_map) (*added.mutable_have_skin_map())[skin] = count;
        package.add_hero_have_skin_ids(100 * (id - 1000));
    }
    return package;
}

game::S2C_ServerList OurServers() {
    game::S2C_ServerList list;
    for (int32_t id = 1; id <= 200; ++id) {
        list.servers.push_back(
            {.server_id = id,
             .name = (id % 2 ? "Silver Tower " : "\u9F99\u9A91\u58EB ") + std::to_string(id),
             .state = 1,
             .show_state = id % 3 + 1,
             .game_name = id % 20 ? "empty" : "Baron von Eisenfaust",
             .region_id = id / 50});
    }
    return list;
}

peer::ServerList PeerServers() {
    peer::ServerList list;
    for (const game::S2C_ServerInfo& server : OurServers().servers) {
        peer::ServerInfo& added = *list.add_servers();
        added.set_server_id(server.server_id);
        added.set_name(server.name);
        added.set_state(server.state);
        added.set_show_state(server.show_state);
        added.set_game_name(server.game_name);
        added.set_region_id(server.region_id);
    }
    return list;
}

template <auto Make>
void OurWrite(benchmark::State& state) {
    const auto reply = Make();
    for (auto _ : state) {
        ByteBuf buffer(ByteBuf::GET_BIT_SIZE(reply));
        buffer.Write(reply);
        benchmark::DoNotOptimize(buffer.GetRaw().data());
        benchmark::ClobberMemory();
    }
}

template <auto Make>
void PeerWrite(benchmark::State& state) {
    const auto reply = Make();
    for (auto _ : state) {
        const auto buffer = std::make_unique_for_overwrite<uint8_t[]>(reply.ByteSizeLong());
        reply.SerializeWithCachedSizesToArray(buffer.get());
        benchmark::DoNotOptimize(buffer.get());
        benchmark::ClobberMemory();
    }
}

template <auto Make>
void OurRead(benchmark::State& state) {
    const auto reply = Make();
    ByteBuf buffer(ByteBuf::GET_BIT_SIZE(reply));
    buffer.Write(reply);
    for (auto _ : state) {
        ByteBuf received(buffer.GetRaw(), ByteBuf::Content::Borrowed);
        auto read = received.ReadClassData<std::remove_const_t<decltype(reply)>>();
        benchmark::DoNotOptimize(&read);
    }
    state.counters["bytes"] = buffer.WriterIndex();
}

template <auto Make>
void PeerRead(benchmark::State& state) {
    const auto reply = Make();
    const std::string bytes = reply.SerializeAsString();
    for (auto _ : state) {
        std::remove_const_t<decltype(reply)> read;
        if (!read.ParseFromString(bytes)) state.SkipWithError("broken");
        benchmark::DoNotOptimize(&read);
    }
    state.counters["bytes"] = static_cast<double>(bytes.size());
}

BENCHMARK_PAIR(read_frames, OurRead<OurFrames>, PeerRead<PeerFrames>);
BENCHMARK_PAIR(read_heroes, OurRead<OurHeroes>, PeerRead<PeerHeroes>);
BENCHMARK_PAIR(read_servers, OurRead<OurServers>, PeerRead<PeerServers>);
BENCHMARK_PAIR(write_frames, OurWrite<OurFrames>, PeerWrite<PeerFrames>);
BENCHMARK_PAIR(write_heroes, OurWrite<OurHeroes>, PeerWrite<PeerHeroes>);
BENCHMARK_PAIR(write_servers, OurWrite<OurServers>, PeerWrite<PeerServers>);

}  // namespace
