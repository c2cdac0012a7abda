/*
 * Defines the tables of purchases, VIP levels and timed events. Constructing one just enters it in
 * TableFile::all(); the file of that name is read at the first use of its rows. Ref and KeyRef
 * find a table by the same name, so it must match both.
 */
#include "tables/offers.h"

namespace config {
const Table<GoldPriceRow> tempGoldPrice("tempGoldPrice");
const Table<PackageRow> tempPackage("tempPackage");
const Table<CardRow> tempMonthlyCard("tempMonthlyCard"), tempSubscriptions("tempSubscriptions");
// Its first column is a text, so rows refer to it with KeyRef.
const Table<StoreProductRow> payMoney("payMoney");
const Table<VipRow> tempVIP("tempVIP");
const Table<VipIconRow> tempVIPIcon("tempVIPIcon");
const Table<VipPointRow> tempVIPPoint("tempVIPPoint");
const Table<EventCenterRow> tempEventCenter("tempEventCenter");
const Table<OperateTaskRow> operateTaskConfig("operateTaskConfig");
const Table<EventRow> tempEvent("tempEvent");
const Table<RechargeRelayRow> tempRechargeRelay("tempRechargeRelay");
const Table<ConsumptionRow> tempConsumption("tempConsumption");
const Table<FanActivityRow> fan_activities("fan_activities");
const Table<LimitedCompetitionRow> tempLimitedCompetition("tempLimitedCompetition");
const Table<LimitCompetitionRewardRow> tempLimitCompetitionreward("tempLimitCompetitionreward");
const Table<ScoreRow> tempScore("tempScore");
const Table<TimeArrayRankRow> tempTimeArrayRank("tempTimeArrayRank");
}  // namespace config
