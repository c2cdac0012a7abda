// The player's mailbox: reports, notices and activities by kind, conversations, alliance mails and gifts.
#pragma once
#include "link/request.h"
#include "model/state.h"

#include <set>

struct Mail {
    int64_t id = 0;
    std::string type, subtype;
    bool isRead = false, isLocked = false;
    bool isReceived = false;  // its gifts are claimed
    bool isHead = false;      // an invitation that the player has answered
    bool isOld = false;       // read before the overview came: those stand last
    Seconds recordTime;
    std::string uid, senderUid;  // of a conversation: with whom, and who wrote last
    int guildMailType = 0;       // 1 an invitation; 2 and 3 the answers to a request to join
    FIELDS(id, type, subtype, isRead, isLocked, isReceived, isHead, recordTime, uid, senderUid, guildMailType)

    Value record;  // as it came, but without JSON texts in it: mail["massDetails"] is a map
    Value operator[](std::string_view key) const { return record[key]; }
    bool hasGift() const {  // it waits to be claimed
        const bool mayHoldOne = type == "mailNotice" || type == "mailActivity" || type == "mailAJiaSha";
        return mayHoldOne && record["isReceived"] && !isReceived;
    }
};

Mail readMail(const Value& record);
std::string exploredPlace(const Mail& report);  // "Exploration level 3"
inline void fill(Mail& mail, const Value& record) { mail = readMail(record); }

struct ReportTroop {
    int code = 0;
    Value value;  // its record, or its count
};

// What the mailbox shows as one row. The server hands its mails out in pages.
struct MailFolder {
    std::string_view type;     // as requests name it
    std::vector<Mail*> mails;  // as far as loaded, newest first
    int unread = 0;
    bool isEnded = false;  // there are no more
};

// Screens keep the ids of mails. Requests store their replies; a screen adds what it shows, as .screen and .finished.
class EmailProxy : public Owner {
public:
    EmailProxy();

    bool isRequest = false;   // the overview is here
    bool showDialog = false;  // the city offers an invitation
    void load(Request::Callbacks callbacks = {});
    void setData(const Value& content);
    void updateMail(const Value& record);  // a new one

    Mail* getMail(int64_t id);
    std::vector<Mail*> getData();  // the overview: the newest mail of each folder, and all others
    std::vector<Mail*> getData(const std::vector<std::string_view>& types);
    const MailFolder* getFolder(std::string_view type) const;  // none for mails that are rows of their own
    int getUnreadNum(std::string_view type) const;             // for the badge of the kind
    Mail* getUnreadInvitation();

    void getList(std::string_view type, bool nextPage, Request::Callbacks callbacks = {});
    void read(int64_t id, Request::Callbacks callbacks = {});
    void readFolder(std::string_view type);
    void readAll(const std::vector<int64_t>& ids, Request::Callbacks callbacks = {});  // and claim their gifts
    void claim(int64_t id, Request::Callbacks callbacks = {});                         // its gifts
    void toggleLock(int64_t id, Request::Callbacks callbacks = {});
    void remove(const std::vector<int64_t>& ids, Request::Callbacks callbacks = {});
    void removeFolder(std::string_view type, Request::Callbacks callbacks = {});

    static std::string formatTime(int64_t time);  // "3 h ago", from two days on the date; empty for this moment
    static std::vector<ReportTroop> sortTroops(const Value& army);  // the highest code first

private:
    void keep(Mail mail);
    void erase(int64_t id);
    void clear(MailFolder& folder);
    void markRead(Mail& mail);
    void forgetDeleted(const Value& content);
    void countUnread();

    std::unordered_map<int64_t, Mail> mails;
    std::unordered_map<std::string, int64_t> conversations;  // by the other player: their last message
    std::array<MailFolder, 7> folders;
    // Those that were pushed, with their time: what they tell has happened once.
    std::set<std::pair<int64_t, int64_t>> booked;
};

namespace proxy {
inline EmailProxy& emailProxy = stateObject<EmailProxy>();
}
