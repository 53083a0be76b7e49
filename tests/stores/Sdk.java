package com.tarbello.sdk;

import java.lang.reflect.Method;
import java.util.ArrayDeque;
import java.util.Deque;

/** What all SDKs of this host share: they note what they are asked, and say what a test wants them to. */
public abstract class Sdk {
    private final Deque<Object> callbacks = new ArrayDeque<>(); // the newest first
    private String asked = "";

    protected void asked(String method, Object answers, Object... values) {
        if (answers != null) callbacks.push(answers);
        StringBuilder line = new StringBuilder(asked.isEmpty() ? method : asked + "; " + method);
        for (Object value : values)
            line.append('|').append(value instanceof Double ? ((Double) value).longValue() : value);
        asked = line.toString();
    }

    /** All calls since the last question: "pay|order|6". */
    public String asked() {
        String all = asked;
        asked = "";
        return all;
    }

    /** Calls back, "onFailed|7|too late", from a thread of its own: the newest that has such a method. */
    public boolean says(String line) throws InterruptedException {
        String[] parts = line.split("\\|", -1);
        for (Object callback : callbacks)
            for (Method method : callback.getClass().getInterfaces()[0].getDeclaredMethods())
                if (method.getName().equals(parts[0]) && method.getParameterCount() == parts.length - 1) {
                    Thread vendor = new Thread(() -> call(method, callback, parts));
                    vendor.start();
                    vendor.join();
                    return true;
                }
        return false;
    }

    private static void call(Method method, Object target, String[] parts) {
        Class<?>[] types = method.getParameterTypes();
        Object[] values = new Object[types.length];
        for (int i = 0; i < types.length; ++i) {
            String text = parts[i + 1];
            values[i] = types[i] == int.class ? (Object) Integer.valueOf(text)
                    : types[i] == boolean.class ? (Object) Boolean.valueOf(text) : text;
        }
        try {
            method.setAccessible(true);
            method.invoke(target, values);
        } catch (ReflectiveOperationException impossible) {
            throw new AssertionError(impossible);
        }
    }
}
