// Makes every test take the same course, however busy the machine is.
#include "engine/math/Random.h"
#include "game/net/NetworkMgr.h"
#include "tests/support/Seed.h"

namespace {

class SameRun : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        Random::Seed(TestSeed());
        NetworkMgr::isScripted = true;
    }
};

const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new SameRun);
    return true;
}();

}  // namespace
