// The local game server as a program. If a command follows its options, the server starts that command with `--server
// ADDRESS` and ends when the command ends.
#include <SDL.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <utility>

#include "engine/device/CommandOptions.h"
#include "engine/device/Log.h"
#include "engine/reflect/Text.h"
#include "server/LocalServer.h"
#include "server/Realm.h"
#include "server/Tables.h"
#include "server/chat/Backlog.h"
#include "server/social/Neighbours.h"

namespace {

constexpr const char* help = R"(Usage: game-server [options] [-- command...]

  --port N           where to listen on this machine (0: a free port)
  --data FOLDER      where the accounts lie (beside the game's own files)
  --content FOLDER   what clients download (build/content)
  --seed N           roll the same dice in every run
  --date DATE        for played runs: the clock begins then (2025-03-04T09:00) and follows the client's game time
  --qa               a test environment: clients take typed accounts and show the testers' controls
  --lose PERCENT     for played runs: carry out so many of the calls without answering them

Without a command the server runs until it is interrupted.
)";

// The optional fields tell an option that wasn't given from one given as 0. The pointers in
// command refer to the arguments of main, which live as long as the program.
struct CommandLine {
    uint16_t port = 0;
    std::optional<uint32_t> seed;
    std::optional<DateTime> date;
    int lostPercent = 0;
    bool isQA = false;
    std::filesystem::path data, content = "build/content";
    std::vector<char*> command;
};

// Returns nothing if only the help was requested. Throws on an unknown option.
std::optional<CommandLine> Read(int count, char** arguments) {
    CommandLine line;
    char** end = arguments + count;
    // Everything after the first -- belongs to the command, even what looks like an option. From
    // "--qa -- game --x" the server takes --qa, and the command is game --x.
    char** dashes = std::find(arguments + 1, end, std::string_view("--"));
    if (dashes != end) line.command.assign(dashes + 1, end);
    bool isHelpAsked = false;
    ReadOptions({arguments + 1, dashes},
                {
                    CommandOption::Switch("--help", isHelpAsked),
                    CommandOption::Switch("--qa", line.isQA),
                    {"--port", [&](auto& port) { return ReadText(port, line.port); }},
                    {"--seed", [&](auto& seed) { return ReadText(seed, line.seed.emplace()); }},
                    {"--date", [&](auto& date) { return FromText(date, line.date.emplace()); }},
                    {"--lose", [&](auto& percent) { return ReadText(percent, line.lostPercent); }},
                    CommandOption::Into("--data", line.data),
                    CommandOption::Into("--content", line.content),
                });
    if (isHelpAsked) return std::nullopt;
    return line;
}

// A non-empty GAME_DATA takes precedence over SDL's folder for the user. SDL allocates that path,
// so it is released with SDL_free.
std::filesystem::path UsualFolder() {
    if (const char* folder = std::getenv("GAME_DATA"); folder && *folder)
        return std::filesystem::path(folder) / "server";
    std::unique_ptr<char, decltype(&SDL_free)> usual(SDL_GetPrefPath("", "Heroes and Butler"), SDL_free);
    if (!usual) throw std::runtime_error(fmt::format("no place for the accounts: {}", SDL_GetError()));
    return std::filesystem::path(usual.get()) / "server";
}

// Drops replies as a bad network does, beginning after the first login.
class LossyLine {
public:
    LossyLine(int percent, uint32_t seed) : mPercent(percent), mDice(seed) {}

    // The first login's reply gets through, because the flag is set only while answering it. From
    // then on each call of the API takes one roll: at 30 percent, a 29 loses the reply and a 30
    // keeps it. Other paths take no roll, so they don't shift the sequence.
    bool LosesReplyTo(const HttpServer::Request& request) {
        if (!request.path.starts_with("/api/")) return false;
        if (mIsSignedIn) return int(mDice() % 100) < mPercent;
        mIsSignedIn = request.path.ends_with("/Login");
        return false;
    }

private:
    int mPercent;
    std::mt19937 mDice;
    bool mIsSignedIn = false;
};

// Puts the server's address in front of the command's own arguments, so that an address given there takes precedence.
pid_t Start(std::vector<char*> command, std::string address, const sigset_t& signals) {
    std::string option = "--server";
    // From game --x this makes game --server ADDRESS --x. The command must not be empty, and
    // execvp needs the null pointer at its end.
    command.insert(command.begin() + 1, {option.data(), address.data()});
    command.push_back(nullptr);
    pid_t child = fork();
    if (child != 0) return child;
    // The command gets SIGTERM when the server dies, so that it isn't left running alone.
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    // The child inherits the blocked signals, even through execvp, and SIGINT or SIGTERM wouldn't
    // reach the command without this.
    sigprocmask(SIG_UNBLOCK, &signals, nullptr);
    execvp(command[0], command.data());
    // execvp returns only on failure. _exit leaves without running the exit handlers copied from
    // the server, and 127 is the shell's status for a command that wasn't found.
    _exit(127);
}

int Run(const CommandLine& line) {
    // These signals are handled by sigwait below. Blocking them first keeps them from the threads that start from here
    // on.
    sigset_t signals;
    sigemptyset(&signals);
    for (int signal : {SIGINT, SIGTERM, SIGCHLD}) sigaddset(&signals, signal);
    sigprocmask(SIG_BLOCK, &signals, nullptr);

    LoadTables(line.content);
    Operation operation{.asksForDate = !line.date};
    operation.config.isQA = line.isQA;
    if (line.date) operation.playedTime = line.date->Moment().time_since_epoch() / std::chrono::seconds(1);
    LocalServer server(line.data.empty() ? UsualFolder() : line.data, line.content, operation);
    if (line.seed) server.Seed(*line.seed);
    server.With(GrowNeighbours);
    server.With(Backlog::AddGreetings);
    LossyLine network(line.lostPercent, line.seed.value_or(0));
    auto answer = [&](const HttpServer::Request& request) {
        auto reply = server.Answer(request);
        // The call has already been carried out when its reply is dropped, so the client can't
        // tell it from a call that never arrived.
        reply.hangUp = network.LosesReplyTo(request);
        return reply;
    };
    HttpServer http(answer, {.port = line.port, .bodyLimit = 1 << 20});
    // With port 0 the system chooses, so the port comes from the running server and not from the
    // options. The command can start only after this, since it is given the address.
    std::string address = fmt::format("http://127.0.0.1:{}", http.Port());
    Log::Info("the game server listens at {}", address);

    pid_t child = line.command.empty() ? 0 : Start(line.command, address, signals);
    if (child < 0) throw std::runtime_error("the command can't be started");
    while (true) {
        int signal = 0;
        sigwait(&signals, &signal);
        // SIGINT and SIGTERM end a server without a command. Otherwise they are passed on, and the
        // loop continues until the command itself has ended.
        if (signal != SIGCHLD) {
            if (!child) return 0;
            kill(child, signal);
        }
        int status = 0;
        // SIGCHLD can also come when the command is merely stopped; waitpid then returns 0 and the
        // loop waits on. An exit status of 3 is passed on as 3, and an end by SIGTERM, which is
        // 15, becomes 143.
        if (child && waitpid(child, &status, WNOHANG) == child) {
            return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
        }
    }
}

}  // namespace

int main(int count, char** arguments) {
    try {
        auto line = Read(count, arguments);
        if (line) return Run(*line);
        fmt::print("{}", help);
        return 0;
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return 1;
    }
}
