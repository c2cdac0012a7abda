// The picker of the server (kingdom) to play on. Each choice sets the addresses of the build settings at once.
#pragma once
#include "engine/button.h"
#include "engine/fields.h"
#include "engine/label.h"

struct ServerRow {
    int id = 0;
    std::string name;
    int status = 0;  // 0 busy, 1 closed, 2 new, 3 full, 4 open
    std::string ip;
    int port = 0, http_port = 0;
    FIELDS(id, name, status, ip, port, http_port)
};

// The address of the one chosen may be out of date, or have come broken: takes it from the list anew.
void findServerAgain(Owner& owner, std::function<void()> done);

// Shows the chosen server; a tap opens the list.
class ServerListView : public Node {
public:
    // Servers that an account has used on this device are kept under its prefix.
    explicit ServerListView(std::string keyPrefix);

    bool canEnter() const;           // else it says why
    std::function<void()> onAnswer;  // the list has come, or can't be had now

private:
    friend class ServerPicker;
    void download();
    void refresh();
    void choose(const ServerRow& row);
    const ServerRow* defaultChoice() const;
    bool isOwn(const ServerRow& row) const;

    std::string keyPrefix;
    std::optional<ServerRow> chosen;
    Button& button;
    Text& status;
    Text& serverName;
};
