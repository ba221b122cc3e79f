#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// Writes what all of them still have to save. The end of the process does it by itself, unless another
// program takes its place.
void FinishSharedFiles();

namespace detail {

// The part of a shared file that doesn't know what is in it.
class SharedFileWriter : public std::enable_shared_from_this<SharedFileWriter> {
  public:
    virtual ~SharedFileWriter() = default;
    virtual bool Write() = 0;

    void WriteAtExit();
    // What changes after it isn't saved.
    void WriteLast();
    // By a worker, once for all changes until then.
    void WriteSoon();

  protected:
    std::atomic<bool> is_due = false;  // a worker will do it
};

// As long as it lives, no other one can be made for that folder, in whatever process.
class FolderLock {
  public:
    // Waits for its turn, in the folder of this file. Makes missing folders.
    explicit FolderLock(const std::string& path);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

  private:
    int descriptor_;
};

// Keeps it under another name, which is logged, so that a new file doesn't replace it. Does nothing without a
// file.
void PutAside(const std::string& path);

}  // namespace detail

// A file that several processes read and change, as two windows of the client do. Each has a copy of its own.
// What somebody changes there is done once more to what stands in the file by then, so that nobody undoes
// what others have changed; what they did is seen at the next start. A worker writes it, and nobody waits for
// the disk. Any thread.
template <class Content>
class SharedFile {
  public:
    // It runs for the own copy and for the file, where others may have come and gone meanwhile.
    using ChangeOf = std::function<void(Content&)>;
    struct Form {
        std::function<std::string()> path;
        std::function<std::optional<Content>()> read;  // nothing when it's missing or damaged
        std::function<bool(const Content&)> write;     // whole or not at all
    };

    // A damaged file is put aside.
    explicit SharedFile(Form form) : state_(std::make_shared<State>(std::move(form))) {
        state_->WriteAtExit();
    }
    ~SharedFile() { Finish(); }
    SharedFile(const SharedFile&) = delete;
    SharedFile& operator=(const SharedFile&) = delete;

    // Looks into the own copy, or arranges it, which the file learns nothing of.
    template <class Look>
    auto Own(Look look) const {
        const std::lock_guard lock(state_->mutex);
        return look(state_->own);
    }
    void Change(ChangeOf change) {
        const std::lock_guard lock(state_->mutex);
        change(state_->own);
        state_->unsaved.push_back(std::move(change));
    }
    // Without it changes wait for the next call, or the end.
    void Save() { state_->WriteSoon(); }
    // Returns when the disk has all changes. What it can't take is tried again the next time.
    bool Finish() { return state_->Write(); }

  private:
    // Shared with the job that writes it.
    struct State : detail::SharedFileWriter {
        explicit State(Form form) : form(std::move(form)) {
            const detail::FolderLock folder(this->form.path());
            if (std::optional<Content> there = this->form.read()) {
                own = std::move(*there);
            } else {
                detail::PutAside(this->form.path());
            }
        }

        bool Write() override {
            const std::lock_guard one_writer(writing);
            is_due = false;
            Content all;
            std::vector<ChangeOf> news;
            {
                const std::lock_guard lock(mutex);
                if (unsaved.empty()) return true;
                all = own;
                news = std::exchange(unsaved, {});
            }
            const detail::FolderLock folder(form.path());
            if (std::optional<Content> there = form.read()) {
                for (const ChangeOf& change : news) change(*there);
                all = std::move(*there);
            }
            if (form.write(all)) return true;
            const std::lock_guard lock(mutex);
            unsaved.insert(unsaved.begin(), std::make_move_iterator(news.begin()),
                           std::make_move_iterator(news.end()));
            return false;
        }

        const Form form;
        std::mutex writing;  // taken before the other one
        std::mutex mutex;
        Content own;
        std::vector<ChangeOf> unsaved;
    };

    std::shared_ptr<State> state_;
};

}  // namespace engine
