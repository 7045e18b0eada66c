package app.orvanta.phone.testing

import android.content.SharedPreferences
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.WritableMap
import stand.Phone
import java.lang.reflect.Proxy
import java.util.concurrent.CompletableFuture
import java.util.concurrent.TimeUnit

inline fun <reified T : Any> make(): T = checkNotNull(Phone.make(T::class.java)) { "Android makes no ${T::class.java.name}." }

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
    if (function == "resolve") answer.complete(value) else answer.completeExceptionally(value as? Throwable ?: Exception("$value"))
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

/** What the phone has stored. It outlives the app's process. */
fun watchStoredValues(): MutableMap<String, Any?> {
  val values = mutableMapOf<String, Any?>()
  lateinit var editor: SharedPreferences.Editor
  editor = standIn { function, given ->
    if (function.startsWith("put")) values[given[0] as String] = given[1]
    if (function == "remove") values.remove(given[0] as String)
    if (function == "apply") null else editor
  }
  val store = standIn<SharedPreferences> { function, given ->
    if (function == "edit") editor else if (function == "contains") given[0] in values else values[given[0] as String] ?: given[1]
  }
  Phone.answer("getSharedPreferences") { store }
  return values
}

fun script(): ReactApplicationContext = make()
