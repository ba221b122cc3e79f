#include "engine/io/choose_files.h"

#include <cstdlib>
#include <fcntl.h>
#include <optional>
#include <spawn.h>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <unistd.h>

#include "engine/core/crash.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/io/device.h"

namespace engine {

namespace {

struct Window {
    pid_t program = 0;
    int answer = -1;  // to be read from
};

std::optional<Window> OpenWindow(PictureChoice::Many many) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return std::nullopt;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    std::string words[] = {"zenity", "--file-selection", "--file-filter=*.png *.jpg *.jpeg", "--separator=\n",
                           "--multiple"};
    char* const arguments[] = {words[0].data(),
                               words[1].data(),
                               words[2].data(),
                               words[3].data(),
                               many == PictureChoice::Many::Yes ? words[4].data() : nullptr,
                               nullptr};
    Window window{.answer = ends[0]};
    const int problem = posix_spawnp(&window.program, arguments[0], &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    if (problem == 0) return window;
    LogWarning("could not open a window to choose files: ", std::generic_category().message(problem));
    TellThatNothingOpens(arguments[0]);
    close(ends[0]);
    return std::nullopt;
}

// A path on each line.
std::vector<std::string> ReadAnswer(const Window& window) {
    std::string text;
    char part[4096];
    for (ssize_t size = 0; (size = read(window.answer, part, sizeof part)) > 0;)
        text.append(part, static_cast<size_t>(size));
    close(window.answer);
    waitpid(window.program, nullptr, 0);
    std::vector<std::string> paths;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find('\n', start), text.size());
        if (end > start) paths.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return paths;
}

}  // namespace

bool PictureChoice::IsPossible() {
    return !Device().picture.empty() || std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
}

void PictureChoice::Ask(Many many, std::function<void(std::vector<std::string> paths)> done) {
    const auto answer = [done = std::move(done)](std::vector<std::string> paths) {
        MainThread::Post([done, paths = std::move(paths)] { done(paths); });
    };
    if (!Device().picture.empty()) return answer({Device().picture});
    const std::optional<Window> window = IsPossible() ? OpenWindow(many) : std::nullopt;
    if (!window) return answer({});
    std::thread([answer, window = *window] {
        BeginThread("choose files");
        answer(ReadAnswer(window));
    }).detach();
}

}  // namespace engine
