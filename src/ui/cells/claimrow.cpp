/*
 * Fills a task's row and picks which of its two buttons shows: btn_go while the task is open and
 * leads somewhere, btn_claim once it is ready or taken. The claim button can be tapped only when
 * the reward is ready.
 */
#include "ui/cells/claimrow.h"

ClaimRow::ClaimRow(const Claim& claim) : FormNode("layout/ClaimRow.csb") { show(claim); }

void ClaimRow::show(const Claim& claim) {
    // An open task with a goTitle but no `go` shows that title on the disabled claim button. With
    // neither of them it has no button at all.
    const bool isOpen = claim.state == Claim::Open, waits = isOpen && !claim.go && !claim.goTitle.empty();
    const std::string& title = waits ? claim.goTitle : claim.claimTitle;
    setTexts(*this, {{"txt_title", claim.title}, {"txt_progress", claim.progress},
                        {"btn_claim", claim.state == Claim::Taken ? text(101226)
                                      : title.empty()             ? text(133005)
                                                                  : title},
                        {"btn_go", claim.goTitle.empty() ? text(101270) : claim.goTitle}});
    setTaps(*this, {{"btn_claim", claim.claim, "sound52"}, {"btn_go", claim.go}});
    auto& button = find<Button>("btn_claim");
    button.setEnabled(claim.state == Claim::Ready);
    button.setVisible(!isOpen || waits);
    find("btn_go").setVisible(isOpen && claim.go);
    showItems(find("list_rewards"), claim.rewards);
}

void ClaimRow::showTaken() {
    auto& button = find<Button>("btn_claim");
    button.setTitle(text(101226));
    button.setEnabled(false);
    button.setBright(false);
}
