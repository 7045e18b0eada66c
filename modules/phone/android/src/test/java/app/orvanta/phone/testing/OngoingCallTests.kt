package app.orvanta.phone.testing

import android.content.Intent
import android.content.pm.PackageManager
import android.content.pm.ServiceInfo
import app.orvanta.phone.calls.CallChoice
import app.orvanta.phone.calls.LockCover
import app.orvanta.phone.calls.OngoingCall
import android.os.Build
import stand.Phone
import kotlin.test.assertEquals
import kotlin.test.assertNull

fun ongoingCallTests() {
  fun prepare() {
    Phone.answer("checkSelfPermission") { (name) ->
      if ("$name".endsWith("RECORD_AUDIO")) PackageManager.PERMISSION_GRANTED else PackageManager.PERMISSION_DENIED
    }
  }

  test("a call goes on in the pocket, with its microphone and its timers") {
    prepare()
    val service = OngoingCall().apply { onCreate() }
    inFront { service.onStartCommand(Intent().putExtra("title", "Orvanta Audio Call Active"), 0, 1) }
    val shown = Phone.of("Service.startForeground").single().arguments()
    if (Build.VERSION.SDK_INT >= 30) {
      val types = ServiceInfo.FOREGROUND_SERVICE_TYPE_PHONE_CALL or ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE
      assertEquals(types, shown[2])
    }
    val (task, _, timeout, isAllowedInFront) = Phone.of("HeadlessJsTaskConfig.<init>").single().arguments()
    assertEquals(listOf("OrvantaCall", 0L, true), listOf(task, timeout, isAllowedInFront))

    // A new title in the background must not ask for the microphone again, which Android refuses there.
    OngoingCall.start(service, "Orvanta Video Call Active", "Call in progress")
    assertEquals(1 to 1, Phone.of("Service.startForeground").size to Phone.of("NotificationManager.notify").size)
    assertEquals(0, Phone.of("startService").size)

    // Somebody hangs up, and calls again before Android has ended the service.
    OngoingCall.stop(service)
    OngoingCall.start(service, "Orvanta Audio Call Active", "Call in progress")
    assertEquals(1, Phone.of("startService").size)
    service.onDestroy()
  }

  test("whoever swipes the app away and comes back sees the call, not the curtain before it") {
    LockCover.openForCall()
    inFront { assertEquals(0, Phone.of("addView").size) }
    LockCover.close()
  }

  test("hanging up on the notice ends this call, and never the next one") {
    prepare()
    val service = OngoingCall().apply { onCreate() }
    OngoingCall.callId = "c1"
    service.onStartCommand(Intent().setAction("hang up"), 0, 1)
    assertEquals(CallChoice("c1", "terminal"), CallChoice.stored(service))
    // Nothing else would end a service that began only for this.
    assertEquals(1, Phone.of("stopSelf").size)
    service.onDestroy()
    assertNull(CallChoice.stored(service))
  }
}
