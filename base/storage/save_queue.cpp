/*
 * Keeps texts in memory until the disk has them, so that saving doesn't wait for it. Save puts the
 * newest text for a name into waiting_ and posts a job to the worker pool unless one is pending;
 * that job, and Finish on its caller's thread, run Write, which takes the entries one by one. The
 * lock guards the shared state, and Write lets go of it only around the disk. Readers look into
 * waiting_ first, so they see a text before it is on disk.
 */
#include "base/storage/save_queue.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/storage/file_system.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace tolvi {

SaveQueue::SaveQueue() {
    std::atexit([] { Instance().Finish(); });
}

void SaveQueue::SaveEncryptionDB(const std::string& key, std::string text) {
    // What can't be written would wait for ever.
    if (text.empty() || !engine::IsPlainFileName(key)) {
        engine::Throw(engine::ErrorKind::Argument,
                      "a record needs a text, and a key that can be a file name");
    }
    Save(key, std::move(text), Form::Enciphered);
}

void SaveQueue::SaveText(const std::string& path, std::string text) {
    Save(path, std::move(text), Form::Text);
}

std::optional<std::string> SaveQueue::ReadEncryptionDB(const std::string& key) {
    std::optional<std::string> text = FindWaiting(key, Form::Enciphered);
    return text ? text : FileSystem::ReadEncryptionDB(key);
}

std::optional<std::string> SaveQueue::ReadText(const std::string& path) {
    std::optional<std::string> text = FindWaiting(path, Form::Text);
    return text ? text : engine::ReadTextFile(path);
}

std::optional<std::string> SaveQueue::FindWaiting(const std::string& name, Form form) {
    const std::lock_guard lock(mutex_);
    const Saved* saved = waiting_.Find(name);
    if (!saved || saved->form != form) return std::nullopt;
    return saved->text;
}

void SaveQueue::Save(const std::string& name, std::string text, Form form) {
    const std::lock_guard lock(mutex_);
    Saved& saved = waiting_[name];
    saved.text = std::move(text);
    saved.form = form;
    saved.version = ++version_;
    Revive();
    if (std::exchange(is_posted_, true)) return;
    engine::WorkerPool::Shared().Post([this] {
        std::unique_lock lock(mutex_);
        // Cleared before writing, so a save that comes while Write is at the disk posts a job of
        // its own.
        is_posted_ = false;
        Write(lock);
    });
}

bool SaveQueue::Finish() {
    std::unique_lock lock(mutex_);
    Revive();
    Write(lock);
    // A worker may have begun, and somebody saves the same thing again meanwhile.
    while (std::ranges::any_of(waiting_.Values(), &Saved::is_being_written)) {
        written_.wait(lock);
        Write(lock);
    }
    return waiting_.Empty();
}

bool SaveQueue::TakeRefusal() {
    const std::lock_guard lock(mutex_);
    if (disk_ != Disk::Refuses) return false;
    disk_ = Disk::RefusesAndTold;
    return true;
}

// Everything that waits is tried once more, also what the disk has refused before.
void SaveQueue::Revive() {
    for (const auto& [name, saved] : waiting_) saved.is_due = true;
}

void SaveQueue::Write(std::unique_lock<std::mutex>& lock) {
    while (true) {
        const auto due = [](const Saved& saved) { return saved.is_due && !saved.is_being_written; };
        const auto& values = waiting_.Values();
        const auto next = std::find_if(values.begin(), values.end(), due);
        if (next == values.end()) break;
        const std::string name = waiting_.Keys()[static_cast<size_t>(next - values.begin())];
        // The mark keeps other threads off this name while the lock is open, so its entry is still
        // there for At afterwards. Name and text are copies, as waiting_ may change meanwhile.
        waiting_.At(name).is_being_written = true;
        const Saved saved = waiting_.At(name);

        lock.unlock();
        bool is_written = false;
        engine::Guard("saving", [&] {
            is_written = saved.form == Form::Enciphered ? FileSystem::SaveEncryptionDB(name, saved.text)
                                                        : engine::WriteTextFile(name, saved.text);
        });
        lock.lock();
        // A later version may have come meanwhile.
        Saved& present = waiting_.At(name);
        present.is_being_written = false;
        // If version 4 was at the disk when 5 came, the outcome of 4 no longer counts. Save has
        // made the entry due again, so the loop writes 5.
        if (present.version != saved.version) continue;
        if (is_written) {
            waiting_.Remove(name);
            disk_ = Disk::Takes;
        } else {
            // Otherwise the loop would try it again at once, for ever. The next Save or Finish
            // revives it.
            present.is_due = false;
            // RefusesAndTold stays until a write succeeds, so TakeRefusal answers true once for a
            // run of failures.
            if (disk_ == Disk::Takes) disk_ = Disk::Refuses;
        }
    }
    written_.notify_all();
}

}  // namespace tolvi

INSTANCE(tolvi::SaveQueue)
