// The billiards table's physics: one Physics object a table.
#pragma once
