#include "tests/support/killed_process.h"

#include <csignal>
#include <random>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace test {

void KillAtRandomMoments(int successes, const std::function<void()>& endless_work,
                         const std::function<bool()>& got_anywhere) {
    std::mt19937 random(1);
    double longest = 0.002;
    while (successes > 0) {
        const pid_t worker = fork();
        if (worker < 0) throw std::runtime_error("no process to kill");
        if (worker == 0) {
            // A test that is stopped must not leave it behind.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            endless_work();
            _exit(1);
        }
        std::this_thread::sleep_for(
            std::chrono::duration<double>(std::uniform_real_distribution<double>(0, longest)(random)));
        kill(worker, SIGKILL);
        waitpid(worker, nullptr, 0);
        const bool success = got_anywhere();
        successes -= success;
        longest *= success ? 0.9 : 1.1;
    }
}

}  // namespace test
