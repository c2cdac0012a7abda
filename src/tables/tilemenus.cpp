/*
 * Defines the table of tile menus that the header declares.
 */
#include "tables/tilemenus.h"

namespace config {
const Table<TileMenuRow> tileMenus("tileMenus");
}
