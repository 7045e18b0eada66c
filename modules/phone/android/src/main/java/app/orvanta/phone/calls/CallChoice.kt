package app.orvanta.phone.calls

import android.content.Context
import app.orvanta.phone.MainScreen
import app.orvanta.phone.storedValues
import app.orvanta.phone.tellScript
import app.orvanta.phone.text

private const val CALL = "choice.call"
private const val ACTION = "choice.action"
private const val CAMERA = "choice.camera"

/**
 * What the person chose outside of the app's own screens: "answer", "decline", or "terminal" for
 * hanging up. It waits here until the app's script has done it, even if the app has to start first.
 */
data class CallChoice(val callId: String, val action: String, val hasCamera: Boolean = true) {
  fun store(context: Context) {
    storedValues(context).edit().putString(CALL, callId).putString(ACTION, action).putBoolean(CAMERA, hasCamera).apply()
    // The microphone only opens once the app is in front, so an answer waits for that.
    if (action != "answer" || MainScreen.isInFront) announce(context)
  }

  companion object {
    fun stored(context: Context): CallChoice? = storedValues(context).run {
      val action = text(ACTION)
      if (action.isEmpty()) null else CallChoice(text(CALL), action, getBoolean(CAMERA, true))
    }

    /** Another choice may have come in the meantime, and stays. */
    fun forget(context: Context, callId: String, action: String) {
      val stored = stored(context)
      if (stored?.callId == callId && stored.action == action) storedValues(context).edit().remove(ACTION).apply()
    }

    fun announce(context: Context) = tellScript(context, "OrvantaNativeCallAction")
  }
}
