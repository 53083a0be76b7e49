#include "game/session/net_payments.h"

#include "game/frame/by_key.h"

void Net_payments::pay() {
    openDialog("Dialog_pushTips", {"102021"});
}
