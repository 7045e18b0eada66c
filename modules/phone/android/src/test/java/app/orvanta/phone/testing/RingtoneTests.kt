package app.orvanta.phone.testing

import app.orvanta.phone.ringing.Ringer
import app.orvanta.phone.ringing.RingtonePlayer
import stand.Phone
import kotlin.test.assertEquals

fun ringtoneTests() {
  test("Android's ringing screen hands over to the app's without a pause") {
    val context = script()
    RingtonePlayer.start(context, Ringer.Android)
    RingtonePlayer.start(context, Ringer.App)
    RingtonePlayer.stop(context, Ringer.Android)
    assertEquals(1 to 0, Phone.of("MediaPlayer.start").size to Phone.of("MediaPlayer.release").size)
    RingtonePlayer.stop(context, Ringer.App)
    assertEquals(1 to 1, Phone.of("MediaPlayer.release").size to Phone.of("Vibrator.cancel").size)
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
