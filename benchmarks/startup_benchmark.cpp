// From starting the program to the first picture of its window, and the memory it holds when the start is over, beside
// a bare Qt window with one label. To reach: at most 1.5 times the time of the bare window, and at most 60 MB.
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace {

struct Start {
    double milliseconds = 0, megabytes = 0;
};

double millisecondsBetween(const timespec &a, const timespec &b) {
    return double(b.tv_sec - a.tv_sec) * 1e3 + double(b.tv_nsec - a.tv_nsec) / 1e6;
}

double residentMegabytes(pid_t process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word;) {
        double kilobytes = 0;
        if (word == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
    }
    return 0;
}

Start start(const std::string &program) {
    int report[2];
    if (pipe(report) != 0) std::abort();
    timespec begin{}, shown{};
    clock_gettime(CLOCK_MONOTONIC, &begin);
    const pid_t process = fork();
    if (process == 0) {
        setenv("FIRST_PICTURE", std::to_string(report[1]).c_str(), 1);
        setenv("LD_PRELOAD", FIRST_PICTURE_LIBRARY, 1);
        if (!std::freopen("/dev/null", "w", stderr)) std::abort();
        execl(program.c_str(), program.c_str(), nullptr);
        std::abort();
    }
    close(report[1]);
    if (read(report[0], &shown, sizeof shown) != sizeof shown) {
        std::fprintf(stderr, "%s ended before it showed a window\n", program.c_str());
        std::exit(1);
    }
    close(report[0]);
    sleep(1); // what follows the first picture belongs to the start
    const double memory = residentMegabytes(process);
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    return {millisecondsBetween(begin, shown), memory};
}

Start median(std::vector<Start> starts) {
    const auto middleOf = [&starts](double Start::*figure) {
        std::ranges::sort(starts, {}, figure);
        return starts[starts.size() / 2].*figure;
    };
    return {middleOf(&Start::milliseconds), middleOf(&Start::megabytes)};
}

} // namespace

int main(int argc, char **argv) {
    const int times = argc > 1 ? std::atoi(argv[1]) : 11;
    const std::string home = std::filesystem::temp_directory_path() / "velquarin-startup-benchmark";
    for (const char *folder : {"HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME"}) setenv(folder, home.c_str(), 1);
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("QT_QPA_PLATFORM", "offscreen", 0);

    std::vector<Start> bare, application;
    for (int i = 0; i <= times; ++i) { // in turn, so that both meet the same load; the first only warms the disk
        const Start bareStart = start(BARE_WINDOW), applicationStart = start(VELQUARIN);
        if (i == 0) continue;
        bare.push_back(bareStart);
        application.push_back(applicationStart);
    }
    std::filesystem::remove_all(home);

    const Start a = median(bare), b = median(application);
    std::printf("bare window  %4.0f ms  %4.0f MB\n", a.milliseconds, a.megabytes);
    std::printf("Velquarin    %4.0f ms  %4.0f MB   %.2f times the bare window\n", b.milliseconds, b.megabytes,
                b.milliseconds / a.milliseconds);
}
