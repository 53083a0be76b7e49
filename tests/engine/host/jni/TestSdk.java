package com.tarbello.sdk;

import java.util.ArrayList;
import java.util.List;

/** An SDK as vendors write them: overloads, threads of its own, exceptions. */
public final class TestSdk {
    public interface Listener {
        void onNumber(int number);

        void onText(String text, Object more);

        boolean onAsked();
    }

    private static final List<Listener> kept = new ArrayList<>();

    public static TestSdk getInstance() {
        return new Hidden().sdk;
    }

    /** Not public, as many helpers are. */
    static class Hidden {
        final TestSdk sdk = new TestSdk();
    }

    public String typed(int number) {
        return "int " + number;
    }

    public String typed(String text) {
        return "text " + text;
    }

    public String typed(boolean flag) {
        return "flag " + flag;
    }

    public String all(long number, float part, String text, Object nothing) {
        return number + " " + part + " " + text + " " + nothing;
    }

    public String needsText(String text) {
        return text;
    }

    public int length(String text) {
        return text.length();
    }

    public void fails(String secret) {
        throw new IllegalStateException(secret);
    }

    public boolean isWellBehaved(Listener listener) {
        return listener.equals(listener) && !listener.equals(this) && listener.hashCode() == listener.hashCode()
                && !listener.toString().isEmpty() && !listener.onAsked();
    }

    public void callFromThreads(Listener listener, int threads, int calls) throws InterruptedException {
        List<Thread> all = new ArrayList<>();
        for (int i = 0; i < threads; ++i) {
            int first = i * calls;
            all.add(new Thread(() -> {
                for (int n = 0; n < calls; ++n) listener.onNumber(first + n);
            }));
        }
        for (Thread one : all) one.start();
        for (Thread one : all) one.join();
    }

    public void keep(Listener listener) {
        kept.add(listener);
    }

    public void tellKept(String text) {
        for (Listener one : kept) one.onText(text, this);
    }
}
