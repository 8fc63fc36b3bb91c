// What the game may know and ask of the device that it runs on. Without a platform it answers with plain defaults.
#pragma once

#include <string>

namespace Device {
struct Backend {
    virtual ~Backend() = default;
    virtual std::string Clipboard() { return clipboard_; }
    virtual void SetClipboard(const std::string& text) { clipboard_ = text; }
    virtual bool OpenLink(const std::string& address) {
        return false;
    }                                                // web pages and mail; says whether it went well
    virtual std::string Language() { return "en"; }  // two letters
    virtual std::string Name() { return "device"; }
    virtual std::string System() { return "Linux"; }
    virtual int AndroidSdkVersion() { return 0; }  // 0: runs no Android
    virtual int Cores() { return 8; }
    virtual int Megabytes() { return 8192; }  // of memory
    virtual float Dpi() { return 0; }         // in canvas units; 0: unknown
    virtual double SecondsSinceBoot();        // nobody can set this clock, and it counts while the machine sleeps
    virtual std::string BootId();             // one word, and another one after each start of the machine
    // The screen stays on for so long after the last input; 0: as the device is set.
    virtual void SetSleepTimeout(float seconds) {}
    // Something goes on that is watched: behind another window, too, every frame is drawn.
    virtual void SetWatched(bool isWatched) {}
    virtual bool HasPermission(const std::string& permission) { return true; }  // a desktop asks for none
    // Whether the services around the game can be reached. Those of this machine always can.
    virtual bool HasNetwork() { return true; }

private:
    std::string clipboard_;
};
Backend& Get();
void Set(Backend* backend);  // none: the defaults again
}  // namespace Device
