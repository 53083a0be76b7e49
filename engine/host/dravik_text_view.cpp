/*
 * Forwards text-field calls to an object that the host bridge makes on Android; elsewhere, or when
 * binding or making it fails, view_ stays null, so the calls do nothing and getText gives an empty
 * string.
 */
#include "engine/host/dravik_text_view.h"

#include "engine/host/native.h"

static HostObjectPtr androidsFields() {
    return native::osName() == "Android" ? hostBridge().bind("com.tarbello.plugins.DravikTextView") : nullptr;
}

bool DravikTextView::isHere() {
    return androidsFields() != nullptr;
}

DravikTextView::DravikTextView(const Box& rect) {
    if (const HostObjectPtr fields = androidsFields())
        view_ = fields->call("createTextView", {rect.left, rect.top, rect.width(), rect.height()}).object();
}

DravikTextView::~DravikTextView() {
    call("remove", {});
}

std::string DravikTextView::getText() const {
    return view_ ? view_->call("getText").value().text() : "";
}

void DravikTextView::call(const char* method, const HostValues& values) {
    if (view_) view_->call(method, values);
}
