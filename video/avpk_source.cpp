/*
 * Reads packed films from folders, or from several sources in turn. A relative path is cleaned,
 * joined to its root and refused when the result lies outside; after that the disk is asked. The
 * two folder sources share these steps and differ in their root and in how strict they are about
 * "..". FallbackSource asks its sources in order and goes on after an error, unless the error
 * concerns the call itself.
 */
#include "video/avpk_source.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

using engine::Concat;
using engine::Error;
using engine::ErrorKind;

namespace {

void Check(const std::stop_token& cancelled) {
    if (cancelled.stop_requested()) throw Cancelled();
}

std::string Normal(const std::string& path) {
    // Works on the text alone, so the file needn't exist: "/a/b/../c/" becomes "/a/c". The slash
    // at the end goes because PathBelow adds its own when it compares.
    std::string normal = std::filesystem::absolute(path).lexically_normal().generic_string();
    while (normal.size() > 1 && normal.ends_with('/')) normal.pop_back();
    return normal;
}

// With slashes, and none at its beginning.
std::string Relative(std::string path) {
    if (path.empty()) engine::Throw(ErrorKind::Argument, "relativePath cannot be null or empty.");
    std::replace(path.begin(), path.end(), '\\', '/');
    // A path of slashes alone becomes "". Without std::min, substr would get npos and throw
    // std::out_of_range.
    return path.substr(std::min(path.find_first_not_of('/'), path.size()));
}

std::string PathBelow(const std::string& root, const std::string& relativePath, std::string_view name) {
    const std::string top = Normal(root);
    const std::string path = Normal(Concat(root, "/", Relative(relativePath)));
    // The added slash matters: "/data/films2/a" begins with "/data/films" but isn't below it. A
    // ".." is fine here as long as the result stays inside.
    if (path != top && !path.starts_with(top + "/"))
        engine::Throw(ErrorKind::Argument, Concat("Path '", relativePath, "' escapes ", name, " root."));
    return path;
}

engine::Bytes Read(const std::string& path, std::string_view name, const std::stop_token& cancelled) {
    Check(cancelled);
    if (!engine::FileExists(path))
        engine::Throw(ErrorKind::KeyNotFound, Concat("[", name, "] File not found: ", path));
    std::optional<engine::Bytes> file = engine::ReadFile(path);
    // Another kind than for a missing file, so that FallbackSource can tell "not found" from a
    // failed read in its message.
    if (!file) engine::Throw(ErrorKind::Io, Concat("[", name, "] cannot read ", path));
    // Asked again, since the read may have taken long and the film may not be wanted any more.
    Check(cancelled);
    return *std::move(file);
}

// Errors that concern the call, not one of the sources.
bool IsFinal(const Error& error) {
    // Cancelled has the general kind InvalidOperation, so it's known by its type instead.
    return error.Kind() == ErrorKind::Argument || dynamic_cast<const Cancelled*>(&error);
}

}  // namespace

// ---- one folder

std::string PersistentDataSource::PathOf(const std::string& relativePath) const {
    // An empty root gives the persistent folder with a slash behind it, which Normal takes away.
    const std::string root = root_.starts_with('/') ? root_ : Concat(engine::PersistentFolder(), "/", root_);
    return PathBelow(root, relativePath, Name());
}
engine::Bytes PersistentDataSource::ReadAllAsync(const std::string& relativePath,
                                                 const std::stop_token& cancelled) {
    return Read(PathOf(relativePath), Name(), cancelled);
}
bool PersistentDataSource::ExistsAsync(const std::string& relativePath, const std::stop_token&) {
    return engine::FileExists(PathOf(relativePath));
}

std::string StreamingAssetsSource::PathOf(const std::string& relativePath) {
    const std::string path = Relative(relativePath);
    // With a slash at both ends one search finds ".." at the beginning, in the middle and at the
    // end: "../a" is searched as "/../a/". A name such as "a..b" passes. Relative has to come
    // first, as it turns backslashes into slashes. Unlike in PersistentDataSource, "a/../b" is
    // refused although it stays inside.
    if (Concat("/", path, "/").find("/../") != std::string::npos)
        engine::Throw(ErrorKind::Argument,
                      Concat("[StreamingAssets] relativePath '", relativePath, "' contains '..' segment."));
    return PathBelow(engine::PackagedFolder(), path, "StreamingAssets");
}
engine::Bytes StreamingAssetsSource::ReadAllAsync(const std::string& relativePath,
                                                  const std::stop_token& cancelled) {
    return Read(PathOf(relativePath), Name(), cancelled);
}
bool StreamingAssetsSource::ExistsAsync(const std::string& relativePath, const std::stop_token&) {
    return engine::FileExists(PathOf(relativePath));
}

// ---- several

FallbackSource::FallbackSource(std::vector<std::shared_ptr<IAvpkSource>> sources)
    : sources_(std::move(sources)) {
    if (sources_.empty()) engine::Throw(ErrorKind::Argument, "At least one inner source is required.");
    for (size_t i = 0; i < sources_.size(); ++i) {
        // The list is const, so the loops in the other methods can use each source without asking
        // for null.
        if (!sources_[i])
            engine::Throw(ErrorKind::Argument, Concat("Inner source at index ", i, " is null."));
    }
}

std::string FallbackSource::Name() const {
    std::string names;
    for (const auto& source : sources_) names += (names.empty() ? "" : ",") + source->Name();
    return Concat("Fallback[", names, "]");
}

engine::Bytes FallbackSource::ReadAllAsync(const std::string& relativePath,
                                           const std::stop_token& cancelled) {
    std::string tried;
    for (const auto& source : sources_) {
        // Asked before each source, so that a cancelled call doesn't go on to the next one.
        Check(cancelled);
        try {
            return source->ReadAllAsync(relativePath, cancelled);
        } catch (const Error& error) {
            // A bare throw keeps the type, so Cancelled arrives as Cancelled.
            if (IsFinal(error)) throw;
            const std::string why = error.Kind() == ErrorKind::KeyNotFound
                                        ? "not found"
                                        : Concat(NameOf(error.Kind()), ": ", error.what());
            tried += Concat(tried.empty() ? "" : " | ", source->Name(), ": ", why);
        }
    }
    // The kind is KeyNotFound even when a source failed in another way; the reasons are in the
    // text only, as "A: not found | B: ...".
    engine::Throw(ErrorKind::KeyNotFound,
                  Concat("File '", relativePath, "' not found in any fallback source. Tried: [", tried, "]"));
}

bool FallbackSource::ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) {
    for (const auto& source : sources_) {
        Check(cancelled);
        try {
            if (source->ExistsAsync(relativePath, cancelled)) return true;
        } catch (const Error& error) {
            if (IsFinal(error)) throw;
            engine::LogWarning("[AvpkPlayer] ", source->Name(), ".ExistsAsync threw: ", NameOf(error.Kind()),
                               ": ", error.what(), ". Continuing to next source.");
        }
    }
    // Also the answer when a source couldn't tell: its error is logged and counts as a no.
    return false;
}

}  // namespace game
