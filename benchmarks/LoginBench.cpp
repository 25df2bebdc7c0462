// Signing in. The reply carries the whole player; reading it must not be felt between two screens.
#include "benchmarks/Budget.h"
#include "engine/reflect/Json.h"
#include "game/records/UserInfoClient.h"
#include "game/records/calls/AccountCalls.h"

namespace {

constexpr double kLoginBudget = 10e6;

template <class T>
void Fill(Records<T>& list, int count) {
    for (int i = 0; i < count; ++i) list.push_back(std::make_shared<T>());
}

// A player who owns everything many times over: 1 MB of text.
std::string LargeReply() {
    LoginRes<UserInfo> reply;
    auto& user = *(reply.user = std::make_shared<UserInfo>());
    Fill(user.resourceInfos, 1000);
    for (auto& resource : user.resourceInfos) resource->SetValue(BigInteger(INT64_MAX) * INT64_MAX);
    Fill(user.equipmentInfos, 3000);
    Fill(user.ruzazEquipmentInfos, 2000);
    Fill(user.ruzazInfos, 1500);
    Fill(user.zirevInfos, 1500);
    Fill(user.puzzlePieceInfos, 2000);
    Fill(user.stickerInfos, 2000);
    Fill(user.userQuestInfo.questInfos, 2000);
    Fill(user.buyLimitInfos, 1000);
    Fill(user.artifactInfos, 1000);
    for (auto& artifact : user.artifactInfos) Fill(artifact->abilityInfos, 3);
    return ToJson(reply);
}

void ReadLogin(benchmark::State& state) {
    std::string json = LargeReply();
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<LoginRes<UserInfoClient>>(json));
    SetBudget(state, kLoginBudget);
}
BENCHMARK(ReadLogin)->Unit(benchmark::kMillisecond);

}  // namespace
