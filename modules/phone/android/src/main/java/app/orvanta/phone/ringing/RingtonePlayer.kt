package app.orvanta.phone.ringing

import android.content.Context
import android.media.AudioAttributes
import android.media.AudioManager
import android.media.MediaPlayer
import android.media.RingtoneManager
import android.net.Uri
import android.os.Build
import android.os.Handler
import android.os.Looper
import android.os.VibrationEffect
import android.os.Vibrator
import app.orvanta.phone.storedValues
import app.orvanta.phone.text

private const val MODE = "ringtone.mode"
private const val SOUND = "ringtone.sound"

/** In milliseconds: a pause first, then in turns. */
private val vibration = longArrayOf(0, 400, 250, 400, 250, 700)

/** In milliseconds. While the app is away, the timers of its script don't end the ringing. */
private const val MAX_RINGING = 60_000L

/** Whose ringing screen shows. One hands over to the other without a pause. */
enum class Ringer { App, Android }

/** The phone's only ringtone. It plays for as long as a ringing screen wants it. */
object RingtonePlayer {
  private val ringers = mutableSetOf<Ringer>()
  private var player: MediaPlayer? = null
  private val handler = Handler(Looper.getMainLooper())

  /** An empty sound is the phone's own ringtone. */
  fun choose(context: Context, isSilent: Boolean, sound: String) {
    storedValues(context).edit().putBoolean(MODE, isSilent).putString(SOUND, sound).apply()
  }

  val isPlaying @Synchronized get() = ringers.isNotEmpty()

  @Synchronized
  fun start(context: Context, ringer: Ringer) {
    val isNew = ringers.isEmpty()
    ringers += ringer
    if (!isNew) return
    handler.postDelayed({ Ringer.entries.forEach { stop(context, it) } }, MAX_RINGING)
    vibrate(context)
    val stored = storedValues(context)
    if (stored.getBoolean(MODE, false)) return
    player = open(context, stored.text(SOUND)) ?: open(context, "")
    // Music pauses meanwhile.
    audio(context).requestAudioFocus(null, AudioManager.STREAM_RING, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT)
  }

  @Synchronized
  fun stop(context: Context, ringer: Ringer) {
    if (!ringers.remove(ringer) || ringers.isNotEmpty()) return
    handler.removeCallbacksAndMessages(null)
    vibrator(context).cancel()
    player?.release()
    player = null
    audio(context).abandonAudioFocus(null)
  }

  /** Null if the sound is gone, such as with a card that was taken out. */
  private fun open(context: Context, sound: String): MediaPlayer? {
    val phoneRingtone = RingtoneManager.getDefaultUri(RingtoneManager.TYPE_RINGTONE)
    val address = if (sound.isEmpty()) phoneRingtone else Uri.parse(sound)
    val player = MediaPlayer()
    return try {
      player.setAudioAttributes(ringing)
      player.setDataSource(context, address)
      player.isLooping = true
      player.prepare()
      player.start()
      player
    } catch (_: Exception) {
      player.release()
      null
    }
  }

  private fun vibrate(context: Context) {
    if (audio(context).ringerMode == AudioManager.RINGER_MODE_SILENT) return
    if (Build.VERSION.SDK_INT >= 26) vibrator(context).vibrate(VibrationEffect.createWaveform(vibration, 0), ringing)
    else vibrator(context).vibrate(vibration, 0)
  }

  /** With these, Android follows the phone's ringing volume and Do Not Disturb. */
  private val ringing
    get() = AudioAttributes.Builder()
      .setUsage(AudioAttributes.USAGE_NOTIFICATION_RINGTONE)
      .setContentType(AudioAttributes.CONTENT_TYPE_SONIFICATION)
      .build()

  private fun audio(context: Context) = serviceOf(context, Context.AUDIO_SERVICE) as AudioManager
  private fun vibrator(context: Context) = serviceOf(context, Context.VIBRATOR_SERVICE) as Vibrator

  /** Each context has services of its own, and only the one that has begun to vibrate can end it. */
  private fun serviceOf(context: Context, name: String) = context.applicationContext.getSystemService(name)
}
