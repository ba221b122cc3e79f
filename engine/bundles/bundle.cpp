#include "engine/bundles/bundle.h"

#include <cstring>
#include <memory>
#include <zip.h>

#include "engine/bundles/ab_encypt_stream.h"
#include "engine/core/error.h"

namespace engine {

namespace {

constexpr uint64_t most_bytes = uint64_t{256} << 20;  // of one file
constexpr uint64_t best_ratio = 1100;                 // no deflated file is smaller

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using ArchivedFile = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

// Gives libzip what it wants of the stream, which outlives the archive.
zip_int64_t AnswerArchive(void* user, void* data, zip_uint64_t length, zip_source_cmd_t command) {
    auto& stream = *static_cast<ABEncyptStream*>(user);
    const auto size = static_cast<zip_uint64_t>(stream.Length());
    switch (command) {
        case ZIP_SOURCE_OPEN:
            stream.Seek(0);
            return 0;
        case ZIP_SOURCE_READ:
            return stream.Read({static_cast<uint8_t*>(data), length});
        case ZIP_SOURCE_SEEK: {
            const auto position = static_cast<zip_uint64_t>(stream.Position());
            const zip_int64_t place = zip_source_seek_compute_offset(position, size, data, length, nullptr);
            if (place < 0) return -1;
            stream.Seek(place);
            return 0;
        }
        case ZIP_SOURCE_TELL:
            return stream.Position();
        case ZIP_SOURCE_STAT: {
            auto& facts = *static_cast<zip_stat_t*>(data);
            zip_stat_init(&facts);
            facts.size = size;
            facts.valid = ZIP_STAT_SIZE;
            return sizeof facts;
        }
        case ZIP_SOURCE_ERROR: {
            zip_error_t error;
            zip_error_init(&error);
            zip_error_set(&error, ZIP_ER_READ, 0);
            return zip_error_to_data(&error, data, length);
        }
        case ZIP_SOURCE_SUPPORTS:
            return zip_source_make_command_bitmap(ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE,
                                                  ZIP_SOURCE_STAT, ZIP_SOURCE_ERROR, ZIP_SOURCE_FREE,
                                                  ZIP_SOURCE_SEEK, ZIP_SOURCE_TELL, ZIP_SOURCE_SUPPORTS, -1);
        default:  // to close and to free: the owner of the stream does
            return 0;
    }
}

Archive Open(zip_source_t* source, int flags) {
    Archive archive(source ? zip_open_from_source(source, flags, nullptr) : nullptr, zip_discard);
    if (!archive) zip_source_free(source);
    return archive;
}

// The stream has to outlive it.
Archive OpenToRead(ABEncyptStream& stream) {
    return Open(zip_source_function_create(AnswerArchive, &stream, nullptr), ZIP_RDONLY);
}

}  // namespace

Bytes PackBundle(const std::map<std::string, Bytes>& files) {
    const auto require = [](bool good) {
        if (!good) Throw(ErrorKind::InvalidOperation, "cannot pack a bundle");
    };
    zip_source_t* const source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    Archive archive = Open(source, ZIP_CREATE | ZIP_TRUNCATE);
    require(archive != nullptr);
    zip_source_keep(source);  // closing the archive lets go of it
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> packed(source, zip_source_free);
    for (const auto& [name, content] : files) {
        zip_source_t* const file = zip_source_buffer(archive.get(), content.data(), content.size(), 0);
        const zip_int64_t added = zip_file_add(archive.get(), name.c_str(), file, ZIP_FL_ENC_UTF_8);
        if (added < 0) zip_source_free(file);
        require(added >= 0);
        constexpr zip_uint16_t first_day = 0x21;  // 1980-01-01: the time of packing would make a difference
        zip_file_set_dostime(archive.get(), static_cast<zip_uint64_t>(added), 0, first_day, 0);
    }
    require(zip_close(archive.get()) == 0);
    archive.release();

    zip_stat_t facts;
    require(zip_source_stat(source, &facts) == 0 && zip_source_open(source) == 0);
    Bytes bundle(facts.size);
    require(zip_source_read(source, bundle.data(), bundle.size()) == std::ssize(bundle));
    zip_source_close(source);
    ABEncyptStream::Transform(bundle);
    return bundle;
}

std::vector<std::string> ListBundle(const std::string& bundle) {
    std::vector<std::string> names;
    const std::unique_ptr<ABEncyptStream> stream = ABEncyptStream::CreateReadStream(bundle);
    if (!stream) return names;
    const Archive archive = OpenToRead(*stream);
    for (zip_int64_t i = 0; archive && i < zip_get_num_entries(archive.get(), 0); ++i) {
        const char* const name = zip_get_name(archive.get(), static_cast<zip_uint64_t>(i), ZIP_FL_ENC_UTF_8);
        if (name) names.emplace_back(name);
    }
    return names;
}

std::optional<Bytes> ReadFromBundle(const std::string& bundle, const std::string& name) {
    const std::unique_ptr<ABEncyptStream> stream = ABEncyptStream::CreateReadStream(bundle);
    if (!stream) return std::nullopt;
    const Archive archive = OpenToRead(*stream);
    zip_stat_t facts;
    if (!archive || zip_stat(archive.get(), name.c_str(), ZIP_FL_ENC_UTF_8, &facts) != 0) return std::nullopt;
    constexpr zip_uint64_t needed = ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE;
    if ((facts.valid & needed) != needed || facts.size > most_bytes || facts.comp_size > most_bytes ||
        facts.size > facts.comp_size * best_ratio) {
        return std::nullopt;
    }
    const ArchivedFile file(zip_fopen_index(archive.get(), facts.index, 0), zip_fclose);
    if (!file) return std::nullopt;
    Bytes content(facts.size);
    uint8_t beyond = 0;
    // The checksum of a file is compared when its end is reached.
    const bool whole = zip_fread(file.get(), content.data(), content.size()) == std::ssize(content) &&
                       zip_fread(file.get(), &beyond, 1) == 0;
    return whole ? std::optional(std::move(content)) : std::nullopt;
}

}  // namespace engine
