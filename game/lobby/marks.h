// What the lobby remembers of its player.
#pragma once

// Guides: the first visit is over; the evening's steps were made once, and the cue is looked after from then on.
constexpr const char *visitedGuide = "17199001", *enteredGuide = "17207001";

