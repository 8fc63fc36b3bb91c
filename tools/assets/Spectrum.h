// From samples to frequencies and back, and how loud each frequency is to the ear.
#pragma once

#include <fftw3.h>

#include <cmath>
#include <complex>
#include <mutex>

#include "SoundDsp.h"

class Spectrum {
public:
    explicit Spectrum(size_t n) : n_(n), time_(n), bins_(n / 2 + 1) {
        const std::lock_guard guard(planning);
        auto* bins = reinterpret_cast<fftw_complex*>(bins_.data());
        forward_ = fftw_plan_dft_r2c_1d(int(n), time_.data(), bins, FFTW_ESTIMATE);
        back_ = fftw_plan_dft_c2r_1d(int(n), bins, time_.data(), FFTW_ESTIMATE);
    }
    ~Spectrum() {
        const std::lock_guard guard(planning);
        fftw_destroy_plan(forward_);
        fftw_destroy_plan(back_);
    }
    Spectrum(const Spectrum&) = delete;

    double Frequency(size_t bin) const { return double(bin) * RATE / double(n_); }
    Samples& Time() { return time_; }
    std::vector<std::complex<double>>& Bins() { return bins_; }
    void Forward() { fftw_execute(forward_); }
    void Back() { fftw_execute(back_); }

private:
    static inline std::mutex planning;  // FFTW plans on one thread at a time
    size_t n_;
    Samples time_;
    std::vector<std::complex<double>> bins_;
    fftw_plan forward_, back_;
};

// The weighting of ITU-R BS.1770, as power.
inline double EarPower(double frequency) {
    const double f2 = frequency * frequency;
    return std::pow(f2 / (f2 + 38.0 * 38.0), 2) * (1 + 1.51 * std::pow(f2 / (f2 + 1500.0 * 1500.0), 2));
}
