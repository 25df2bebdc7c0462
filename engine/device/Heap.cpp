#include "engine/device/Heap.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

constexpr size_t megabyte = 1 << 20;
constexpr size_t largeBlock = 4 * megabyte;
// Enough for the pictures of a fight and of several screens.
constexpr size_t reserve = 32 * megabyte;

}  // namespace

void Heap::Tune() {
#ifdef __GLIBC__
    // Left to itself, the library soon takes even the largest blocks from the heap, where they leave holes.
    mallopt(M_MMAP_THRESHOLD, int(largeBlock));
    mallopt(M_TRIM_THRESHOLD, int(2 * reserve));
#endif
}

Task<> Heap::Reserve() {
    constexpr size_t block = megabyte / 2, systemPage = 4096;
    std::vector<std::unique_ptr<volatile char[]>> blocks(reserve / block);
    for (auto& bytes : blocks) {
        // The system hands out a page of memory when it is first written to.
        bytes.reset(new volatile char[block]);
        for (size_t at = 0; at < block; at += systemPage) bytes[at] = 0;
        co_await NextFrame();
    }
}
