// Milliseconds that this thread works, whoever else is busy. The card draws on threads of its own, and is waited for.
#pragma once

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "tests/support/processor_time.h"

#include <GLES2/gl2.h>

template <class Work> double timed(Work work) {
    const double begin = processorTime();
    work();
    const double taken = processorTime() - begin;
    glFinish();
    return taken;
}

// That work, and the frame after it.
template <class Work> double frameAfter(Work work) {
    return timed([&] {
        work();
        app().frame(1.0 / 60);
        display().render();
    });
}
