/*
 * Fetches the list of servers, lets the player choose one and writes its address into the build
 * settings. The rows are shared by all views and refilled in place by fetchServers().
 * ServerListView shows the choice and opens ServerPicker, which hands the tapped row back to
 * choose(). That sets the address and keeps an entry in the store, by which defaultChoice() finds
 * the server again.
 */
#include "start/serverlist.h"

#include "engine/http.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/store.h"
#include "link/settings.h"
#include "tables/text.h"
#include "ui/bases.h"
#include "ui/popups/toast.h"

enum Status { CLOSED = 1, FULL = 3 };

// Held for the whole run, also through restarts of the game.
static std::vector<ServerRow>& servers() {
    static std::vector<ServerRow> rows;
    return rows;
}

// Tells whether it could be had; the ones known before stay otherwise.
static void fetchServers(Owner* owner, std::function<void(bool)> done) {
    fetch(owner, {.url = config::settings.Get_ServerList_Url}, [done = std::move(done)](const HttpReply& reply) {
        std::string_view body = reply.body;
        // A UTF-8 byte order mark is cut off, as it is no part of the JSON.
        if (body.starts_with("\xEF\xBB\xBF")) body.remove_prefix(3);
        const Value document = Value::parse(body);
        const bool isList = reply.status == 200 && document;
        if (isList) {
            // The rows are replaced here, so no pointer to one may be kept across a fetch;
            // `chosen` and the picker's taps hold copies for that reason.
            servers().clear();
            fill(servers(), document["serverInfo"]);
        }
        done(isList);
    });
}

static void address(const ServerRow& row) {
    auto& settings = config::settings;
    settings.ServerId = row.id;
    settings.ServerName = row.name;
    settings.SOCKET_HOST = row.ip;
    settings.SOCKET_PORT = row.port;
    settings.http_port = row.http_port;
    settings.SERVER_URL = fmt::format("http://{}:{}/hr?", row.ip, row.http_port);
}

void findServerAgain(Owner& owner, std::function<void()> done) {
    fetchServers(&owner, [done = std::move(done)](bool) {
        // Looked up by id alone. If the fetch failed, the older rows are searched; if the id isn't
        // among them, the address stays as it is. `done` is called in each case.
        auto same = std::ranges::find(servers(), config::settings.ServerId, &ServerRow::id);
        if (same != servers().end()) address(*same);
        done();
    });
}

static void showRow(Node& row, const ServerRow& server) {
    static constexpr Color COLORS[] = {
        {170, 0, 0, 255}, {68, 68, 68, 255}, {11, 216, 30, 255}, {170, 0, 0, 255}, {11, 216, 30, 255}};
    row.find<Text>("txt_name").setText(server.name);
    auto& status = row.find<Text>("txt_status");
    // The status comes from the list and is used as an index, so it is checked first. 3 shows text
    // -9012 in the fourth colour; 7 shows no status at all.
    const bool isKnown = server.status >= 0 && server.status < int(std::size(COLORS));
    status.setText(isKnown ? text(-9009 - server.status) : "");
    if (isKnown) status.setColor(COLORS[server.status]);
}

class ServerPicker : public Popup {
public:
    explicit ServerPicker(ServerListView& view)
        : Popup({.closesOnTap = false, .tellsCity = false}),
          view(&view),
          layout(&add(Layout::loadLayer("layout/Layer_ServerList.csb"))) {
        layout->find<Button>("btn_back").onTap([this] { close(); });
        layout->find<Button>("btn_own").onTap([this] { show(true); });
        layout->find<Button>("btn_all").onTap([this] { show(false); });
        show(false);
    }

private:
    void show(bool own) {
        layout->find<Button>("btn_own").setPicture(own ? "login/cz_btn1.png" : "login/cz_btn2.png");
        layout->find<Button>("btn_all").setPicture(own ? "login/cz_btn2.png" : "login/cz_btn1.png");
        auto& list = layout->find<ListView>("list");
        list.clear();
        for (auto& server : servers()) {
            if (!view || (own && !view->isOwn(server))) continue;
            auto& row = static_cast<Button&>(list.addRow(Layout::loadPart("layout/Layer_ServerList.csb", "row")));
            showRow(row, server);
            // The row is captured by value, since a fetch may refill the list while the picker is
            // open.
            row.onTap([this, server] {
                if (view) view->choose(server);
                close();
            });
        }
    }

    Weak<ServerListView> view;
    Node* layout;
};

ServerListView::ServerListView(std::string keyPrefix)
    : keyPrefix(std::move(keyPrefix)),
      button(static_cast<Button&>(add(Layout::loadPart("layout/Layer_ServerList.csb", "row")))),
      status(button.find<Text>("txt_status")),
      serverName(button.find<Text>("txt_name")) {
    button.setName("btn_server");
    button.onTap([this] {
        // With no rows the picker would be empty, so a tap tries the download again instead.
        if (servers().empty()) download();
        else showPopup<ServerPicker>(*this);
    });
    // Rows from an earlier fetch are shown at once; the download then brings them up to date.
    refresh();
    download();
}

void ServerListView::download() {
    fetchServers(this, [this](bool isList) {
        // Called for a failure too, so that whoever waits can go on; the choice made before stays
        // then.
        if (onAnswer) onAnswer();
        if (isList) refresh();
        else Toast::showTipsLogin(text(-9005));
    });
}

void ServerListView::refresh() {
    // choose() writes both the ServerId and the entry that defaultChoice() reads, so a later
    // refresh comes back to the same server while its address is still listed.
    if (auto* row = defaultChoice()) return choose(*row);
    status.setText("");
    serverName.setText(text(servers().empty() ? -9017 : -9006));
}

void ServerListView::choose(const ServerRow& row) {
    chosen = row;
    showRow(button, row);
    address(row);
    Value kept{{"schema", "http"}, {"ip", row.ip}, {"mina_port", row.port}, {"port", row.port}, {"sid", ""},
        {"http_port", row.http_port}};
    store::set(keyPrefix + std::to_string(row.id), kept.json());
}

bool ServerListView::isOwn(const ServerRow& row) const {
    // The entry is written by choose(), so a server counts as own from the choice on, before a
    // login.
    return !store::text(keyPrefix + std::to_string(row.id)).empty();
}

// The server used last is found by its address, as it may have got another id. One without an address can't be entered.
const ServerRow* ServerListView::defaultChoice() const {
    auto first = [](auto fits) -> const ServerRow* {
        auto& rows = servers();
        auto found = std::ranges::find_if(rows, [&](auto& row) { return !row.ip.empty() && fits(row); });
        return found == rows.end() ? nullptr : &*found;
    };
    Value last = Value::parse(store::text(keyPrefix + std::to_string(config::settings.ServerId)));
    if (auto* row = first([&](auto& row) { return row.ip == last["ip"].view() && row.port == last["port"].num(); }))
        return row;
    // Without the last one, the first new server (2) is taken, then the first busy one (0). If the
    // list has only closed, full or open ones, nothing is chosen and the player must pick.
    auto* fresh = first([](auto& row) { return row.status == 2; });
    return fresh ? fresh : first([](auto& row) { return row.status == 0; });
}

bool ServerListView::canEnter() const {
    int refusal = !chosen ? -9006 : chosen->status == FULL ? -9016 : chosen->status == CLOSED ? -9015 : 0;
    if (refusal) Toast::showTipsLogin(text(refusal));
    return !refusal;
}
