#pragma once

#include <memory>

struct __GLXcontextRec;
struct __GLXFBConfigRec;
struct _XDisplay;

/// The place in the graphics card where headset and renderer hand their pictures to each other.
class GlContext {
public:
    /// Throws where no graphics exist.
    GlContext();
    ~GlContext();
    GlContext(const GlContext&) = delete;

    /// Calls of OpenGL in this thread work here from now on. Headsets may change that in any call.
    void Enter() const;

    _XDisplay* Display() const { return display.get(); }
    __GLXFBConfigRec* Format() const { return format; }
    unsigned long Drawable() const { return drawable; }
    __GLXcontextRec* Context() const { return context; }

private:
    std::unique_ptr<_XDisplay, int (*)(_XDisplay*)> display;
    __GLXFBConfigRec* format = nullptr;
    unsigned long drawable = 0;
    __GLXcontextRec* context = nullptr;
};
