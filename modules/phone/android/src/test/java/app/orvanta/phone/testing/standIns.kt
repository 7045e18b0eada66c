package app.orvanta.phone.testing

import android.app.Activity
import android.app.ActivityManager
import android.app.KeyguardManager
import android.app.NotificationManager
import android.content.ComponentName
import android.content.Intent
import android.content.SharedPreferences
import android.content.pm.PackageManager
import android.media.AudioManager
import android.os.PowerManager
import android.os.Vibrator
import androidx.activity.ComponentActivity
import app.orvanta.phone.MainScreen
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.WritableMap
import stand.Phone
import java.lang.reflect.Proxy
import java.util.IdentityHashMap
import java.util.concurrent.CompletableFuture
import java.util.concurrent.TimeUnit

inline fun <reified T : Any> make(): T = checkNotNull(Phone.make(T::class.java)) { "There is no ${T::class}." }

fun systemService(name: String): Any = when (name) {
  "activity" -> make<ActivityManager>()
  "audio" -> make<AudioManager>()
  "keyguard" -> make<KeyguardManager>()
  "notification" -> make<NotificationManager>()
  "power" -> make<PowerManager>()
  "vibrator" -> make<Vibrator>()
  else -> error("Tests know no service $name.")
}

/** A stand-in for an interface, of which the code under test uses only these functions. */
inline fun <reified T : Any> standIn(crossinline answer: (function: String, arguments: List<Any?>) -> Any?): T {
  val type = T::class.java
  return Proxy.newProxyInstance(type.classLoader, arrayOf(type)) { self, method, arguments ->
    val given = arguments.orEmpty().toList()
    when (method.name) {
      "hashCode" -> System.identityHashCode(self)
      "equals" -> self === given[0]
      "toString" -> type.simpleName
      else -> answer(method.name, given)
    }
  } as T
}

/** What the app's script gets from a module's function. */
fun answerOf(ask: (Promise) -> Unit): Any? {
  val answer = CompletableFuture<Any?>()
  ask(standIn { function, (value) ->
    if (function == "resolve") answer.complete(value)
    else answer.completeExceptionally(value as? Throwable ?: Exception("$value"))
  })
  return answer.get(10, TimeUnit.SECONDS)
}

/** Lets the code under test fill React Native's maps. Returns what the last one holds. */
fun watchMaps(): Map<String, Any?> {
  val values = mutableMapOf<String, Any?>()
  Phone.answer("Arguments.createMap") {
    values.clear()
    standIn<WritableMap> { _, (name, value) -> values[name as String] = value }
  }
  return values
}

/** Lets the phone store values. */
fun rememberValues() {
  val values = mutableMapOf<String, Any?>()
  lateinit var editor: SharedPreferences.Editor
  editor = standIn { function, given ->
    if (function.startsWith("put")) values[given[0] as String] = given[1]
    if (function == "remove") values.remove(given[0] as String)
    if (function == "apply") null else editor
  }
  val store = standIn<SharedPreferences> { function, given ->
    if (function == "edit") editor else values[given[0] as String] ?: given[1]
  }
  Phone.answer("getSharedPreferences") { store }
}

/** Lets intents keep what they are given. */
fun rememberIntents() {
  val all = IdentityHashMap<Any, MutableMap<Any?, Any?>>()
  fun own() = all.getOrPut(Phone.on) { mutableMapOf() }
  fun keep(name: Any?, value: Any?): Any? {
    own()[name] = value
    return Phone.on
  }
  Phone.answer("Intent.putExtra") { (name, value) -> keep(name, value) }
  Phone.answer("Intent.getStringExtra") { (name) -> own()[name] }
  Phone.answer("Intent.setAction") { (action) -> keep("action", action) }
  Phone.answer("Intent.getAction") { own()["action"] }
}

fun script(): ReactApplicationContext = make()

/** Android's own call of a function that only subclasses can use, such as "onCreate". */
fun Any.onAndroid(function: String, vararg arguments: Any?) {
  val method = javaClass.declaredMethods.first { it.name == function }
  method.isAccessible = true
  method.invoke(this, *arguments)
}

/** The app's main activity, in front until the block ends. */
fun <T> inFront(block: (Activity) -> T): T {
  val name = make<ComponentName>()
  Phone.answer("getComponentName") { name }
  Phone.answer("Intent.getComponent") { name }
  Phone.answer("getPackageManager") { make<PackageManager>() }
  Phone.answer("getLaunchIntentForPackage") { Intent() }
  val activity = make<ComponentActivity>()
  MainScreen.onActivityCreated(activity, null)
  MainScreen.onActivityResumed(activity)
  try {
    return block(activity)
  } finally {
    MainScreen.onActivityPaused(activity)
    MainScreen.onActivityDestroyed(activity)
  }
}
