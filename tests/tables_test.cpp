#include <gtest/gtest.h>

#include "tables/table.h"

TEST(Tables, EveryFileReadsWithoutAComplaint) {
    for (auto* table : TableFile::all()) table->load();
    for (auto& problem : TableFile::problems()) ADD_FAILURE() << problem;
}
