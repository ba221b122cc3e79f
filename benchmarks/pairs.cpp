#include "benchmarks/pairs.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

namespace {

// Prints what the console reporter prints, and keeps the real times.
class PairReporter : public benchmark::ConsoleReporter {
  public:
    PairReporter() : ConsoleReporter(OO_None) {}

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            // Of several repetitions only the summaries arrive.
            const bool is_time = run.run_type == Run::RT_Iteration || run.aggregate_name == "median";
            if (!is_time || run.error_occurred) continue;
            times_[run.run_name.function_name].push_back(run.GetAdjustedRealTime());
        }
        ConsoleReporter::ReportRuns(runs);
    }

    void PrintRatios() {
        static const std::string ours = "/ours";
        for (auto& [name, times] : times_) {
            if (!name.ends_with(ours)) continue;
            const std::string pair = name.substr(0, name.size() - ours.size());
            const auto peer = times_.find(pair + "/peer");
            if (peer == times_.end()) continue;
            std::printf("ratio %s %.2f\n", pair.c_str(), Median(peer->second) / Median(times));
        }
    }

  private:
    static double Median(std::vector<double>& times) {
        std::sort(times.begin(), times.end());
        return times[times.size() / 2];
    }

    std::map<std::string, std::vector<double>> times_;
};

}  // namespace

int main(int argc, char** argv) {
    // Defaults that the command line can change.
    std::vector<std::string> words = {argv[0], "--benchmark_repetitions=9",
                                      "--benchmark_enable_random_interleaving=true",
                                      "--benchmark_report_aggregates_only=true", "--benchmark_min_time=0.05"};
    words.insert(words.end(), argv + 1, argv + argc);
    std::vector<char*> pointers;
    for (std::string& word : words) pointers.push_back(word.data());
    int count = static_cast<int>(pointers.size());
    benchmark::Initialize(&count, pointers.data());
    if (benchmark::ReportUnrecognizedArguments(count, pointers.data())) return 2;
    PairReporter reporter;
    if (benchmark::RunSpecifiedBenchmarks(&reporter) == 0) return 1;
    reporter.PrintRatios();
    return 0;
}
