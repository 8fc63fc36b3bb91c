// The compiled skeleton, written by the asset compiler and used as it lies in memory:
//
//     SkeletonHeader, BoneSetup[bones], uint8_t order[slots], padding to 4, SkeletonClip[clips], ClipEvent[events],
//     Channel[channels], Key[keys], names (each ended by a zero)
//
// Lengths are in design pixels, y up, angles anticlockwise. All clips are complete: nothing is inherited any more.
#pragma once

#include <cstdint>

struct SkeletonHeader {
    static constexpr uint32_t MAGIC = 0x31534643;  // "CFS1"
    uint32_t magic = MAGIC;
    uint32_t bones = 0, slots = 0, clips = 0, events = 0, channels = 0, keys = 0, nameBytes = 0;
    uint32_t groundSlots = 0;  // the first so many of the order lie under the feet of all units
    float ring = 0;            // half width of the team's ring under the unit; 0: none
};

struct BoneSetup {
    uint32_t name = 0;
    int32_t parent = -1;  // always before its children
    float x = 0, y = 0, angle = 0, scale = 1, alpha = 1;
};

struct SkeletonClip {
    uint32_t name = 0;
    float length = 0;
    uint32_t loops = 0;
    float still = 0;  // the moment that stands for the whole in a small picture
    uint32_t firstEvent = 0, eventCount = 0;
    uint32_t firstChannel = 0, channelCount = 0;
};

struct ClipEvent {
    float time = 0;
    uint32_t name = 0;
};

// One value of one bone over time. Angle and place are added to the set-up pose, scales multiplied, alpha replaces.
enum class BoneValue : uint8_t { X, Y, Angle, ScaleX, ScaleY, Alpha };
constexpr int BONE_VALUES = 6;

struct Channel {
    uint8_t bone = 0;
    BoneValue value = BoneValue::X;
    uint16_t keyCount = 0;
    uint32_t firstKey = 0;
};

enum class KeyEase : uint32_t { Smooth, Step, In, Out, Line };  // the way to the next key

struct Key {
    float time = 0, value = 0;
    KeyEase ease = KeyEase::Smooth;
};
