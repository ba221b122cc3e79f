/*
 * Does the work of shared files that doesn't depend on their content: a list of writers to finish
 * at exit, jobs for the worker pool, and the lock between processes. The list holds weak pointers,
 * so it keeps no file alive.
 */
#include "engine/io/shared_file.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace engine {

namespace {

struct SharedFiles {
    SharedFiles() { std::atexit(FinishSharedFiles); }
    static SharedFiles& All() {
        static SharedFiles& all = *new SharedFiles;
        return all;
    }

    std::mutex mutex;
    std::vector<std::weak_ptr<detail::SharedFileWriter>> writers;
};

}  // namespace

void FinishSharedFiles() {
    SharedFiles& all = SharedFiles::All();
    const std::lock_guard lock(all.mutex);
    for (const auto& one : all.writers) {
        // Runs under the list's mutex, so a Write must not make another SharedFile: WriteAtExit
        // would wait for it forever.
        if (const auto writer = one.lock()) writer->WriteLast();
    }
}

namespace detail {

void SharedFileWriter::WriteAtExit() {
    SharedFiles& all = SharedFiles::All();
    const std::lock_guard lock(all.mutex);
    std::erase_if(all.writers, [](const auto& one) { return one.expired(); });
    all.writers.push_back(weak_from_this());
}

void SharedFileWriter::WriteLast() {
    Write();
    // Must follow Write, which clears the flag.
    is_due = true;  // by nobody: a job would no longer come to its end
}

void SharedFileWriter::WriteSoon() {
    // Three quick changes post one job. Write clears the flag before it collects changes, so a
    // later one gets a new job.
    if (is_due.exchange(true)) return;
    WorkerPool::Shared().Post([self = shared_from_this()] { self->Write(); });
}

FolderLock::FolderLock(const std::string& path) {
    const std::string folder = path.substr(0, path.rfind('/') + 1);
    MakeFolder(folder);
    descriptor_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    while (descriptor_ >= 0 && flock(descriptor_, LOCK_EX) != 0 && errno == EINTR) {
    }
}

FolderLock::~FolderLock() {
    if (descriptor_ >= 0) close(descriptor_);
}

void PutAside(const std::string& path) {
    if (!FileExists(path)) return;
    std::string aside = path + ".damaged";
    // Tries ".damaged", then ".damaged2", ".damaged3", until a name is free.
    for (int number = 2; FileExists(aside); ++number) aside = Concat(path, ".damaged", number);
    LogError(path, " cannot be read, put aside as ", aside);
    MoveFile(path, aside);
}

}  // namespace detail

}  // namespace engine
