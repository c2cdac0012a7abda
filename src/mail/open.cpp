// What a tap on a mail leads to.
#include "engine/director.h"
#include "mail/mail.h"
#include "ui/alert.h"
#include "ui/cls.h"

using proxy::emailProxy;

static void show(const Mail& mail) {
    if (mail.type == "mailMessage") return cls::SceneChat.push(Value{{"uid", mail.uid}, {"name", mail["name"].text()}});
    if (mail.type == "mailGuild") return cls::SceneOutUnion.push(mail.id);
    director().push(makeMailScreen(mail));
}

void openMail(int64_t id) {
    const Mail* mail = emailProxy.getMail(id);
    if (!mail) return;
    if (mail->isRead) return show(*mail);
    Alert::showLoading();
    emailProxy.read(id, {.screen = on(director().running(), [id](const Value&) {
                             if (const Mail* mail = emailProxy.getMail(id)) show(*mail);
                         })});
}
