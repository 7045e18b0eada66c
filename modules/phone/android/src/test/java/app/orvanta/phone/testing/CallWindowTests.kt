package app.orvanta.phone.testing

import android.app.Activity
import android.content.Intent
import android.content.pm.PackageManager
import android.content.pm.ServiceInfo
import android.os.Build
import app.orvanta.phone.MainScreen
import app.orvanta.phone.calls.CallServiceModule
import app.orvanta.phone.calls.CallWindowModule
import app.orvanta.phone.calls.OngoingCall
import com.facebook.react.bridge.LifecycleEventListener
import com.facebook.react.bridge.UIManager
import stand.Phone
import java.lang.reflect.Proxy
import kotlin.test.assertEquals
import kotlin.test.assertFalse
import kotlin.test.assertTrue

fun callWindowTests() {
  test("the small window goes on drawing until it closes") {
    if (Build.VERSION.SDK_INT < 26) return@test
    Phone.answer("hasSystemFeature") { true }
    Phone.answer("getPackageManager") { make<PackageManager>() }
    var latest = ""
    val interfaces = arrayOf(UIManager::class.java, LifecycleEventListener::class.java)
    val drawing = Proxy.newProxyInstance(UIManager::class.java.classLoader, interfaces) { _, method, _ ->
      latest = method.name
      null
    }
    Phone.answer("UIManagerHelper.getUIManager") { drawing }
    CallWindowModule(script())
    inFront { activity ->
      MainScreen.onActivityStarted(activity)
      Phone.answer("isInPictureInPictureMode") { true }
      MainScreen.onActivityPaused(activity)
      assertEquals("onHostResume", latest)
      MainScreen.onActivityStopped(activity)
      assertEquals("onHostPause", latest)
    }
  }

  test("the call's service is in front for sharing the screen, if the person has agreed") {
    if (Build.VERSION.SDK_INT < 30) return@test
    val window = CallWindowModule(script())
    val service = OngoingCall().apply { onCreate() }
    service.onStartCommand(Intent(), 0, 1)
    val sharing = ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PROJECTION
    fun isSharing() = Phone.of("Service.startForeground").last().arguments()[2] as Int and sharing != 0
    inFront { window.onActivityResult(it, 1, Activity.RESULT_CANCELED, Intent()) }
    assertFalse(isSharing())
    inFront { window.onActivityResult(it, 1, Activity.RESULT_OK, Intent()) }
    assertTrue(isSharing())

    // Android refuses the type after the answer to another question.
    Phone.answer("Service.startForeground") { (_, _, type) ->
      if (type as Int and sharing != 0) throw SecurityException("Not allowed") else null
    }
    inFront { window.onActivityResult(it, 1, Activity.RESULT_OK, Intent()) }
    assertFalse(isSharing())
    service.onDestroy()
  }

  test("the screen turns off at the ear while that is where the call is heard") {
    Phone.answer("isWakeLockLevelSupported") { true }
    val module = CallServiceModule(script())
    for (route in listOf("earpiece", "earpiece", "speaker", "earpiece", "")) {
      answerOf { module.setAudioRoute(route, it) }
    }
    assertEquals(2 to 2, Phone.of("WakeLock.acquire").size to Phone.of("WakeLock.release").size)
  }
}
