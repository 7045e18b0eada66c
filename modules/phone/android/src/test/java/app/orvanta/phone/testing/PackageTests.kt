package app.orvanta.phone.testing

import app.orvanta.phone.PhonePackage
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReadableMap
import com.google.android.play.core.splitinstall.SplitInstallManager
import stand.Phone
import kotlin.test.assertEquals
import kotlin.test.assertTrue

private val scriptTypes =
  setOf(String::class.java, Boolean::class.java, Double::class.java, ReadableMap::class.java)

fun packageTests() {
  test("React Native can call each function of each module") {
    Phone.answer("SplitInstallManagerFactory.create") { make<SplitInstallManager>() }
    val names = PhonePackage().getReactModuleInfoProvider().getReactModuleInfos().keys.map { "$it" }
    assertEquals(10, names.size)
    for (name in names) {
      val module = checkNotNull(PhonePackage().getModule(name, script()))
      assertEquals(name, module.name)
      val functions = module.javaClass.declaredMethods
        .filter { Promise::class.java in it.parameterTypes && '$' !in it.name }
      assertTrue(functions.isNotEmpty(), name)
      for (function in functions) {
        // Otherwise it refuses the whole module.
        assertEquals(Void.TYPE, function.returnType, "$function")
        assertEquals(Promise::class.java, function.parameterTypes.last(), "$function")
        assertTrue(scriptTypes.containsAll(function.parameterTypes.dropLast(1)), "$function")
      }
      assertEquals(functions.size, functions.map { it.name }.toSet().size, name)
    }
  }
}
