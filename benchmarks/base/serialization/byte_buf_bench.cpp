#include <string>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "benchmarks/base/serialization/byte_buf_bench.pb.h"
#include "benchmarks/pairs.h"

// A reply of 1 KB with 32 numbers, 20 nested records and 22 texts, from the record to the bytes and back.
// Protocol Buffers' lite runtime does the same.
namespace {

using tolvi::ByteBuf;

// The functions of the game's records, and of the peer's, are compiled on their own.
struct Member {
    int32_t user_id = 0;
    std::string name;

    [[gnu::noinline]] void write(ByteBuf& buffer) const {
        buffer.Write(user_id);
        buffer.Write(name);
    }
    [[gnu::noinline]] int32_t bit_length() const {
        return ByteBuf::GET_BIT_SIZE(user_id) + ByteBuf::GET_BIT_SIZE(name);
    }
    [[gnu::noinline]] void read(ByteBuf& buffer) {
        buffer.Read(user_id);
        buffer.Read(name);
    }
};

struct Guild {
    int32_t guild_id = 0;
    int32_t level = 0;
    int32_t icon = 0;
    int32_t frame = 0;
    int32_t score = 0;
    int32_t rank = 0;
    int32_t season = 0;
    int32_t wins = 0;
    int32_t losses = 0;
    int32_t join_level = 0;
    int32_t founded_at = 0;
    int32_t active_members = 0;
    std::string name;
    std::string notice;
    std::vector<Member> members;

    [[gnu::noinline]] void write(ByteBuf& buffer) const {
        buffer.Write(guild_id);
        buffer.Write(level);
        buffer.Write(icon);
        buffer.Write(frame);
        buffer.Write(score);
        buffer.Write(rank);
        buffer.Write(season);
        buffer.Write(wins);
        buffer.Write(losses);
        buffer.Write(join_level);
        buffer.Write(founded_at);
        buffer.Write(active_members);
        buffer.Write(name);
        buffer.Write(notice);
        buffer.Write(members);
    }
    [[gnu::noinline]] int32_t bit_length() const {
        return ByteBuf::GET_BIT_SIZE(guild_id) + ByteBuf::GET_BIT_SIZE(level) + ByteBuf::GET_BIT_SIZE(icon) +
               ByteBuf::GET_BIT_SIZE(frame) + ByteBuf::GET_BIT_SIZE(score) + ByteBuf::GET_BIT_SIZE(rank) +
               ByteBuf::GET_BIT_SIZE(season) + ByteBuf::GET_BIT_SIZE(wins) + ByteBuf::GET_BIT_SIZE(losses) +
               ByteBuf::GET_BIT_SIZE(join_level) + ByteBuf::GET_BIT_SIZE(founded_at) +
               ByteBuf::GET_BIT_SIZE(active_members) + ByteBuf::GET_BIT_SIZE(name) +
               ByteBuf::GET_BIT_SIZE(notice) + ByteBuf::GET_BIT_SIZE(members);
    }
    [[gnu::noinline]] void read(ByteBuf& buffer) {
        buffer.Read(guild_id);
        buffer.Read(level);
        buffer.Read(icon);
        buffer.Read(frame);
        buffer.Read(score);
        buffer.Read(rank);
        buffer.Read(season);
        buffer.Read(wins);
        buffer.Read(losses);
        buffer.Read(join_level);
        buffer.Read(founded_at);
        buffer.Read(active_members);
        buffer.Read(name);
        buffer.Read(notice);
        buffer.Read(members);
    }
};

// Names of players all over the world, some longer than others.
std::string NameOf(int32_t member) {
    static const char* const names[] = {"Sir Lancelot of the Lake",
                                        "\u9F99\u9A91\u58EB\u963F\u5C14\u6CF0 S12", "xX_DragonSlayer_2009_Xx",
                                        "The Last Archer of Northwatch", "Baron von Eisenfaust [VIP]"};
    return names[member % 5] + std::to_string(member);
}

Guild OurReply() {
    Guild guild{40021,
                17,
                305,
                12,
                1284400,
                8,
                42,
                1210,
                377,
                25,
                1671735840,
                20,
                "Knights of the Silver Tower",
                "War starts at eight, bring your best three heroes!",
                {}};
    for (int32_t member = 0; member < 20; ++member) {
        guild.members.push_back({10000000 + member * 7919, NameOf(member)});
    }
    return guild;
}

peer::Guild PeerReply() {
    const Guild ours = OurReply();
    peer::Guild guild;
    guild.set_guild_id(ours.guild_id);
    guild.set_level(ours.level);
    guild.set_icon(ours.icon);
    guild.set_frame(ours.frame);
    guild.set_score(ours.score);
    guild.set_rank(ours.rank);
    guild.set_season(ours.season);
    guild.set_wins(ours.wins);
    guild.set_losses(ours.losses);
    guild.set_join_level(ours.join_level);
    guild.set_founded_at(ours.founded_at);
    guild.set_active_members(ours.active_members);
    guild.set_name(ours.name);
    guild.set_notice(ours.notice);
    for (const Member& member : ours.members) {
        peer::Member& added = *guild.add_members();
        added.set_user_id(member.user_id);
        added.set_name(member.name);
    }
    return guild;
}

void OurEncode(benchmark::State& state) {
    const Guild reply = OurReply();
    for (auto _ : state) {
        ByteBuf buffer(ByteBuf::GET_BIT_SIZE(reply));
        buffer.Write(reply);
        benchmark::DoNotOptimize(buffer.GetRaw().data());
        benchmark::ClobberMemory();
    }
    state.counters["bytes"] = ByteBuf::GET_BIT_SIZE(reply);
}

void PeerEncode(benchmark::State& state) {
    const peer::Guild reply = PeerReply();
    for (auto _ : state) {
        const auto buffer = std::make_unique_for_overwrite<uint8_t[]>(reply.ByteSizeLong());
        reply.SerializeWithCachedSizesToArray(buffer.get());
        benchmark::DoNotOptimize(buffer.get());
        benchmark::ClobberMemory();
    }
    state.counters["bytes"] = static_cast<double>(reply.ByteSizeLong());
}

void OurDecode(benchmark::State& state) {
    const Guild reply = OurReply();
    ByteBuf buffer(ByteBuf::GET_BIT_SIZE(reply));
    buffer.Write(reply);
    for (auto _ : state) {
        ByteBuf received(buffer.GetRaw(), ByteBuf::Content::Borrowed);
        const Guild read = received.ReadClassData<Guild>();
        benchmark::DoNotOptimize(read.members.data());
        benchmark::ClobberMemory();
    }
}

void PeerDecode(benchmark::State& state) {
    const std::string bytes = PeerReply().SerializeAsString();
    for (auto _ : state) {
        peer::Guild read;
        if (!read.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) state.SkipWithError("broken");
        benchmark::DoNotOptimize(&read);
        benchmark::ClobberMemory();
    }
}

BENCHMARK_PAIR(encode_reply, OurEncode, PeerEncode);
BENCHMARK_PAIR(decode_reply, OurDecode, PeerDecode);

}  // namespace
