package app.orvanta.phone.testing

import app.orvanta.phone.ringing.Ringer
import app.orvanta.phone.ringing.RingingService
import app.orvanta.phone.ringing.RingtoneModule
import app.orvanta.phone.ringing.RingtonePlayer
import stand.Phone
import java.util.IdentityHashMap
import kotlin.test.assertEquals
import kotlin.test.assertSame

fun ringtoneTests() {
  test("Android's ringing screen hands over to the app's without a pause") {
    val app = script()
    val service = RingingService()
    Phone.answer("getApplicationContext") { app }
    val services = IdentityHashMap<Any, MutableMap<Any?, Any>>()
    Phone.answer("getSystemService") { (name) ->
      services.getOrPut(Phone.on) { mutableMapOf() }.getOrPut(name) { systemService(name as String) }
    }
    RingtonePlayer.start(service, Ringer.Android)
    RingtonePlayer.start(app, Ringer.App)
    RingtonePlayer.stop(service, Ringer.Android)
    assertEquals(1 to 0, Phone.of("MediaPlayer.start").size to Phone.of("MediaPlayer.release").size)
    RingtonePlayer.stop(app, Ringer.App)
    assertEquals(1, Phone.of("MediaPlayer.release").size)
    // Android lets no other object end the vibration.
    assertSame(Phone.of("Vibrator.vibrate").single().on(), Phone.of("Vibrator.cancel").single().on())
  }

  test("the app doesn't ring unseen, where nobody could answer, but once the person opens it") {
    val module = RingtoneModule(script())
    answerOf(module::startRingtone)
    assertEquals(0, Phone.of("MediaPlayer.start").size + Phone.of("Vibrator.vibrate").size)
    inFront { assertEquals(1, Phone.of("MediaPlayer.start").size) }
    answerOf(module::stopRingtone)
    assertEquals(1, Phone.of("MediaPlayer.release").size)
  }

  test("a sound that is gone is replaced by the phone's own") {
    val context = script()
    RingtonePlayer.choose(context, isSilent = false, sound = "content://card/7")
    var tries = 0
    Phone.answer("MediaPlayer.prepare") { if (++tries == 1) throw java.io.IOException("No card") else null }
    RingtonePlayer.start(context, Ringer.App)
    assertEquals(1, Phone.of("MediaPlayer.start").size)
    RingtonePlayer.stop(context, Ringer.App)

    RingtonePlayer.choose(context, isSilent = true, sound = "")
    RingtonePlayer.start(context, Ringer.App)
    assertEquals(1 to 2, Phone.of("MediaPlayer.start").size to Phone.of("Vibrator.vibrate").size)
    RingtonePlayer.stop(context, Ringer.App)
  }
}
