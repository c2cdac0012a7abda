/*
 * Checks how JSON becomes Value objects and how these fill records declared with FIELDS. Reading
 * is lenient: numbers and texts convert into each other, and what is missing or broken gives an
 * empty value or the caller's fallback. Changes go through with(), which leaves the original as it
 * was.
 */
#include "engine/fields.h"

#include <gtest/gtest.h>

TEST(Value, NumbersAndTextsStandForEachOther) {
    Value reply = Value::parse(R"({"gold": "120", "rate": 1.5, "name": 7, "open": true, "nothing": null})");
    EXPECT_EQ(reply["gold"].num(), 120);
    EXPECT_EQ(reply["rate"].num(), 1);
    EXPECT_EQ(reply["name"].text(), "7");
    EXPECT_TRUE(reply["open"].flag());
    EXPECT_FALSE(reply["nothing"]);
    EXPECT_EQ(reply["gone"]["deeper"][3].num(5), 5);
}

TEST(Value, AListMayStandForAMap) {
    for (const char* json : {R"({"1": 5, "2": 6})", "[5, 6]"}) {
        const Value map = Value::parse(json);
        EXPECT_EQ((read<std::map<int, int>>(map)), (std::map<int, int>{{1, 5}, {2, 6}}));
        EXPECT_EQ(map["2"].num(), 6);
        // A list read as a map counts from 1: in [5, 6] the key "2" gives 6, while "0" and "3" lie
        // outside.
        for (const char* key : {"0", "3", "name"}) EXPECT_FALSE(map[key]) << key;
    }
}

TEST(Value, BodiesAreWrittenAsJson) {
    Value body{{"id", int64_t{1} << 40}, {"name", "a \"b\"\n\x01"}, {"list", Value::list({1, 2.5, true, Value()})}};
    EXPECT_EQ(body.json(), "{\"id\":1099511627776,\"name\":\"a \\\"b\\\"\\n\\u0001\",\"list\":[1,2.5,true,null]}");
    EXPECT_EQ(Value::parse(body.json()).json(), body.json());
    EXPECT_EQ(body.with("id", 2)["id"].num(), 2);
    EXPECT_EQ(body["id"].num(), int64_t{1} << 40);
}

TEST(Value, ARecordThatChangesOftenForgetsWhatItWas) {
    Value record{{"name", "Aldwin"}, {"army", {{"42300001", 500}}}, {"log", Value::list({})}};
    // The log takes "last" from the record before the change, hence 299998 beside 299999 at the
    // end.
    for (int i = 0; i < 300'000; ++i)
        record = record.with("last", std::to_string(i)).with("log", Value::list({record["last"], i}));
    EXPECT_EQ(record.json(), R"({"name":"Aldwin","army":{"42300001":500},"last":"299999","log":["299998",299999]})");
}

TEST(Value, BrokenInputGivesNothingOrIsRepaired) {
    EXPECT_FALSE(Value::parse("{\"a\":"));
    EXPECT_FALSE(Value::parse(""));
    EXPECT_FALSE(Value::parse(std::string(5000, '[')));
    EXPECT_EQ(Value::parse("{\"a\":\"x\xFFy\"}")["a"].text(), "x\uFFFDy");
    // Even the two ends of int64_t count as too large, so num() returns its fallback of 7.
    for (const char* huge : {"1e300", "9223372036854775807", "\"-9223372036854775808\""})
        EXPECT_EQ(Value::parse(fmt::format("[{}]", huge))[0].num(7), 7);
    // The limit of 2 cuts a list of lists, but not one that also holds plain numbers.
    EXPECT_EQ(Value::parse("[[1], [2], [3]]", 2).json(), "[[1],[2]]");
    EXPECT_EQ(Value::parse("[1, 2, [3]]", 2).size(), 3u) << "a packed list, whose values may be records";
}

struct Recruit {
    int code = 0, count = 0;
    FIELDS(code, count)
};
struct Camp {
    int64_t id = 0;
    std::string name;
    std::vector<Recruit> army;
    FIELDS(id, name, army)
};

TEST(Record, MissingKeysStayAsTheyWere) {
    Camp camp{7, "North", {}};
    fill(camp, Value::parse(R"({"army": [{"count": 5, "code": "401"}, 3], "id": 8})"));
    EXPECT_EQ(camp.id, 8);
    EXPECT_EQ(camp.name, "North");
    ASSERT_EQ(camp.army.size(), 2u);
    EXPECT_EQ(camp.army[0].code, 401);
    EXPECT_EQ(camp.army[0].count, 5);
    // The 3 is no record, yet it keeps its place in the list as a Recruit with default values.
    EXPECT_EQ(camp.army[1].code, 0);
}
