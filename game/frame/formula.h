// Points of the table in its four frames:
//   table    origin in the middle of the cloth, x along its length, y up; one unit is one design pixel
//   physics  the same in whole numbers, ONE for 480 table units
//   dravik   the design screen, y down from its upper left corner
//   ccs      positions in layout files: the screen's, y lowered by its height
#pragma once

#include "engine/view/geometry.h"

namespace formula {
double distance(double x1, double y1, double x2, double y2);

Point table2ccs(double x, double y);
Point ccs2table(double x, double y);
Point table2physics(double x, double y); // rounded up, below zero as well: both players' phones must agree
Point physics2table(double x, double y);
Point physics2ccs(double x, double y);
Point ccs2physics(double x, double y);
Point dravik2table(double x, double y);
Point table2dravik(double x, double y);
Point dravik2ccs(double x, double y);
Point ccs2dravik(double x, double y);
Point physics2dravik(double x, double y);
Point dravik2physics(double x, double y);

// The area of the cue ball that a point of spin lies in, its middle being 0, 0: 5 there, else 1 towards negative y, 2
// towards negative x, 3 and 4 opposite them.
int getSpinArea(double x, double y);
} // namespace formula
