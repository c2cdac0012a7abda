// From the account to the first scene: the server is chosen, the login sent, its record stored, the game entered.
#pragma once
#include "start/loadingbar.h"
#include "start/serverlist.h"

class Login : public Node {
public:
    explicit Login(LoadingBar& bar);

    void begin();  // asks the phone for the account; its answer brings up the server list

private:
    void hear(const std::string& message);
    void showServers();
    void hideServers();
    void chooseServer();
    void send();
    void fail(const Value& refusal);
    void consent();
    void enter();
    void openFirstScene(bool afterReset);

    LoadingBar& bar;
    std::string account, token, installation;
    Node* servers = nullptr;
};

// Once a run: the login repeats itself when the server has forgotten it.
void connectLogin();
