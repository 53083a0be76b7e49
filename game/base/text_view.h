// Where players type: the phone's own text fields, and what may be typed into them.
#pragma once

#include "engine/core/agent.h"
#include "engine/host/textview.h"
#include "engine/view/node.h"

#include <functional>
#include <string>

// A text field whose upper left corner lies on the node's origin; it goes where the node goes, and ends with it.
// The size is in design pixels. While the player types, the frame around it is lit.
TextViewPtr displayTextView(DisplayNode& at, double width, double height, double fontSize = 24);

// A name, number or code that was typed there, without the blanks that keyboards add around it; empty without a field.
std::string typedIn(const TextViewPtr& field);
// Tells it whenever it has changed, as long as the agent is there.
Handle whileTyping(const Agent& agent, const TextViewPtr& field,
                   std::function<void(const std::string& typed)> changed);

// Whether a nickname may be used, as the text of its verdict (game/rules/nickname.h): "310200" when it may.
std::string limitString(const std::string& text);

// What is wrong with a gift code before the server has seen it; 0 when nothing is.
constexpr int codeIsEmpty = 10000; // or blanks alone
constexpr int codeHasBlanks = 10001;
int limitStringForCDK(const std::string& text);
