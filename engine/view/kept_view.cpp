/*
 * Draws into a texture through a framebuffer of its own, with a depth buffer serving as a mask.
 * The order is `enter`, the areas to repaint, `cutThere`, the drawing itself, `leave`.
 */
#include "engine/view/kept_view.h"

#include <GLES2/gl2.h>

KeptView::KeptView(int width, int height)
    : width_(width), height_(height), picture_(std::make_shared<Texture>(width, height, true)) {
    // Binding the picture makes its OpenGL name readable from the state, to be attached below.
    picture_->bind({.linear = false}, 0);
    GLint name = 0;
    glGetIntegerv(GL_TEXTURE_BINDING_2D, &name);
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &window_);
    glGenFramebuffers(1, &buffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, static_cast<GLuint>(name), 0);
    GLint shown = 0; // iPhones show the one that is bound
    glGetIntegerv(GL_RENDERBUFFER_BINDING, &shown);
    glGenRenderbuffers(1, &depth_);
    glBindRenderbuffer(GL_RENDERBUFFER, depth_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_);
    glBindRenderbuffer(GL_RENDERBUFFER, static_cast<GLuint>(shown));
    const bool isComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(window_));
    if (isComplete) return;
    glDeleteFramebuffers(1, &buffer_);
    glDeleteRenderbuffers(1, &depth_);
    buffer_ = depth_ = 0;
    // With `buffer_` at 0 `isUsable` says false.
    picture_->unload();
}

KeptView::~KeptView() {
    if (buffer_) glDeleteFramebuffers(1, &buffer_);
    if (depth_) glDeleteRenderbuffers(1, &depth_);
}

void KeptView::contextLost() {
    // The names died with the context; deleting them later could hit objects of the new one.
    buffer_ = depth_ = 0;
    picture_->contextLost();
}

void KeptView::enter() {
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &window_);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer_);
    glClearDepthf(0);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    // Whatever is painted now writes depth 1 over the cleared 0, at any z.
    glDepthRangef(1, 1);
    glDepthFunc(GL_ALWAYS);
}

void KeptView::cutThere() {
    // From here pixels pass only where the depth is 1, and the mask itself stays unchanged.
    glDepthMask(GL_FALSE);
    glDepthFunc(GL_EQUAL);
}

void KeptView::leave() {
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(window_));
}
