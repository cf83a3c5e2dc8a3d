/*
 * Turns a linear progress into the value of a curve. Each curve is written once, in its Out form,
 * in a table indexed by TweenType; Ease derives the In and InOut forms from that by mirroring and
 * halving. Out replaces the formula at exactly 0 and 1 where the table gives a value, so that
 * animations begin and end precisely.
 */
#include "VUdod/Base/Ctrls/Animation/Easing.h"

#include <cmath>
#include <initializer_list>
#include <iterator>
#include <numbers>

namespace
{
constexpr double pi = std::numbers::pi;

// The factors are those of 1, x, x², and so on.
double Polynomial(double x, std::initializer_list<double> factors)
{
    double value = 0;
    // Goes from the highest power down, which needs no powers of x. For {0, 2, -1} at 0.5 the
    // value runs through -1, 1.5 and 0.75.
    for (auto factor = std::rbegin(factors); factor != std::rend(factors); ++factor)
        value = value * x + *factor;
    return value;
}

double Bounce(double x)
{
    constexpr double steepness = 7.5625;
    constexpr struct
    {
        double end;
        double middle;
        double floor;
    } jumps[] = {{0.36363637, 0, 0}, {0.72727275, 0.54545456, 0.75}, {0.9090909090909091, 0.8181818, 0.9375}};
    // Each jump is a parabola with its lowest point `floor` at `middle`, and the first one that
    // ends after x counts. At 0.5 that is the second: 7.5625 * 0.04545² + 0.75, about 0.766.
    for (const auto& [end, middle, floor] : jumps)
        if (x < end)
            return steepness * (x - middle) * (x - middle) + floor;
    // The last and smallest jump, which comes back up to 1 at x = 1.
    return steepness * (x - 0.95454544) * (x - 0.95454544) + 0.984375;
}

// In the order of TweenType. `start` and `end` are given where the formula misses 0 or 1 by a little.
struct Curve
{
    double (*at)(double x);
    float start = NAN;
    float end = NAN;
};
// A new curve must stand at the index of its enumerator. NAN leaves that end to the formula: the
// exponential would end at 0.99902, so its end is given as 1.
constexpr Curve curves[] = {
    {[](double x) { return std::sin(x * pi / 2); }},
    {[](double x) { return 1 - std::exp2(-10 * x); }, NAN, 1},
    {[](double x) { return 1 - std::pow(1 - x, 3); }},
    {[](double x) { return 1 + 1.75 * std::pow(x - 1, 3) + 0.75 * std::pow(x - 1, 2); }},
    {Bounce},
    {[](double x) { return std::exp2(-10 * x) * std::sin((x - 0.075) * 2 * pi / 0.3) + 1; }, 0, 1},
    {[](double x) { return std::sqrt(1 - (1 - x) * (1 - x)); }},
    {[](double x) {
         return Polynomial(x, {0, 4.5, -8, 8, -4.4, 0.9});
     },
     0, 1},
    {[](double x) {
         return Polynomial(x, {0.0138, -0.714, 15.37, -28.28, 17.78, -3.16});
     },
     0, 1},
    {[](double x) {
         return Polynomial(x, {0.008, -0.568, 14.05, -22.48, 9.98});
     },
     0, 1},
    {[](double x) {
         return Polynomial(x, {0, 0, 10.84, -18, 8.14});
     },
     0, 1},
    {[](double x) { return std::sin(2 * pi * x); }, 0, 0},
    {[](double x) { return std::sin(pi * x); }, 0, 0},
    {[](double x) {
         return Polynomial(0.92 * x - 0.02, {0.1578, 6.7, -15.2, 8.4});
     },
     0, 0},
    {[](double x) {
         // The factors add up to 1.38, which is the intended end, so no end is given.
         return Polynomial(x, {0, 3.53, -2.14, -0.86, 0.85});
     },
     0, NAN},
    {[](double x) {
         return Polynomial(x, {0, 1.8, -0.8});
     },
     0, 1},
    {[](double x) {
         return Polynomial(x, {0, 2, -1});
     },
     0, 1},
    {[](double x) {
         return Polynomial(x, {0, 0, 3, -2});
     },
     0, 1},
    {[](double x) {
         return Polynomial(x, {0.44, 5.78, -17.15, 11.57});
     },
     0, 0},
    {[](double x) {
         return Polynomial(x, {0, 1.22, 3.37, -4.59});
     },
     0, 0},
    {[](double x) {
         // The two pieces nearly meet at 0.54, with about 0.989 on the left and 1.007 on the
         // right.
         return x <= 0.54 ? Polynomial(x, {0, 0.28, 9.3, -11.9})
                          : Polynomial(x, {-4.55, 26.16, -38.53, 16.93});
     },
     0, 0},
};

float Out(TweenType type, float x)
{
    // Line has no entry in the table: its number, 21, is one past the last index.
    if (type == TweenType::Line)
        return x;
    const Curve& curve = curves[size_t(type)];
    const float given = x == 0 ? curve.start : x == 1 ? curve.end : NAN;
    return std::isnan(given) ? float(curve.at(x)) : given;
}
} // namespace

float Ease(TweenType type, EaseMode mode, float progress)
{
    // The Out curve turned by half a circle. Quadratic at 0.5 is 0.75 in the Out form, and 0.25
    // here.
    if (mode == EaseMode::In)
        return 1 - Out(type, 1 - progress);
    if (mode != EaseMode::InOut)
        return Out(type, progress);
    // The first half is the In curve at double speed and half height, the second half the Out
    // curve above it. Quadratic gives 0.125 at 0.25, and 0.875 at 0.75.
    return progress < 0.5f ? Ease(type, EaseMode::In, 2 * progress) * 0.5f
                           : Out(type, 2 * progress - 1) * 0.5f + 0.5f;
}
