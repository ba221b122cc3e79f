#include "tools/local_server/running_servers.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>

namespace game {
namespace {

TEST(RunningServers, AreGoneWithTheirProcess) {
    const pid_t other = fork();
    if (other == 0) {
        for (;;) pause();
    }
    const std::string name = ServerIn(other);
    EXPECT_TRUE(IsOtherServer(name));
    kill(other, SIGKILL);
    siginfo_t how{};
    waitid(P_PID, static_cast<id_t>(other), &how, WEXITED | WNOWAIT);
    EXPECT_FALSE(IsOtherServer(name)) << "nobody has asked yet how it ended";
    waitpid(other, nullptr, 0);
    EXPECT_FALSE(IsOtherServer(name));
    EXPECT_FALSE(IsOtherServer(ServerIn())) << "this one";
}

}  // namespace
}  // namespace game
