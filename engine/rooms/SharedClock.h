#pragma once

#include <array>

/// The service's clock as a client knows it, and how long a message takes there and back. It never runs
/// backwards, except when it was wrong by seconds.
class SharedClock {
public:
    void Advance(double seconds);
    /// Takes over a first figure.
    void Start(double time);
    /// From a question that left at this local time, and the answer that has just come.
    void Learn(double asked, double answer);

    /// In seconds; the same for all clients of a service.
    double Time() const { return local + offset; }
    double Local() const { return local; }
    /// In seconds.
    float RoundTrip() const;

private:
    struct Sample {
        double roundTrip = 0;
        double offset = 0;
    };

    double local = 0;
    double offset = 0;
    /// What the offset should be.
    double wanted = 0;
    std::array<Sample, 8> samples;
    int count = 0;
};
