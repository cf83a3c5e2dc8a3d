// Measures the whole program with every feature on. Run it on a display, where pictures have to be handed
// over and windows can be minimised, and without the allocator's caches, which would count as heap in use:
//
//     GLIBC_TUNABLES=glibc.malloc.tcache_count=0 Tools/desktop build/release/bin/EnduranceBenchmarks
//
// All benchmarks together take about an hour. Those in RealTimeBenchmark.cpp run first, because the others
// stop the real clock for good.
#include "Benchmarks/Application.h"
#include "Platform/SanitizerOptions.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments)
{
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments))
        return 1;
    StartApplication(!qEnvironmentVariableIsEmpty("DISPLAY"));
    benchmark::RunSpecifiedBenchmarks();
    delete qApp;
}
