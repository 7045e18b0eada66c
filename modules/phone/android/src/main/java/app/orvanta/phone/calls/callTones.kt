package app.orvanta.phone.calls

import android.media.AudioManager
import android.media.ToneGenerator
import android.os.Handler
import android.os.Looper

/** Of the loudest, so that the voices stay audible. */
private const val VOLUME = 60

private const val KEYS = "0123456789*#"

/** Android numbers the tones of keys in this order. */
fun toneOfKey(key: String): Int = ToneGenerator.TONE_DTMF_0 + KEYS.indexOf(key).coerceAtLeast(0)

/** Beside the voices of a call, for some milliseconds. */
fun playTone(tone: Int, duration: Int) {
  val generator = ToneGenerator(AudioManager.STREAM_VOICE_CALL, VOLUME)
  generator.startTone(tone, duration)
  // The phone has only few generators.
  Handler(Looper.getMainLooper()).postDelayed(generator::release, duration + 100L)
}
