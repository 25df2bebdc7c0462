// Applies a macro to each of up to 340 arguments: FOR_EACH(M, x, a, b) gives M(x, a) M(x, b).
#pragma once

#define FOR_EACH_PARENS ()
#define FOR_EACH_SCAN(...) FOR_EACH_SCAN4(FOR_EACH_SCAN4(FOR_EACH_SCAN4(FOR_EACH_SCAN4(__VA_ARGS__))))
#define FOR_EACH_SCAN4(...) FOR_EACH_SCAN3(FOR_EACH_SCAN3(FOR_EACH_SCAN3(FOR_EACH_SCAN3(__VA_ARGS__))))
#define FOR_EACH_SCAN3(...) FOR_EACH_SCAN2(FOR_EACH_SCAN2(FOR_EACH_SCAN2(FOR_EACH_SCAN2(__VA_ARGS__))))
#define FOR_EACH_SCAN2(...) FOR_EACH_SCAN1(FOR_EACH_SCAN1(FOR_EACH_SCAN1(FOR_EACH_SCAN1(__VA_ARGS__))))
#define FOR_EACH_SCAN1(...) __VA_ARGS__

#define FOR_EACH(macro, common, ...) __VA_OPT__(FOR_EACH_SCAN(FOR_EACH_STEP(macro, common, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, common, first, ...) \
    macro(common, first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_PARENS(macro, common, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
