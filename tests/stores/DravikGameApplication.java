package com.tarbello.dravikgame;

public final class DravikGameApplication {
    private DravikGameApplication() {}

    public static String getChannel() {
        return "TOLVANI";
    }

    public static String getSubChannel() {
        return "2";
    }

    public static String getVersion() {
        return "1.2.3";
    }

    public static String getBuild() {
        return "45";
    }
}
