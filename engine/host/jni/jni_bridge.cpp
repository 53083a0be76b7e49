/*
 * Carries calls between the program and Java over JNI. The constructor of JniBridge looks up
 * GameBridge and its methods once and keeps them in a JavaSide, which the bridge shares with its
 * JavaObjects. bind and implement hand out JavaObjects, whose calls turn the arguments into Java
 * objects, go through static methods of GameBridge and turn the result back. In the other
 * direction Java calls tell with a number that implement has given out, and listeners() leads from
 * it to the table to call. Threads share that map, so each access holds its mutex.
 */
#include "engine/host/jni/jni_bridge.h"

#include "engine/core/utf8.h"

#include <unordered_map>

// What is looked up once. Objects of the host may be let go after the bridge has gone, so they share it.
struct JavaSide {
    // A JNIEnv belongs to one thread, so the virtual machine is kept instead and environment()
    // asks it for the current thread's own.
    JavaVM* vm = nullptr;
    jobject loader = nullptr;
    JniBridge::Complain complain;
    // Global references like the loader, since local ones would end with the constructor's Frame.
    // ~JavaSide deletes them.
    jclass bridge = nullptr, text = nullptr, number = nullptr, real = nullptr, boolean = nullptr,
           object = nullptr, type = nullptr;
    // Method ids are no references and need no release; they hold while their class is loaded,
    // which the references above see to.
    jmethodID find = nullptr, has = nullptr, call = nullptr, implement = nullptr;
    jmethodID newNumber = nullptr, newBoolean = nullptr, asNumber = nullptr, asBoolean = nullptr,
              describe = nullptr;

    ~JavaSide();
};

namespace {

// This thread's way into the virtual machine; threads of ours are let go when they end.
JNIEnv* environment(JavaVM* vm) {
    struct Attached {
        JavaVM* vm = nullptr;
        ~Attached() {
            if (vm) vm->DetachCurrentThread();
        }
    };
    // Its destructor runs when this thread ends. vm is set only after an attach made here, so a
    // thread that Java brought along isn't detached.
    thread_local Attached attached;
    void* env = nullptr;
    if (vm->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK) return static_cast<JNIEnv*>(env);
#ifdef __ANDROID__
    // Android's jni.h wants a JNIEnv** for this call, the JDK's a void**. A daemon thread doesn't
    // hold up the end of the virtual machine.
    JNIEnv* fresh = nullptr;
    if (vm->AttachCurrentThreadAsDaemon(&fresh, nullptr) != JNI_OK) return nullptr;
    env = fresh;
#else
    if (vm->AttachCurrentThreadAsDaemon(&env, nullptr) != JNI_OK) return nullptr;
#endif
    attached.vm = vm;
    return static_cast<JNIEnv*>(env);
}

// All that a call makes in Java goes with it: phones keep room for some hundred references.
class Frame {
  public:
    Frame(JNIEnv* env, size_t count) : env_(env) { env->PushLocalFrame(static_cast<jint>(count) + 16); }
    // Popping with null carries no reference over, so what must outlive the frame has to be
    // converted or made global before.
    ~Frame() { env_->PopLocalFrame(nullptr); }
    Frame(const Frame&) = delete;
    Frame& operator=(const Frame&) = delete;

  private:
    JNIEnv* env_;
};

// The result of a call that throws only when there is no memory left.
template <class T> T calm(JNIEnv* env, T result) {
    // Few JNI functions may be called while an exception is pending, so it is cleared before the
    // caller goes on.
    if (env->ExceptionCheck()) env->ExceptionClear();
    return result;
}

// Java's own UTF-8 writes emojis in another way than everybody else's.
jstring toJava(JNIEnv* env, std::string_view text) {
    std::u16string wide;
    for (size_t at = 0; at < text.size();) {
        const uint32_t point = nextUtf8(text, at);
        if (point >= 0x10000) {
            // UTF-16 writes points from 0x10000 on as a pair. 0xD7C0 is 0xD800 less 0x40, which
            // takes the 0x10000 off: 0x1F600 gives 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 =
            // 0xDE00.
            wide += static_cast<char16_t>(0xD7C0 + (point >> 10));
            wide += static_cast<char16_t>(0xDC00 + (point & 0x3FF));
        } else {
            wide += static_cast<char16_t>(point);
        }
    }
    return env->NewString(reinterpret_cast<const jchar*>(wide.data()), static_cast<jsize>(wide.size()));
}

std::string fromJava(JNIEnv* env, jstring text) {
    const jsize length = env->GetStringLength(text);
    std::vector<jchar> wide(static_cast<size_t>(length));
    env->GetStringRegion(text, 0, length, wide.data());
    std::string result;
    for (size_t i = 0; i < wide.size(); ++i) {
        uint32_t point = wide[i];
        const bool isHigh = point >= 0xD800 && point < 0xDC00, isLow = point >= 0xDC00 && point < 0xE000;
        // Joins a pair and steps over its second half: 0xD83D, 0xDE00 gives 0x10000 + 0xF400 +
        // 0x200 = 0x1F600. A half without its partner has no valid UTF-8 and becomes the
        // replacement character U+FFFD.
        if (isHigh && i + 1 < wide.size() && wide[i + 1] >= 0xDC00 && wide[i + 1] < 0xE000)
            point = 0x10000 + ((point - 0xD800) << 10) + (wide[++i] - 0xDC00u);
        else if (isHigh || isLow)
            point = 0xFFFD;
        appendUtf8(result, point);
    }
    return result;
}

// Reports what Java has thrown, which ends it. What was being said stays out of it: it may be a secret.
bool hasThrown(JNIEnv* env, const JavaSide& java, const std::string& during) {
    const jthrowable thrown = env->ExceptionOccurred();
    if (!thrown) return false;
    // Cleared before getName is asked, which may not be called with an exception pending. If that
    // call fails too, calm ends the second exception and the report says "something".
    env->ExceptionClear();
    const jobject kind = env->GetObjectClass(thrown);
    const auto name = static_cast<jstring>(calm(env, env->CallObjectMethod(kind, java.describe)));
    java.complain(during + " has thrown " + (name ? fromJava(env, name) : "something"));
    return true;
}

// A Java object, or a class when target_ is null. Its references are global, so it may outlive the
// Frame it was made in and end on another thread; its share in java_ keeps the virtual machine's
// pointer at hand for the destructor.
class JavaObject final : public HostObject {
  public:
    // `target` is none for a class with its static methods.
    JavaObject(std::shared_ptr<JavaSide> java, JNIEnv* env, jclass type, jobject target)
        : java_(std::move(java)), type_(static_cast<jclass>(env->NewGlobalRef(type))),
          target_(target ? env->NewGlobalRef(target) : nullptr) {}
    ~JavaObject() override {
        JNIEnv* env = environment(java_->vm);
        if (!env) return;
        env->DeleteGlobalRef(type_);
        if (target_) env->DeleteGlobalRef(target_);
    }
    JavaObject(const JavaObject&) = delete;
    JavaObject& operator=(const JavaObject&) = delete;

    bool has(const std::string& method) const override;
    HostValue call(const std::string& method, const HostValues& arguments) override;
    // A bound class that is passed as an argument goes over as its java.lang.Class.
    jobject target() const { return target_ ? target_ : type_; }

  private:
    const std::shared_ptr<JavaSide> java_;
    const jclass type_;
    const jobject target_;
};

jobject toJava(JNIEnv* env, const JavaSide& java, const HostValue& value) {
    if (value.object()) {
        // A HostObject of another kind has nothing to show in Java and goes as null.
        const auto* known = dynamic_cast<const JavaObject*>(value.object().get());
        return known ? known->target() : nullptr;
    }
    const Value& plain = value.value();
    if (plain.isBoolean())
        return calm(env, env->CallStaticObjectMethod(java.boolean, java.newBoolean,
                                                     static_cast<jboolean>(plain.truth())));
    // Numbers go as Double, also whole ones: 14 arrives as 14.0.
    if (plain.isNumber())
        return calm(env, env->CallStaticObjectMethod(java.real, java.newNumber, plain.number()));
    return plain.isNothing() ? nullptr : toJava(env, plain.text());
}

HostValue fromJava(JNIEnv* env, const std::shared_ptr<JavaSide>& java, jobject value) {
    if (!value) return {};
    if (env->IsInstanceOf(value, java->text)) return fromJava(env, static_cast<jstring>(value));
    if (env->IsInstanceOf(value, java->boolean))
        return calm(env, env->CallBooleanMethod(value, java->asBoolean)) != JNI_FALSE;
    // An Integer or Long comes back as a double too, so whole numbers beyond 2^53 may lose their
    // last digits.
    if (env->IsInstanceOf(value, java->number))
        return calm(env, env->CallDoubleMethod(value, java->asNumber));
    const jclass type = env->GetObjectClass(value);
    const HostObjectPtr object = std::make_shared<JavaObject>(java, env, type, value);
    // tell converts its values in a loop without a Frame, so this reference is dropped at once
    // rather than piling up until Java's call returns.
    env->DeleteLocalRef(type);
    return object;
}

// The elements' local references stay until the caller's Frame ends. They can't simply be deleted
// here, since toJava may also return the global reference that a JavaObject owns.
jobjectArray listOf(JNIEnv* env, const JavaSide& java, const HostValues& values) {
    const jobjectArray list = env->NewObjectArray(static_cast<jsize>(values.size()), java.object, nullptr);
    for (size_t i = 0; i < values.size(); ++i)
        env->SetObjectArrayElement(list, static_cast<jsize>(i), toJava(env, java, values[i]));
    return list;
}

bool JavaObject::has(const std::string& method) const {
    JNIEnv* env = environment(java_->vm);
    if (!env) return false;
    const Frame frame(env, 1);
    const bool found =
        env->CallStaticBooleanMethod(java_->bridge, java_->has, type_, toJava(env, method)) != JNI_FALSE;
    // After an exception the returned boolean means nothing, so a fault counts as not having the
    // method.
    return !hasThrown(env, *java_, method) && found;
}

HostValue JavaObject::call(const std::string& method, const HostValues& arguments) {
    JNIEnv* env = environment(java_->vm);
    if (!env) return {};
    const Frame frame(env, 2 * arguments.size());
    const jobject result = env->CallStaticObjectMethod(java_->bridge, java_->call, type_, target_,
                                                       toJava(env, method), listOf(env, *java_, arguments));
    // A thrown exception gives broken(), a null result an empty value, so a caller can tell them
    // apart. The result is converted before the Frame's destructor drops its reference.
    return hasThrown(env, *java_, method) ? HostValue::broken() : fromJava(env, java_, result);
}

// What Java may call, by its number. Java calls from any thread, also after a bridge has gone.
struct Listener {
    // Weak, so that a listener left in the map doesn't by this pointer keep the Java side alive
    // after the bridge.
    std::weak_ptr<JavaSide> java;
    HostObjectPtr table;
};
struct Listeners {
    std::mutex mutex;
    std::unordered_map<jlong, Listener> all;
    // Counts up and isn't reused, so a late call with the number of a forgotten listener finds
    // nothing.
    jlong last = 0;
};
Listeners& listeners() {
    static Listeners all;
    return all;
}

void JNICALL tell(JNIEnv* env, jclass, jlong number, jstring method, jobjectArray values) {
    Listener listener;
    {
        // The lock covers only the copying. The table is called without it, since what it runs may
        // come back to implement or forget, which take the same mutex. The copy keeps the table
        // alive if another thread forgets it meanwhile.
        const std::lock_guard lock(listeners().mutex);
        const auto found = listeners().all.find(number);
        if (found == listeners().all.end()) return;
        listener = found->second;
    }
    const std::shared_ptr<JavaSide> java = listener.java.lock();
    if (!java) return;
    HostValues told;
    for (jsize i = 0; i < env->GetArrayLength(values); ++i) {
        const jobject value = env->GetObjectArrayElement(values, i);
        told.push_back(fromJava(env, java, value));
        env->DeleteLocalRef(value);
    }
    listener.table->call(fromJava(env, method), told);
}

void JNICALL forget(JNIEnv*, jclass, jlong number) {
    Listener gone; // ends when the lock is free again
    const std::lock_guard lock(listeners().mutex);
    const auto found = listeners().all.find(number);
    if (found == listeners().all.end()) return;
    // Moved out first, so that erase has no table to destroy under the lock.
    gone = std::move(found->second);
    listeners().all.erase(found);
}

jclass kept(JNIEnv* env, jobject type) {
    return type ? static_cast<jclass>(env->NewGlobalRef(type)) : nullptr;
}

} // namespace

JavaSide::~JavaSide() {
    JNIEnv* env = environment(vm);
    if (!env) return;
    // Some are null when the constructor gave up early, as bridge is when GameBridge couldn't be
    // loaded.
    for (const jobject one : {loader, jobject(bridge), jobject(text), jobject(number), jobject(real),
                              jobject(boolean), jobject(object), jobject(type)})
        if (one) env->DeleteGlobalRef(one);
}

// java_ is set last, once GameBridge is loaded and registering has left no exception. Until then
// it is null, and bind and implement return null on seeing that.
JniBridge::JniBridge(App& app, JNIEnv* env, jobject loader, Complain complain) : HostBridge(app) {
    const Frame frame(env, 16);
    const auto java = std::make_shared<JavaSide>();
    java->complain = std::move(complain);
    env->GetJavaVM(&java->vm);
    java->loader = env->NewGlobalRef(loader);
    java->text = kept(env, env->FindClass("java/lang/String"));
    java->number = kept(env, env->FindClass("java/lang/Number"));
    java->real = kept(env, env->FindClass("java/lang/Double"));
    java->boolean = kept(env, env->FindClass("java/lang/Boolean"));
    java->object = kept(env, env->FindClass("java/lang/Object"));
    java->type = kept(env, env->FindClass("java/lang/Class"));
    java->asNumber = env->GetMethodID(java->number, "doubleValue", "()D");
    java->asBoolean = env->GetMethodID(java->boolean, "booleanValue", "()Z");
    java->describe = env->GetMethodID(java->type, "getName", "()Ljava/lang/String;");
    java->newNumber = env->GetStaticMethodID(java->real, "valueOf", "(D)Ljava/lang/Double;");
    java->newBoolean = env->GetStaticMethodID(java->boolean, "valueOf", "(Z)Ljava/lang/Boolean;");

    // FindClass does for Java's own classes above, but called from a native thread it may not see
    // the application's classes. So GameBridge is asked of the loader that was passed in.
    const jmethodID load =
        env->GetMethodID(env->GetObjectClass(loader), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    const jobject found =
        env->CallObjectMethod(loader, load, toJava(env, "com.tarbello.dravikgame.GameBridge"));
    if (hasThrown(env, *java, "the host's GameBridge")) return;
    java->bridge = kept(env, found);
    java->find = env->GetStaticMethodID(java->bridge, "find",
                                        "(Ljava/lang/ClassLoader;Ljava/lang/String;)Ljava/lang/Class;");
    java->has = env->GetStaticMethodID(java->bridge, "has", "(Ljava/lang/Class;Ljava/lang/String;)Z");
    java->call = env->GetStaticMethodID(
        java->bridge, "call",
        "(Ljava/lang/Class;Ljava/lang/Object;Ljava/lang/String;[Ljava/lang/Object;)Ljava/lang/Object;");
    java->implement = env->GetStaticMethodID(
        java->bridge, "implement", "(Ljava/lang/ClassLoader;Ljava/lang/String;J)Ljava/lang/Object;");
    // The casts to void* hide the functions' types from the compiler, so the signatures must be
    // kept in step by hand: J is the jlong number, followed for tell by the String and the Object
    // array.
    const JNINativeMethod natives[] = {
        {const_cast<char*>("tell"), const_cast<char*>("(JLjava/lang/String;[Ljava/lang/Object;)V"),
         reinterpret_cast<void*>(&tell)},
        {const_cast<char*>("forget"), const_cast<char*>("(J)V"), reinterpret_cast<void*>(&forget)}};
    env->RegisterNatives(java->bridge, natives, 2);
    if (!hasThrown(env, *java, "the host's GameBridge")) java_ = java;
}

// Whatever the host still says is for nobody.
JniBridge::~JniBridge() {
    std::vector<Listener> gone; // end when the lock is free again
    const std::lock_guard lock(listeners().mutex);
    for (const jlong number : callbacks_) {
        const auto found = listeners().all.find(number);
        // Java may have let go of this one through forget already.
        if (found == listeners().all.end()) continue;
        gone.push_back(std::move(found->second));
        listeners().all.erase(found);
    }
}

HostObjectPtr JniBridge::bind(const std::string& className) {
    JNIEnv* env = java_ ? environment(java_->vm) : nullptr;
    if (!env) return nullptr;
    const Frame frame(env, 2);
    const jobject found =
        env->CallStaticObjectMethod(java_->bridge, java_->find, java_->loader, toJava(env, className));
    // hasThrown comes first, so that an exception is reported and cleared even though no class was
    // found.
    if (hasThrown(env, *java_, className) || !found) return nullptr;
    return std::make_shared<JavaObject>(java_, env, static_cast<jclass>(found), nullptr);
}

HostObjectPtr JniBridge::implement(const std::string& interfaceName, HostCallback callback) {
    JNIEnv* env = java_ ? environment(java_->vm) : nullptr;
    if (!env) return nullptr;
    jlong number = 0;
    {
        // The table is entered before Java makes its object, since Java may call tell as soon as
        // it knows the number. The block ends the lock before that call, which could come back
        // through tell or forget on this very thread.
        const HostObjectPtr table = HostBridge::implement(interfaceName, std::move(callback));
        const std::lock_guard lock(listeners().mutex);
        number = ++listeners().last;
        listeners().all[number] = {java_, table};
    }
    callbacks_.push_back(number);
    const Frame frame(env, 2);
    const jobject made = env->CallStaticObjectMethod(java_->bridge, java_->implement, java_->loader,
                                                     toJava(env, interfaceName), number);
    if (hasThrown(env, *java_, interfaceName) || !made) {
        java_->complain("the host lacks " + interfaceName);
        // Takes the entry out again. The number stays in callbacks_, where the destructor passes
        // over it.
        forget(env, nullptr, number);
        return nullptr;
    }
    return std::make_shared<JavaObject>(java_, env, env->GetObjectClass(made), made);
}
