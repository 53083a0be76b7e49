// Which widget a description makes.
#include "engine/view/hooks.h"
#include "framework/gameui/button.h"
#include "framework/gameui/gameui.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/list_panel.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/recycling_list.h"
#include "framework/gameui/slider.h"
#include "framework/gameui/switch.h"

#include <map>

namespace gameui {
namespace {
// One instantiation for a widget class gives a plain function, so makers of different widgets
// share one pointer type for the table below and for addWidgetKind.
template <class Widget> UIPtr make(DescriptionPtr description) {
    return std::make_shared<Widget>(std::move(description));
}

constexpr struct {
    std::string_view type;
    UIPtr (*make)(DescriptionPtr);
} widgetKinds[] = {
    {"gameui.Node", make<Node>},
    {"gameui.Label", make<Label>},
    {"gameui.Sprite", make<Sprite>},
    {"gameui.Button", make<Button>},
    {"gameui.Switch", make<Switch>},
    {"gameui.ButtonSwitch", make<ButtonSwitch>},
    {"gameui.LoadingBar", make<LoadingBar>},
    {"gameui.Slider", make<Slider>},
    {"gameui.ParticleEmitter", make<ParticleEmitter>},
    {"gameui.CCSRoot", make<CCSRoot>},
    {"gameui.ListViewPanel", make<ListViewPanel>},
    {"gameui.ListViewPanel2", make<ListViewPanel2>},
    {"gameui.ListViewEx", make<ListViewEx>},
    {"gameui.WaterflowLayoutPanel", make<WaterflowLayoutPanel>},
};

// A local static is built on the first call, so kinds can be added while other globals are still
// being initialised, whatever their order.
std::map<std::string, UIPtr (*)(DescriptionPtr)>& moreKinds() {
    static std::map<std::string, UIPtr (*)(DescriptionPtr)> all;
    return all;
}
} // namespace

// A type that is added again gets the newer maker. One that widgetKinds lists keeps its maker
// there, because createNode looks in that table first.
void addWidgetKind(const std::string& type, UIPtr (*make)(DescriptionPtr)) {
    moreKinds()[type] = make;
}

// The description must not be null, as its type is read without a check. It is moved only when a
// maker has been chosen, so the later lookup and the warning can still read it.
UIPtr createNode(DescriptionPtr description) {
    for (const auto& kind : widgetKinds)
        if (kind.type == description->type) return kind.make(std::move(description));
    if (const auto found = moreKinds().find(description->type); found != moreKinds().end())
        return found->second(std::move(description));
    viewHooks().warn("no widget of type " + description->type + " for " + description->name);
    return make<Node>(std::move(description));
}
} // namespace gameui
