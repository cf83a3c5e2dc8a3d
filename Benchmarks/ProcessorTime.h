/*
 * Measures the processor time that a piece of work uses, by reading the clock of the whole process
 * or of the calling thread before and after it and taking the difference.
 */
#pragma once

#include <ctime>
#include <functional>

// Processor time in milliseconds, which a busy machine changes little.
inline constexpr clockid_t ofAllThreads = CLOCK_PROCESS_CPUTIME_ID;
inline constexpr clockid_t ofThisThread = CLOCK_THREAD_CPUTIME_ID;

template <clockid_t whose = ofAllThreads>
double ProcessorTime()
{
    timespec time;
    clock_gettime(whose, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

template <clockid_t whose = ofAllThreads>
double Milliseconds(const std::function<void()>& work)
{
    const double start = ProcessorTime<whose>();
    work();
    return ProcessorTime<whose>() - start;
}
