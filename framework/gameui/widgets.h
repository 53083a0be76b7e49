// The widgets of layouts, for screens: what a layout calls its kinds, and the classes that they are here.
//
//     text                  Label             check, switch    Switch
//     button, push          Button            slider           Slider
//     bar                   LoadingBar        particles        ParticleEmitter
//     list                  ListViewPanel     list "rows"      ListViewPanel2
//                                             list "recycle"   ListViewEx
//     all others            UIBase
#pragma once

#include "framework/gameui/button.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/list_panel.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/recycling_list.h"
#include "framework/gameui/slider.h"
#include "framework/gameui/switch.h"
