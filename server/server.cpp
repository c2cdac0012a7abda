/*
 * Runs the game's server on this device: web requests, a push channel and one file for the world.
 * poll drives it all: it takes orders from the channel, then from the web, then lets time pass for
 * who is logged in, and saves when due. Orders with a handler go through attempt, which plays what
 * is overdue, runs the handler and puts player and realm back if it throws. Handlers leave their
 * news in player.pushes, which sendPushes empties. player() also enters the kingdom of whom it
 * returns, so realm() follows the player asked for last. start must come before leadClient, which
 * hands out the ports.
 */
#include "server/server.h"

#include "engine/codec.h"
#include "engine/files.h"
#include "engine/pixels.h"
#include "engine/timer.h"
#include "link/plugin.h"
#include "link/settings.h"
#include "server/activity/activities.h"
#include "server/alliance/rallies.h"
#include "server/city/jobs.h"
#include "server/field/field.h"
#include "server/kept.h"
#include "server/kingdom/strongholds.h"
#include "server/lord/missions.h"
#include "server/message.h"
#include "server/setting/account.h"
#include "server/shop/shop.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tables/goods.h"
#include "tables/lord.h"

#include <fmt/ranges.h>

using namespace server;

// The feedback of success, in envelopes and in frames of the push channel alike.
static constexpr int OK = 1000;

GameServer::GameServer() {
    // Comes first, so that now() already gives the present while the world is founded.
    setClock(wallTime());
    foundWorld();
    closeMaps();
}

GameServer::~GameServer() {
    // save only starts the writing; endSaving waits until it is done, so the last state isn't cut
    // off.
    if (changed) save();
    endSaving();
}

bool GameServer::start(int httpPort, int pushPort) {
    webPort = web.open(httpPort);
    channelPort = channel.open(pushPort);
    if (!webPort || !channelPort) log("The local game server finds its ports taken");
    // After the ports are open, because load writes this run's port into the addresses of
    // pictures.
    load();
    return webPort && channelPort;
}

std::string GameServer::address() const { return fmt::format("http://127.0.0.1:{}", webPort); }

void GameServer::leadClient() const {
    auto& settings = config::settings;
    const std::string host = address();
    settings.Get_ServerList_Url = host + "/servers";
    settings.SERVER_URL = host + "/hr?";
    settings.SERVICE_SERVER_URL = settings.CENTER_SERVER_URL = host + "/sv?";
    settings.UPLOAD_URL = host + "/hs";
    if (settings.CDN_URL.empty()) settings.CDN_URL = host + "/";
    settings.SOCKET_HOST = "127.0.0.1";
    settings.SOCKET_PORT = channelPort;
    settings.http_port = settings.GOLD_PORT = webPort;
    // The tests for empty leave alone what is set already, while the addresses and ports above are
    // replaced each time.
    if (settings.DEV_UID.empty()) settings.DEV_UID = lastPlayer();
    if (settings.DEV_GOOGLE.empty()) settings.DEV_GOOGLE = "1001|lord@castle.example";
    if (settings.DEV_FACEBOOK.empty()) settings.DEV_FACEBOOK = "2001";
    // hasToken and signedText read these same two settings, so the client has to take them over
    // before its first request.
    if (settings.DEV_TOKEN.empty()) settings.DEV_TOKEN = digits(12);
    if (settings.SIGN_SECRET.empty()) settings.SIGN_SECRET = digits(6);
}

// Who has played last goes on; who comes for the first time is a new lord.
std::string GameServer::lastPlayer() const {
    // For a world without players: the ending makes player() begin a new game under this id.
    std::string last = digits(9) + "new";
    int64_t time = 0;
    for (auto& [uid, player] : world.players) {
        // A lord's entry lies in the realm of his own kingdom, so that must be entered before
        // lastLoadTime is read. The kingdom of the last one looked at stays entered.
        enterKingdom(kingdomOf(player));
        if (const Lord& lord = realm().lords[uid]; lord.lastLoadTime > time) last = uid, time = lord.lastLoadTime;
    }
    return last;
}

void GameServer::leaveFor(double seconds) {
    // Real time, not the game's. Until then poll returns at once and nobody's life goes on;
    // afterwards it opens the same ports again.
    backAt = wallTime() + int64_t(seconds * 1000);
    web.shut();
    channel.shut();
}

// What follows from all that happens to a player.
static void followUp(Player& player) {
    // enrol follows the missions, so the realm gets the figures as they are after them; tellNews
    // closes the round, when the other steps are done.
    checkMissions(player);
    enrol(player);
    keepPace(player);
    showMap(player);
    player.tellNews();
}

static bool live(Player& player) {
    bool happened = advanceMarches(player);
    // With |= the beats run even if a march has already moved; || would skip them.
    happened |= Beat::pass(player);
    if (happened) followUp(player);
    return happened;
}

static int64_t nextMoment(const Player& player) {
    constexpr int64_t STEP = 5 * MINUTE;
    // The time stands at five minutes from now unless one of the calls below sets another, so
    // catchUp goes in short steps even when nothing is due.
    Next next{.after = now(), .time = now() + STEP};
    tellArrivals(player, next);
    tellRallies(player, next);
    tellEnds(player, next);
    tellWars(next);
    tellDays(next);
    return next.time;
}

// What has come to pass since the last beat, one thing after the other, each at its own time. Who isn't there finds it
// all in the login.
static bool catchUp(Player& player, bool isThere) {
    constexpr int64_t LONGEST = 7 * DAY;
    // Read before the clock is set back, since now() gives the past from then on.
    const int64_t until = now(), last = Beat::last(player);
    // A last of 0 means that there was no beat yet, so there is nothing to make up for.
    if (!last || last >= until) return false;
    bool happened = false;
    // After 30 days away only the last 7 are played.
    Past clock(std::max(last, until - LONGEST));
    // Stops short of the present, which is left to the caller: poll goes on with live, attempt
    // with the order.
    for (int64_t time; (time = nextMoment(player)) < until;) {
        clock.moveTo(time);
        feedArmy(player);
        player.push(Push::stocks, {{"resource", player.stocks()}});
        happened |= live(player);
        // Thrown away at each step, as nobody is there to hear them.
        if (!isThere) player.pushes.clear();
    }
    return happened;
}

void GameServer::poll() {
    if (backAt) {
        if (wallTime() < backAt) return;
        backAt = 0;
        web.open(webPort);
        channel.open(channelPort);
    }
    // Orders first: who sends out a march and opens the map finds it there.
    channel.poll();
    for (auto& connection : channel.connections) servePush(connection);
    web.poll();
    for (auto& connection : web.connections)
        while (auto request = nextRequest(connection)) serveWeb(connection, *request);
    for (auto& uid : loggedIn)
        guarded("the life of a player", [&] {
            Player& served = player(uid);
            if (hears(uid)) {  // his life waits for his line
                changed |= catchUp(served, true);
                changed |= live(served);
            }
            sendPushes(served);
        });
    constexpr double SOON = 5, LATER = 60;  // what goes on by itself would do so again
    // An order is saved 5 seconds after the last save at the earliest, mere passing of time after
    // 60.
    if (changed && runTime() - savedAt > (isOrdered ? SOON : LATER)) save();
}

// --- Answers

Player& GameServer::player(const std::string& named) {
    // An empty id stands for the player in the settings.
    std::string uid = named.empty() ? config::settings.DEV_UID : named;
    auto found = world.players.find(uid);
    if (found == world.players.end()) {
        enterKingdom(1);
        // An unknown id makes a player: "new" or "newfree" at its end starts from the beginning,
        // any other in the middle of the game. Callers that must not make one ask world.players
        // first.
        const bool isNew = uid.ends_with("new") || uid.ends_with("newfree");
        found = world.players.emplace(uid, isNew ? newPlayer(uid) : midGamePlayer(uid)).first;
        enrol(found->second);
        if (std::ranges::any_of(world.players, [&](auto& each) { return newGameOf(each.second) == uid; }))
            moveByChance(found->second);  // far from the castle that he has left for it
    }
    // Done at each call, not only for new players, because the player served before may live in
    // another kingdom.
    enterKingdom(kingdomOf(found->second));
    return found->second;
}

static Value refusal(Refusal code, const std::string& info) {
    Value content{{"feedback", int(code)}};
    return info.empty() ? content : content.with("info", info);
}

static Value envelope(const Value& content) {
    // A refusal brings its own feedback and keeps it.
    Value whole = content["feedback"] ? content : content.with("feedback", OK);
    return {{"serverTime", now()}, {"content", whole}};
}

static Value merge(const Value& content, const Value& more) {
    // Maps are merged key by key, and anything else in more replaces what was there: {a: {x: 1}}
    // with {a: {y: 2}} gives {a: {x: 1, y: 2}}.
    if (!content.isMap() || !more.isMap()) return more;
    Value merged = content;
    for (auto [key, value] : more.members()) merged = merged.with(key, merge(merged[key], value));
    return merged;
}

Value GameServer::answer(std::string_view message, const Value& body, std::string uid) {
    // The text messageId tells these messages apart. Their whole body is joined into the content,
    // since that is what a handler gets to see.
    if (body["messageId"].kind() == Value::Kind::Text)  // for the service server, whose replies have no envelope
        return answerPlainly(message, {{"content", join(body["content"], body)}}, uid)["content"];
    Value whole = answerPlainly(message, body, uid);
    auto more = additions.find(message);
    return more == additions.end() ? whole : merge(whole, {{"content", more->second}});
}

// The client asks for it by itself, whatever the player does.
static bool isOrder(std::string_view message) {
    return message != "User_Refresh_Food" && message != "User_Get_System_Time";
}

Value GameServer::answerPlainly(std::string_view message, const Value& body, const std::string& uid) {
    Player& served = player(uid);
    // From here on poll lets his life go on and hear takes his orders.
    if (message == "User_Login") loggedIn.insert(served.uid);
    auto* handler = Message::find(message);
    if (!handler) {
        // Without handler or fixed reply the client still gets a success with nothing in it.
        Value fixed = fixedReply(message);
        return envelope(fixed ? fixed : Value::map({}));
    }
    Value content;
    const auto refused = attempt(message, served, [&] { content = (*handler)(served, body["content"]); });
    if (refused) return envelope(refusal(refused->code, refused->info));
    isOrdered |= isOrder(message);
    // Before the reply is returned, so what the handler pushed is under way when the answer goes
    // out.
    sendPushes(served);
    return envelope(content);
}

// What is refused, or fails, leaves nothing half done.
std::optional<Refused> GameServer::attempt(std::string_view what, Player& player, const std::function<void()>& act) {
    // Before the copies are made: what the past has brought must stay even if the order is
    // refused.
    guarded("the life of a player", [&] {  // what was before comes first
        changed |= catchUp(player, hears(player.uid));
        sendPushes(player);
    });
    Player before = player;
    // served stays with this realm even if act enters another kingdom, so the copy goes back to
    // where it came from.
    Realm &served = realm(), realmBefore = served;
    std::optional<Refused> refused;
    try {
        act();
        // Inside the try, so a failure in what follows undoes the order as well.
        followUp(player);
        changed = true;
        return {};
    } catch (const Refused& why) {
        refused = why;
    } catch (const std::exception& error) {
        log("The local game server fails at {}: {}", what, error.what());
        refused = Refused{Refusal::Broken, {}};
    }
    // Pushes that the order has left with the player go with him, so nothing is told that didn't
    // happen.
    player = std::move(before);
    served = std::move(realmBefore);
    // act may have entered another kingdom before it failed.
    enterKingdom(served.kingdom);
    if (!refused->info.empty()) log("The local game server refuses {}: {}", what, refused->info);
    return refused;
}

// --- HTTP

// The same text as the client's, made anew: a slip on either side shows.
static std::string signedText(const Value& content) {
    std::vector<std::string> parts;
    for (auto [key, value] : content.members())
        if (key != "sign" && value.kind() != Value::Kind::Flag && !value.isList() && !value.isMap())
            parts.push_back(fmt::format("{}={}", key, value.text()));
    std::sort(parts.begin(), parts.end());
    parts.push_back(config::settings.SIGN_SECRET);
    return fmt::format("{}", fmt::join(parts, "&"));
}

static bool hasToken(const WebRequest& request) {
    auto token = request.headers.find("authorization");
    return token != request.headers.end() && token->second == "Bearer " + config::settings.DEV_TOKEN;
}

// An empty player id enters the new game that somebody has asked for.
std::string GameServer::gameOf(const std::string& uid) const {
    if (!uid.empty()) return uid;
    // Passes over new games that have begun already; the first that hasn't is entered.
    for (auto& [id, player] : world.players)
        if (auto& next = newGameOf(player); !next.empty() && !world.players.count(next)) return next;
    return digits(9) + "new";
}

Value GameServer::checked(const WebRequest& request, const std::string& uid) {
    // A refusal here is an ordinary envelope with Refusal::Broken, not an HTTP error, and it is
    // logged.
    auto refuse = [](const std::string& info) {
        log("The local game server refuses a request: {}", info);
        return envelope(refusal(Refusal::Broken, info));
    };
    auto method = request.query.find("method");
    if (method == request.query.end()) return refuse("it names no message");
    const std::string& message = method->second;
    if (!hasToken(request)) return refuse(message + " comes without the login's token");
    Value body = Value::parse(request.body), content = body["content"];
    std::string text = signedText(content), sign = content["sign"].text();
    int64_t code = content["random_code"].num();
    if (code < 1 || code > 100000) return refuse(message + " has no random code");

    // Messages for the service server sign with URL encoding and have no number to compare. The
    // others sign with Base64, and their number must be that of Protocols.
    if (body["messageId"].kind() == Value::Kind::Text) {
        if (sign != codec::urlEncode(text)) return refuse(message + " is signed wrongly");
        return answer(message, body, uid);
    }
    if (sign != codec::base64(text)) return refuse(message + " is signed wrongly");
    auto* row = config::Protocols.find(message);
    if (!row || row->messageId != body["messageId"].num())
        return refuse(message + " has no such number in Protocols.tsv");
    // Only a login may turn an empty id into a new game; with other messages it means the player
    // in the settings.
    return answer(message, body, message == "User_Login" ? gameOf(uid) : uid);
}

void GameServer::serveWeb(Connection& connection, const WebRequest& request) {
    auto query = [&](const char* name) {
        auto found = request.query.find(name);
        return found == request.query.end() ? std::string() : found->second;
    };
    if (request.path == "/servers") {
        const auto player = world.players.find(plugin::savedAccount().uid);  // who is about to log in
        const int64_t kingdom = player == world.players.end() ? 1 : kingdomOf(player->second);
        Value row{{"id", 1}, {"name", kingdomRecord(kingdom)["kindomName"]}, {"status", 2}, {"ip", "127.0.0.1"},
            {"port", channelPort}, {"http_port", webPort}};
        return reply(connection, request, 200, Value{{"serverInfo", Value::list({row})}}.json());
    }
    if (request.path == "/hr") {
        std::string parameters = codec::fromBase64(query("p")).value_or("");
        size_t from = parameters.find("uid=");
        if (from == std::string::npos) return reply(connection, request, 400, "");
        // In a=1&uid=42&b=2 the value starts at 8 and ends before the & at 10, which gives 42.
        // Without a further & the length is far too large and substr stops at the end.
        std::string uid = parameters.substr(from + 4, parameters.find('&', from) - from - 4);
        return reply(connection, request, 200, checked(request, uid).json());
    }
    if (request.path == "/sv") {  // the centre server, which hears of purchases alone
        Value order = Value::parse(request.body)["content"];
        // Asked before answer, which would make a player of an unknown name.
        bool known = hasToken(request) && world.players.count(order["UserName"].text());
        if (!known) return reply(connection, request, 403, "");
        Value answered = answer("Google_Play_Payment", {{"content", order}}, order["UserName"].text());
        save(), endSaving();  // the device forgets the order once it has heard
        return reply(connection, request, 200, answered.json());
    }
    if (request.path == "/getPlayerGold" && world.players.count(query("Uid")))
        return reply(connection, request, 200, std::to_string(player(query("Uid")).gold));
    if (request.path == "/jihuoma" && world.players.count(query("UId"))) {
        const bool isNew = redeem(player(query("UId")), query("Index"));
        return reply(connection, request, 200, Value{{"Status", isNew ? 0 : 1}}.json());
    }
    if (request.path == "/hs" && world.players.count(query("uid")) && isPicture(request.body)) {
        // The name comes from the contents, so the same picture sent twice is one file.
        const std::string name = "heads/" + codec::sha256(request.body);
        files::write(name, request.body);
        return reply(connection, request, 200, address() + "/" + name);
    }
    if (request.path.starts_with("/heads/") && files::isSafeName(request.path.substr(1)))
        if (auto picture = files::read(request.path.substr(1))) return reply(connection, request, 200, *picture);
    reply(connection, request, 404, "");
}

// --- The push channel

static std::string frame(int command, const Value& body, int feedback = OK) {
    ByteWriter content;
    // Command, feedback and the text with its length; the line below puts the length of the whole
    // before it. What servePush reads has the same form without the feedback.
    content.writeInt(command).writeInt(feedback).writeStringInt(codec::urlEncode(body.json()));
    return ByteWriter().writeStringInt(content.bytes).bytes;
}

bool GameServer::hears(const std::string& uid) const {
    // Whoever has set onPush hears for every player, with or without a connection.
    return onPush || std::ranges::any_of(channel.connections, [&](auto& each) { return each.uid == uid; });
}

void GameServer::push(const std::string& uid, int command, const Value& body) {
    bool heard = false;
    for (auto& connection : channel.connections)
        if (connection.uid == uid) {
            connection.sending += frame(command, body);
            heard = true;
        }
    // Only if no connection took it, so nobody hears the same news twice.
    if (!heard && onPush) onPush(command, body);
}

void GameServer::sendPushes(Player& player) {
    auto pushes = std::move(player.pushes);
    // A vector that was moved from may hold anything, so it is emptied expressly.
    player.pushes.clear();
    for (auto& [command, body] : pushes) {
        const bool isOfMap =
            command == Push::march || command == Push::fortress || command == Push::allianceSite || body["migrateInfo"];
        // Map news out of view is dropped, not kept for later.
        if (!isOfMap || isInView(player, body)) push(player.uid, command, body);
    }
}

void GameServer::servePush(Connection& connection) {
    if (runTime() - connection.heard > 60) connection.closing = true;  // it should beat every ten seconds
    while (connection.received.size() >= 4) {
        int32_t length = ByteReader(connection.received).readInt();
        // At least two numbers of four bytes, the command and the text's length, and at most
        // 1,048,576 bytes. After a length outside of this the next frame can't be found, so the
        // connection ends.
        if (length < 8 || length > 1 << 20) {
            connection.closing = true;
            connection.received.clear();
            return;
        }
        // The rest is still on its way; what has come stays for the next poll.
        if (connection.received.size() < size_t(length) + 4) return;
        ByteReader reader(std::string_view(connection.received).substr(4, size_t(length)));
        int command = reader.readInt();
        Value body = Value::parse(codec::urlDecode(std::string(reader.readStringInt())));
        // Only after reading, because the reader looks into this very buffer.
        connection.received.erase(0, size_t(length) + 4);
        hear(connection, command, body);
    }
}

void GameServer::hear(Connection& connection, int command, const Value& body) {
    if (command == Push::bind) {
        connection.uid = body["uid"].text();
        bool known = loggedIn.count(connection.uid);
        connection.sending += frame(Push::bound, {{"relogin", known ? 0 : 1}});  // 1: it was before a restart
    } else if (command == Push::heartbeat) {
        connection.sending += frame(Push::heartbeatHeard, Value::map({}));
    }
    // Not an else: bind and heartbeat may have handlers, too. Orders count only from somebody who
    // has logged in during this run.
    if (auto* handler = Command::find(command); handler && loggedIn.count(connection.uid)) {
        Player& speaker = player(connection.uid);
        const auto refused = attempt(fmt::format("the order {}", command), speaker, [&] { (*handler)(speaker, body); });
        // The order's own number comes back with the refusal's code; a success sends no frame of
        // its own here.
        if (refused) connection.sending += frame(command, Value::map({}), int(refused->code));
        else isOrdered |= command != Push::heartbeat;
        sendPushes(speaker);
    }
}

// --- The world between two runs

static constexpr char WORLD[] = "server.json";

// The players' own pictures are served here, whatever port this run has got; whatever was said or told shows them.
static Value withPicturesAt(const std::string& address, const Value& kept) {
    return changed(kept, [&](const Value& each) {
        // Texts that are no picture of ours pass unchanged. With the others all before /heads/ is
        // replaced, since the last run may have had another port.
        const std::string_view url = each.view();
        const size_t path = url.starts_with("http://127.0.0.1:") ? url.find("/heads/") : url.npos;
        return path == url.npos ? each : Value(address + std::string(url.substr(path)));
    });
}

void GameServer::load() {
    auto file = files::writable().empty() ? std::nullopt : files::read(WORLD);
    if (!file) return;
    const Value kept = withPicturesAt(address(), withinBounds(Value::parse(*file)));
    if (!canBeEntered(kept)) {
        // Moved out of the way, so that the next save doesn't write over it.
        files::setAside(WORLD);
        if (onTrouble) onTrouble(Trouble::Broken);
        return;
    }
    fill(world, kept);
    keepWithinBounds(world.players);
    // The device's clock only tells how long the player was away, and may be wrong: time never goes back, nor on for
    // years. It stays the same time of day.
    constexpr int64_t LONGEST = 7 * DAY;
    const int64_t away = std::max<int64_t>(wallTime() - world.device, 0);
    // After 10 days and 3 hours the game goes on by 6 days and 3 hours: under 7 days, at the same
    // time of day. A world without a time keeps the clock as it is.
    if (world.time) setClock(world.time + (away > LONGEST ? LONGEST - DAY + away % DAY : away));
}

void GameServer::save() {
    // Reset before the return below, so that poll doesn't try again at each call where nothing can
    // be written.
    changed = isOrdered = false;
    savedAt = runTime();
    if (!webPort || files::writable().empty()) return;
    // Waits for the writing before, so that two never write the same file at once and the result
    // of each is looked at.
    endSaving();
    world.time = now();
    // Kept beside the game's time, because load reckons the time away from the device's clock.
    world.device = wallTime();
    // The text is made here and now; only the writing is left for later, so the world may go on
    // changing meanwhile.
    saving = files::writeLater(WORLD, toValue(world).json());
}

void GameServer::endSaving() {
    if (!saving.valid()) return;
    // Trouble is told when saving first fails, not at each failure after that; a success in
    // between makes it news again.
    const bool isKept = saving.get(), wasKept = std::exchange(keeps, isKept);
    if (!isKept && wasKept && onTrouble) onTrouble(Trouble::NotSaved);
}
