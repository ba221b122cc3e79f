#pragma once

#include <string_view>

namespace engine {

// From now on a crash, or an exception that nobody catches, writes its backtrace to the console and the log
// file before the process ends. Functions have their files and lines where addr2line is installed.
void TellOfCrashes();

// First thing in each thread: its name in the log and in debuggers (15 characters), and room to tell of a
// crash even when the crash is that its stack is full.
void BeginThread(std::string_view name);

}  // namespace engine
