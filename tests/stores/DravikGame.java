package com.tarbello.dravikgame;

import com.tarbello.sdk.Sdk;
import com.tarbello.sdk.amigo.AmigoSdk;
import com.tarbello.sdk.baidu.BaiduSdk;
import com.tarbello.sdk.coolpad.CoolpadSdk;
import com.tarbello.sdk.facebook.FacebookSdk;
import com.tarbello.sdk.googleplay.GoogleplaySdk;
import com.tarbello.sdk.huawei.HuaweiSdk;
import com.tarbello.sdk.jpush.JpushSdk;
import com.tarbello.sdk.lenovo.LenovoSdk;
import com.tarbello.sdk.mz.MzSdk;
import com.tarbello.sdk.oppo.OppoSdk;
import com.tarbello.sdk.qihu.QihuSdk;
import com.tarbello.sdk.quick.QuickSdk;
import com.tarbello.sdk.talkingdata.TalkingdataSdk;
import com.tarbello.sdk.tolvanisdk.TolvaniSdk;
import com.tarbello.sdk.u8.U8Sdk;
import com.tarbello.sdk.uc.UcSdk;
import com.tarbello.sdk.vivo.VivoSdk;
import com.tarbello.sdk.wechat.WechatLoginSdk;
import com.tarbello.sdk.wechat.WechatPaymentSdk;
import com.tarbello.sdk.wechat.WechatShareSdk;
import com.tarbello.sdk.xiaomi.XiaomiSdk;
import com.tarbello.sdk.yyb.YybSdk;

import java.util.Map;

/** The activity of a host that carries all SDKs at once. */
public final class DravikGame {
    private static final DravikGame activity = new DravikGame();

    private final Map<String, Sdk> sdks = Map.ofEntries(
            Map.entry("AMIGO", new AmigoSdk()), Map.entry("BAIDU", new BaiduSdk()),
            Map.entry("COOLPAD", new CoolpadSdk()), Map.entry("FACEBOOK", new FacebookSdk()),
            Map.entry("GOOGLEPLAY", new GoogleplaySdk()), Map.entry("HUAWEI", new HuaweiSdk()),
            Map.entry("LENOVO", new LenovoSdk()), Map.entry("MZ", new MzSdk()), Map.entry("OPPO", new OppoSdk()),
            Map.entry("QIHU", new QihuSdk()), Map.entry("QUICK", new QuickSdk()),
            Map.entry("TALKINGDATA", new TalkingdataSdk()), Map.entry("TOLVANISDK", new TolvaniSdk()),
            Map.entry("U8", new U8Sdk()), Map.entry("UC", new UcSdk()), Map.entry("VIVO", new VivoSdk()),
            Map.entry("JPUSH", new JpushSdk()),
            Map.entry("WXLOGIN", new WechatLoginSdk()), Map.entry("WXPAYMENT", new WechatPaymentSdk()),
            Map.entry("WXSHARE", new WechatShareSdk()),
            Map.entry("XIAOMI", new XiaomiSdk()), Map.entry("YYB", new YybSdk()));

    private DravikGame() {}

    public static DravikGame getActivity() {
        return activity;
    }

    public boolean isUseSdk(String tag) {
        return sdks.containsKey(tag);
    }

    public Sdk getSdkHelper(String tag) {
        return sdks.get(tag);
    }

    public String getPackageName() {
        return "com.tarbello.quorvel";
    }
}
