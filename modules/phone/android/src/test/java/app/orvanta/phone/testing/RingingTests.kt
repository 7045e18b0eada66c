package app.orvanta.phone.testing

import android.app.NotificationManager
import android.content.Intent
import android.content.pm.ServiceInfo
import android.view.ViewGroup
import android.view.Window
import app.orvanta.phone.calls.CallChoice
import app.orvanta.phone.calls.CallServiceModule
import app.orvanta.phone.calls.LockCover
import app.orvanta.phone.ringing.IncomingCall
import app.orvanta.phone.ringing.PushReceiver
import app.orvanta.phone.ringing.Ringing
import app.orvanta.phone.ringing.RingingScreen
import app.orvanta.phone.ringing.RingingService
import app.orvanta.phone.ringing.setPhoneOwner
import android.os.Build
import com.facebook.react.bridge.ReadableMap
import stand.Phone
import java.time.Instant
import kotlin.test.assertEquals
import kotlin.test.assertNull
import kotlin.test.assertTrue

fun ringingTests() {
  fun phoneOfAda() = script().also { setPhoneOwner(it, "ada") }

  fun push(type: String = "incoming_call", receiver: String = "ada", seconds: Long = 30) = Intent()
    .putExtra("type", type)
    .putExtra("callId", "c1")
    .putExtra("callerName", "Ann")
    .putExtra("isVideo", "true")
    .putExtra("toUid", receiver)
    .putExtra("expiresAt", Instant.now().plusSeconds(seconds).toString().replace("Z", "+00:00"))

  fun startedServices() = Phone.of("startForegroundService").size + Phone.of("startService").size

  test("a push rings for the owner of the phone, until the caller gives up") {
    val context = phoneOfAda()
    PushReceiver().onReceive(context, push())
    assertEquals(1, startedServices())
    val service = RingingService().apply { onCreate() }
    service.onStartCommand(push(), 0, 1)
    val shown = Phone.of("Service.startForeground").single().arguments()
    assertEquals(1, Phone.of("MediaPlayer.start").size)
    assertEquals("Ann", Phone.of("Builder.setContentTitle").first().arguments()[0])
    if (Build.VERSION.SDK_INT >= 30) assertEquals(ServiceInfo.FOREGROUND_SERVICE_TYPE_PHONE_CALL, shown[2])

    PushReceiver().onReceive(context, push("call_missed"))
    assertEquals(1 to 1, Phone.of("MediaPlayer.release").size to Phone.of("stopSelf").size)
    service.onDestroy()
  }

  test("a contact rings under the name that the owner of the phone has given them") {
    val context = phoneOfAda()
    val names = standIn<ReadableMap> { _, _ -> hashMapOf<String, Any?>("ann" to "Mama") }
    answerOf { CallServiceModule(context).setContactNames(names, it) }
    fun nameShownFor(caller: String, group: String = ""): String? {
      val id = "call of $caller in $group"
      val push = push().putExtra("callId", id).putExtra("fromUid", caller).putExtra("groupId", group)
      PushReceiver().onReceive(context, push)
      return Ringing.call?.callerName.also { Ringing.end(context, id) }
    }
    assertEquals("Mama", nameShownFor("ann"))
    assertEquals("Ann", nameShownFor("eve"))
    assertEquals("Ann", nameShownFor("ann", "choir"))
  }

  test("nothing rings for others, without an end, or beside the app itself") {
    val context = phoneOfAda()
    PushReceiver().onReceive(context, push(receiver = "eve"))
    PushReceiver().onReceive(context, push().putExtra("expiresAt", "soon"))
    inFront { PushReceiver().onReceive(context, push()) }
    setPhoneOwner(context, "")
    PushReceiver().onReceive(context, push(receiver = ""))
    assertEquals(0, startedServices())
  }

  test("nothing rings for people who have switched these notices off") {
    val context = phoneOfAda()
    Phone.answer("NotificationChannel.getImportance") { NotificationManager.IMPORTANCE_NONE }
    PushReceiver().onReceive(context, push())
    // Older versions have no such switch.
    assertEquals(if (Build.VERSION.SDK_INT < 26) 1 else 0, startedServices())
    Ringing.end(context, "c1")

    Phone.answer("NotificationChannel.getImportance") { NotificationManager.IMPORTANCE_HIGH }
    Phone.answer("areNotificationsEnabled") { false }
    PushReceiver().onReceive(context, push().putExtra("callId", "c2"))
    assertNull(Ringing.call)
  }

  test("a call that has ended rings no more, however late its push comes") {
    val context = phoneOfAda()
    // It was answered on another phone.
    PushReceiver().onReceive(context, push("call_ended"))
    PushReceiver().onReceive(context, push())
    assertEquals(0 to null, startedServices() to Ringing.call)
    PushReceiver().onReceive(context, push().putExtra("callId", "c2"))
    assertEquals(1 to "c2", startedServices() to Ringing.call?.id)
    Ringing.end(context, "c2")
  }

  test("a phone rings whatever its clock says") {
    val context = phoneOfAda()
    for (seconds in listOf(-3600L, 3600)) {
      val call = push(seconds = seconds).putExtra("callId", "at $seconds")
      PushReceiver().onReceive(context, call)
      assertEquals(45_000L, Ringing.call?.timeLeft)
      Ringing.end(context, "at $seconds")
    }
    assertEquals(2, startedServices())
  }

  test("the ringing screen shows the newest call") {
    val context = phoneOfAda()
    val first = checkNotNull(IncomingCall.of(push()))
    Phone.answer("getIntent") { RingingScreen.showing(context, first) }
    Ringing.begin(first)
    val screen = RingingScreen().apply { onAndroid("onCreate", null) }
    Ringing.begin(first.copy(id = "c2", callerName = "Bea"))
    assertEquals(listOf("Ann", "Bea"), Phone.of("setText").map { it.arguments()[0] }.filter { it == "Ann" || it == "Bea" })
    Ringing.end(context, "c1")
    assertEquals(0, Phone.of("finish").size)
    Ringing.end(context, "c2")
    assertEquals(1, Phone.of("finish").size)
    screen.onAndroid("onDestroy")
  }

  test("after a slow push, the phone rings once its screen shows") {
    val context = phoneOfAda()
    for (start in listOf("startForegroundService", "startService")) {
      Phone.answer(start) { throw IllegalStateException("Not from the background") }
    }
    PushReceiver().onReceive(context, push())
    assertEquals(1, Phone.of("NotificationManager.notify").size)
    for (start in listOf("startForegroundService", "startService")) Phone.answer(start) { null }
    val screen = RingingScreen().apply { onAndroid("onResume") }
    assertEquals(1, startedServices())
    val service = RingingService().apply { onCreate() }
    service.onStartCommand(push(), 0, 1)
    screen.onAndroid("onResume")
    assertEquals(1, startedServices())
    Ringing.end(context, "c1")
    service.onDestroy()
  }

  test("a call that ended before its service began doesn't ring") {
    phoneOfAda()
    val service = RingingService().apply { onCreate() }
    service.onStartCommand(push(), 0, 1)
    // Android ends an app that doesn't show what it has announced.
    assertEquals(1 to 1, Phone.of("Service.startForeground").size to Phone.of("stopSelf").size)
    assertEquals(0, Phone.of("MediaPlayer.start").size)
    service.onDestroy()
  }

  test("an answer waits for the app, which shows above the lock only behind a curtain") {
    val context = phoneOfAda()
    Phone.answer("isKeyguardLocked") { true }
    Phone.answer("getDecorView") { make<ViewGroup>() }
    Phone.answer("getWindow") { make<Window>() }
    val call = checkNotNull(IncomingCall.of(push()))
    Phone.answer("getIntent") { RingingScreen.answering(context, call) }
    inFront {
      Ringing.begin(call)
      RingingScreen().apply { onAndroid("onCreate", null) }.onAndroid("onDestroy")
    }
    assertEquals(true, answerOf(CallServiceModule(context)::prepareIncomingCallPresentation))
    assertEquals(CallChoice("c1", "answer"), CallChoice.stored(context))
    assertNull(Ringing.call)
    val order = Phone.calls.map { it.method() }
    assertTrue(order.indexOf("addView") in 0 until order.indexOf("startActivity"), "No curtain")
    CallChoice.forget(context, "c1", "decline")
    assertEquals("answer", CallChoice.stored(context)?.action)
    CallChoice.forget(context, "c1", "answer")
    assertNull(CallChoice.stored(context))
    LockCover.close()
  }

  test("declining silences the phone at once, and then tells the server") {
    val context = phoneOfAda()
    val call = checkNotNull(IncomingCall.of(push()))
    Ringing.begin(call)
    val service = RingingService().apply { onCreate() }
    service.onStartCommand(push(), 0, 1)
    service.onStartCommand(RingingService.declining(context, call), 0, 2)
    assertEquals(CallChoice("c1", "decline"), CallChoice.stored(context))
    assertEquals("OrvantaDeclineCall", Phone.of("HeadlessJsTaskConfig.<init>").single().arguments()[0])
    assertEquals(1 to 0, Phone.of("MediaPlayer.release").size to Phone.of("stopSelf").size)
    service.onDestroy()
  }
}
