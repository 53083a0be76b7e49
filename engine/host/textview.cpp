/*
 * Keeps the open text fields, gives one of them the focus, and either draws them or lays Android's
 * own over the game. A tap picks the field and its caret, and keys then change the focused field's
 * line. At each render the fields follow their nodes, and are drawn or handed to layAndroids().
 * With Android's fields, focus(), touch() and key() leave input alone, and typed text is copied
 * back at each render. Fields are shared: callers may keep one after it has ended.
 */
#include "engine/host/textview.h"

#include "engine/core/app.h"
#include "engine/host/dravik_text_view.h"
#include "engine/view/display.h"
#include "engine/view/ttffont.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>

namespace {
bool holds(const Box& box, double x, double y) {
    return x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;
}

bool isNear(const Box& a, const Box& b) {
    const double edges[] = {a.left - b.left, a.top - b.top, a.right - b.right, a.bottom - b.bottom};
    return std::all_of(std::begin(edges), std::end(edges), [](double gap) { return std::abs(gap) < 1; });
}

// One dot for each character, not each byte, so that the dots before the caret match the letters
// before it.
std::string dots(std::string_view text) {
    std::string hidden;
    for (const char byte : text)
        if ((static_cast<unsigned char>(byte) & 0xC0) != 0x80) hidden += "\u2022";
    return hidden;
}

std::unique_ptr<TextRenderer> laid(const std::string& text, double size) {
    TextLayout layout;
    layout.marks = false; // what players type is shown as it is
    return ttffont::cached({.style = "text", .pixelHeight = size})->generateRenderer(text, layout);
}

double widthOf(const std::string& text, double size) {
    // Blanks at the end count only when something follows.
    static const std::string end = "|";
    // "a " is measured as "a |" less "|", which keeps the blank's width.
    return text.empty() ? 0 : laid(text + end, size)->getSize().width - laid(end, size)->getSize().width;
}
} // namespace

TextView::TextView(TextEntry* owner, const Box& rect) : owner_(owner), rect_(rect) {}

TextView::TextView(TextEntry* owner, const NodePtr& at, Size size) : owner_(owner), at_(at), size_(size) {
    follow();
}

TextView::~TextView() = default;

void TextView::setText(const std::string& text) {
    line_.setText(text);
    if (androids_) androids_->setText(text);
}

void TextView::setFocus(bool focused) {
    // Giving up the focus does nothing when another field has it, so that one keeps it.
    if (owner_ && focused != isFocused()) owner_->focus(focused ? this : nullptr);
}

bool TextView::isFocused() const {
    return owner_ && owner_->focused_ == this;
}

void TextView::remove() {
    // Must come while owner_ is still set: without it the entry would keep pointing at a field
    // that has ended.
    setFocus(false);
    // Takes over what was typed last, so getText() still works after the end.
    if (androids_) line_.setText(androids_->getText());
    androids_ = nullptr;
    if (TextEntry* owner = std::exchange(owner_, nullptr))
        std::erase_if(owner->views_, [this](const TextViewPtr& view) { return view.get() == this; });
}

std::string TextView::shown(size_t bytes) const {
    const std::string text = line_.text().substr(0, bytes);
    return hidden_ ? dots(text) : text;
}

void TextView::follow() {
    const NodePtr node = at_.lock();
    // Without a node the last place stays, which is also how a field with a fixed place keeps its
    // own.
    if (!node || node->isRemoved()) return;
    const Point from = node->localToScreen({0, 0}), to = node->localToScreen({size_.width, size_.height});
    rect_ = {from.x, from.y, to.x, to.y};
}

bool TextView::isSeen() const {
    const NodePtr node = at_.lock();
    // Covers are counted, so a field under two of them stays hidden until both are gone. A width
    // of 0 stands for a fixed place, which needs no node.
    return covers_ == 0 && (size_.width == 0 || (node && node->isShown()));
}

// Android's field can't be moved: it is made anew where the player sees it next.
void TextView::layAndroids() {
    if (androids_) line_.setText(androids_->getText());
    // Compares with the place at the last render. A field that moves a pixel or more loses
    // Android's field now and gets a new one at the first render that finds it at rest.
    const bool rests = isNear(rect_, androidsRect_);
    if (!rests || !isSeen()) {
        androids_ = nullptr;
        androidsRect_ = rect_;
        return;
    }
    if (!androids_) {
        androids_ = std::make_unique<DravikTextView>(rect_);
        androids_->setSingleLine();
        androids_->setText(line_.text());
        isDressed_ = false;
    }
    // The setters clear this flag, so the looks are passed on only after a change or for a new
    // field.
    if (std::exchange(isDressed_, true)) return;
    constexpr double unit = 14.0 / 24; // Android's letters of 14 are as high as ours of 24
    // First: it would show what is hidden.
    if (inputType_) androids_->setInputType(*inputType_);
    androids_->setPassWordMode(hidden_);
    androids_->setHint(hint_);
    androids_->setFontSize(fontSize_ * unit);
    androids_->setTextColor(textColor_);
    androids_->setHintColor(hintColor_);
    androids_->setBgColor(bgColor_);
}

TextCover& TextCover::operator=(TextCover&& other) noexcept {
    // The fields covered so far must be released before the list is replaced, or their counts
    // would never come down.
    cancel();
    views_ = std::move(other.views_);
    return *this;
}

void TextCover::cancel() {
    // The list is emptied first, so a second call, or the destructor after it, lowers no count
    // twice.
    for (const TextViewPtr& view : std::exchange(views_, {})) --view->covers_;
}

TextEntry::TextEntry(App& app, Display& display)
    : app_(app), display_(display), isAndroids_(DravikTextView::isHere()) {
    drawing_ = display.evRender.add([this](Canvas& canvas) { draw(canvas); });
    // On desktops the system sends letters from the start, and its input method takes the game's keys away.
    SDL_StopTextInput();
}

TextEntry::~TextEntry() {
    drawing_.cancel();
    // Callers may hold fields longer than the entry lives; without an owner, their setFocus() and
    // remove() no longer reach it.
    for (const TextViewPtr& view : views_) view->owner_ = nullptr;
}

TextViewPtr TextEntry::open(const Box& rect) {
    views_.push_back(std::make_shared<TextView>(this, rect));
    return views_.back();
}

TextViewPtr TextEntry::open(const NodePtr& at, Size size) {
    views_.push_back(std::make_shared<TextView>(this, at, size));
    // A weak pointer, so that the node doesn't keep a field alive that was removed earlier.
    at->evRemoved.add([view = std::weak_ptr(views_.back())] {
        if (const TextViewPtr gone = view.lock()) gone->remove();
    });
    return views_.back();
}

TextCover TextEntry::cover() {
    // Comes before the copy: a field that a focus listener opens here is covered as well.
    focus(nullptr);
    TextCover cover;
    cover.views_ = views_;
    for (const TextViewPtr& view : views_) ++view->covers_;
    return cover;
}

void TextEntry::focus(TextView* view) {
    if (isAndroids_) return;
    edited_ = app_.time();
    // The player may have put the phone's keyboard away.
    if (focused_ == view && (!view || SDL_IsTextInputActive())) return;
    // Held until the end, since a listener may remove the field that loses the focus.
    const TextViewPtr before = focused_ ? focused_->shared_from_this() : nullptr;
    // Unfinished composition is dropped; only inserted text stays.
    if (before) before->line_.compose("");
    focused_ = view;
    if (before && before.get() != view) before->evFocus(false);
    if (focused_ != view) return; // a listener has moved on
    if (!view) return SDL_StopTextInput();
    if (before.get() != view) view->evFocus(true);
    // Removing a field takes its focus first, so this also stops when a listener has ended the
    // view.
    if (focused_ != view) return;
    const Box& box = view->rect_;
    // With 2 pixels to a point, 300 pixels become 150.
    const auto points = [this](double pixels) { return static_cast<int>(pixels / pixelsPerPoint); };
    const SDL_Rect place{points(box.left), points(box.top), points(box.width()), points(box.height())};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

bool TextEntry::touch(const TouchInput& input) {
    if (isAndroids_) return false;
    if (input.kind != TouchInput::Kind::down) {
        // Only the finger that went down on a field is kept from the game; others pass through.
        if (input.index != finger_) return false;
        if (input.kind != TouchInput::Kind::move) finger_ = 0;
        return true;
    }
    // From the back: where fields overlap, the one opened last gets the tap. Each follows its node
    // first, so the test uses its present place.
    const auto hit = std::find_if(views_.rbegin(), views_.rend(), [&](const TextViewPtr& view) {
        view->follow();
        return view->isSeen() && holds(view->rect_, input.x, input.y);
    });
    if (hit == views_.rend()) {
        focus(nullptr);
        // The tap that ends typing still reaches the game.
        return false;
    }
    finger_ = input.index;
    TextView& view = **hit;
    focus(&view);
    // The caret goes to the nearest gap between two letters.
    const double at = display_.screenToContent({input.x, input.y}).x -
                      display_.screenToContent({view.rect_.left, 0}).x + view.scrolled_;
    const double size = sizeOf(view);
    // The distance to the gap before the first letter. With letters 10 wide and a tap at 24, the
    // distances run 24, 14, 4, 6: the last is larger, so the caret goes back to the gap at 20.
    double best = at;
    view.line_.moveTo(0);
    for (size_t place = 0; place < view.getText().size();) {
        view.line_.move(1);
        const size_t next = view.line_.caret();
        const double distance = std::abs(widthOf(view.shown(next), size) - at);
        if (distance > best) {
            view.line_.moveTo(place);
            break;
        }
        best = distance;
        place = next;
    }
    return true;
}

bool TextEntry::key(const SDL_Event& event) {
    if (!focused_) return false;
    edited_ = app_.time();
    switch (event.type) {
    case SDL_TEXTINPUT:
        focused_->line_.insert(event.text.text);
        return true;
    case SDL_TEXTEDITING:
        focused_->line_.compose(event.edit.text);
        return true;
    case SDL_KEYDOWN:
        edit(event.key.keysym.sym, event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI));
        return true;
    case SDL_KEYUP:
        // The game heard nothing of the key going down, so it doesn't hear of the release either.
        return true;
    default:
        return false;
    }
}

void TextEntry::edit(int key, bool control) {
    LineEditor& line = focused_->line_;
    // The input method has these keys until it is done.
    if (!line.composition().empty()) return;
    switch (key) {
    case SDLK_BACKSPACE:
        return line.eraseBefore();
    case SDLK_DELETE:
        return line.eraseAfter();
    case SDLK_LEFT:
        return line.move(-1);
    case SDLK_RIGHT:
        return line.move(1);
    case SDLK_HOME:
        return line.moveTo(0);
    case SDLK_END:
        return line.moveTo(line.text().size());
    case SDLK_TAB:
        return focusNext();
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return focus(nullptr);
    case SDLK_v:
        // A plain v arrives as SDL_TEXTINPUT; inserting it here too would double it.
        if (!control) return;
        if (char* text = SDL_GetClipboardText()) {
            line.insert(text);
            SDL_free(text);
        }
    }
}

void TextEntry::focusNext() {
    const auto isFocused = [this](const TextViewPtr& view) { return view.get() == focused_; };
    // Needs a focused field in the list, which key() has checked: stepping past the end would be
    // undefined. After the last field comes the first.
    auto next = std::find_if(views_.begin(), views_.end(), isFocused) + 1;
    if (next == views_.end()) next = views_.begin();
    focus(next->get());
}

double TextEntry::sizeOf(const TextView& view) const {
    // A field 40 high on its node and 80 on the screen has scale 2: letters of 24 become 48, below
    // the cap of 52.8. The content scale then turns screen pixels into design pixels.
    const double height = view.rect_.height(), scale = view.size_.height > 0 ? height / view.size_.height : 1;
    return std::min(view.fontSize_ * scale, 0.66 * height) * display_.getContentScale();
}

void TextEntry::draw(Canvas& canvas) {
    for (const TextViewPtr& view : views_) {
        view->follow();
        if (isAndroids_)
            view->layAndroids();
        else if (view->isSeen())
            draw(canvas, *view);
    }
}

void TextEntry::draw(Canvas& canvas, TextView& view) {
    const Point from = display_.screenToContent({view.rect_.left, view.rect_.top}),
                to = display_.screenToContent({view.rect_.right, view.rect_.bottom});
    const Box box{0, 0, to.x - from.x, to.y - from.y};
    const double size = sizeOf(view);
    const size_t caret = view.line_.caret();
    const std::string before = view.shown(caret), composed = view.line_.composition();
    // The caret lies between characters, so what is shown before it begins the whole, as dots too.
    const std::string after = view.shown(std::string::npos).substr(before.size());

    const double start = widthOf(before, size), end = start + widthOf(composed, size);
    // The caret is seen, and as much of the text as there is room for.
    const double longest = std::max(0.0, widthOf(before + composed + after, size) + 2 - box.width());
    // In a box 100 wide, text of 150 with the caret at its end scrolls by 52, 2 of them for the
    // caret. Moving the caret to 30 brings this down to 30; at 60 it stays 52. The bound from end
    // comes last and wins when a composition is wider than the box.
    view.scrolled_ = std::max(std::min({view.scrolled_, start, longest}), end + 2 - box.width());
    view.scrolled_ = std::max(view.scrolled_, 0.0);

    canvas.push();
    canvas.translate(from.x, from.y);
    canvas.clip(box);
    const auto with = [&](const Color& color, auto&& f) {
        canvas.push();
        canvas.setColor(color);
        f();
        canvas.pop();
    };
    if (view.bgColor_.a > 0) with(view.bgColor_, [&] { canvas.fillRect(box); });
    const bool isEmpty = view.getText().empty() && composed.empty();
    const auto text = laid(isEmpty ? view.hint_ : before + composed + after, size);
    with(isEmpty ? view.hintColor_ : view.textColor_, [&] {
        // The hint isn't scrolled: it starts at the left edge.
        canvas.translate(isEmpty ? 0 : -view.scrolled_, (box.height() - text->getSize().height) / 2);
        text->draw(canvas);
    });
    with(view.textColor_, [&] {
        canvas.translate(-view.scrolled_, 0);
        const double foot = box.height() / 2 + size * 0.6;
        if (!composed.empty()) canvas.fillRect({start, foot - 1.5, end, foot});
        // Lit for the first 0.6 of each second since the last edit, so the caret stays visible
        // during typing.
        const bool lit = std::fmod(app_.time() - edited_, 1.0) < 0.6;
        if (view.isFocused() && lit) canvas.fillRect({end, foot - size * 1.2, end + 2, foot});
    });
    canvas.pop();
}
