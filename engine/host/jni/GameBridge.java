package com.tarbello.dravikgame;

import java.lang.reflect.InvocationHandler;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.lang.reflect.Proxy;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/** Lets the game call the host's classes by name, and answer their callbacks. Its other half is jni_bridge.cpp. */
final class GameBridge {
    private static final Map<Class<?>, Map<String, List<Method>>> methods = new ConcurrentHashMap<>();

    private GameBridge() {}

    /** Null when the host has no such class. */
    static Class<?> find(ClassLoader loader, String name) {
        try {
            return Class.forName(name, true, loader);
        } catch (ClassNotFoundException | LinkageError missing) {
            return null;
        }
    }

    static boolean has(Class<?> type, String name) {
        return methodsOf(type).containsKey(name);
    }

    /** The method whose parameters fit best. Null when there is none, or it gives nothing. */
    static Object call(Class<?> type, Object target, String name, Object[] arguments) throws Throwable {
        Method best = null;
        int bestFit = 0;
        for (Method method : methodsOf(type).getOrDefault(name, List.of())) {
            if (target == null && !Modifier.isStatic(method.getModifiers())) continue;
            int fit = fitOf(method.getParameterTypes(), arguments);
            if (fit > bestFit) {
                best = method;
                bestFit = fit;
            }
        }
        if (best == null) throw new NoSuchMethodException(type.getName() + "." + name + " with " + arguments.length);
        Class<?>[] wanted = best.getParameterTypes();
        Object[] given = new Object[arguments.length];
        for (int i = 0; i < given.length; ++i) given[i] = convert(wanted[i], arguments[i]);
        try {
            return best.invoke(target, given);
        } catch (java.lang.reflect.InvocationTargetException thrown) {
            throw thrown.getCause();
        }
    }

    private static Map<String, List<Method>> methodsOf(Class<?> type) {
        Map<String, List<Method>> known = methods.get(type);
        if (known != null) return known;
        known = new HashMap<>();
        for (Method method : type.getMethods()) {
            if (method.isBridge()) continue;
            method.setAccessible(true); // of a class that isn't public
            known.computeIfAbsent(method.getName(), name -> new ArrayList<>()).add(method);
        }
        methods.put(type, known);
        return known;
    }

    /** 0: not at all. */
    private static int fitOf(Class<?>[] wanted, Object[] given) {
        if (wanted.length != given.length) return 0;
        int fit = 1;
        for (int i = 0; i < wanted.length; ++i) {
            int one = fitOf(wanted[i], given[i]);
            if (one == 0) return 0;
            fit += one;
        }
        return fit;
    }

    private static int fitOf(Class<?> wanted, Object given) {
        if (given == null) return wanted.isPrimitive() ? 0 : 1;
        if (given instanceof Double) {
            if (isNumber(wanted)) return 3;
            return wanted == String.class ? 1 : wanted.isAssignableFrom(Double.class) ? 2 : 0;
        }
        if (given instanceof Boolean && wanted == boolean.class) return 3;
        return wanted == given.getClass() ? 3 : wanted.isInstance(given) ? 2 : 0;
    }

    private static boolean isNumber(Class<?> type) {
        return type == int.class || type == long.class || type == float.class || type == double.class
                || type == short.class || type == byte.class || type == Integer.class || type == Long.class
                || type == Float.class || type == Double.class || type == Short.class || type == Byte.class;
    }

    /** The game knows one kind of number, methods declare many. */
    private static Object convert(Class<?> wanted, Object given) {
        if (!(given instanceof Double)) return given;
        Double number = (Double) given;
        if (wanted == int.class || wanted == Integer.class) return number.intValue();
        if (wanted == long.class || wanted == Long.class) return number.longValue();
        if (wanted == float.class || wanted == Float.class) return number.floatValue();
        if (wanted == short.class || wanted == Short.class) return number.shortValue();
        if (wanted == byte.class || wanted == Byte.class) return number.byteValue();
        if (wanted == String.class && number == Math.rint(number) && Math.abs(number) < 1e15)
            return Long.toString(number.longValue());
        return wanted == String.class ? number.toString() : number;
    }

    /** An object of that interface whose methods the game answers, under a number of its own. */
    static Object implement(ClassLoader loader, String name, long number) {
        Class<?> type = find(loader, name);
        if (type == null || !type.isInterface()) return null;
        return Proxy.newProxyInstance(loader, new Class<?>[] {type}, new Callback(number, name));
    }

    private static final class Callback implements InvocationHandler {
        private final long number;
        private final String name;

        Callback(long number, String name) {
            this.number = number;
            this.name = name;
        }

        @Override
        public Object invoke(Object self, Method method, Object[] arguments) {
            if (method.getDeclaringClass() == Object.class) {
                switch (method.getName()) {
                    case "hashCode": return System.identityHashCode(self);
                    case "equals": return self == arguments[0];
                    default: return name + "#" + number;
                }
            }
            tell(number, method.getName(), arguments == null ? new Object[0] : arguments);
            return nothing(method.getReturnType());
        }

        /** The SDK has let it go. */
        @Override
        @SuppressWarnings({"deprecation", "removal"})
        protected void finalize() {
            forget(number);
        }
    }

    /** The game answers with the next frame, so nobody can wait for what it says. */
    private static Object nothing(Class<?> type) {
        if (type == boolean.class) return false;
        if (type == int.class) return 0;
        if (type == long.class) return 0L;
        if (type == float.class) return 0f;
        if (type == double.class) return 0d;
        if (type == short.class) return (short) 0;
        if (type == byte.class) return (byte) 0;
        return type == char.class ? (Object) '\0' : null;
    }

    private static native void tell(long number, String method, Object[] values);

    private static native void forget(long number);
}
