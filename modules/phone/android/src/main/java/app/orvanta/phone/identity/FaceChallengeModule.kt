package app.orvanta.phone.identity

import android.net.Uri
import android.speech.tts.TextToSpeech
import app.orvanta.phone.PhoneModule
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod
import com.facebook.react.bridge.UiThreadUtil
import java.util.Locale

/** Speaks the directions for a recorded face, and finds its best picture. */
class FaceChallengeModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaHVChallenge") {
  private var voice: TextToSpeech? = null

  @ReactMethod
  fun speak(text: String, promise: Promise) {
    UiThreadUtil.runOnUiThread {
      val ready = voice
      if (ready != null) promise.answer { say(ready, text) } else findVoice { promise.answer { say(it, text) } }
    }
  }

  /** Android first has to start its speech service, which may be missing. */
  private fun findVoice(task: (TextToSpeech?) -> Unit) {
    voice = TextToSpeech(context) { status ->
      if (status != TextToSpeech.SUCCESS) voice = null
      task(voice)
    }
  }

  private fun say(voice: TextToSpeech?, text: String): Boolean {
    if (voice == null) return false
    voice.language = Locale.ENGLISH
    return voice.speak(text, TextToSpeech.QUEUE_FLUSH, null, text) == TextToSpeech.SUCCESS
  }

  @ReactMethod
  fun stopSpeaking(promise: Promise) = promise.answerOnScreen { voice?.stop() }

  @ReactMethod
  fun extractComparisonFrame(video: String, promise: Promise) = promise.answerLater {
    findFacePicture(context, Uri.parse(video))?.let { Uri.fromFile(it).toString() }
  }

  override fun invalidate() {
    voice?.shutdown()
    voice = null
  }
}
