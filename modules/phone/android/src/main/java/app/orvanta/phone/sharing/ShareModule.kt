package app.orvanta.phone.sharing

import android.app.Activity
import android.content.Intent
import android.net.Uri
import app.orvanta.phone.MainScreen
import app.orvanta.phone.PhoneModule
import app.orvanta.phone.storedValues
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod
import com.facebook.react.bridge.WritableMap

private const val TAKEN = "share.taken"

/** What another app has shared into this one: a text, or one file, as chats send one at a time. */
class ShareModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaShareIntent") {
  /** Null if there is nothing new. */
  @ReactMethod
  fun getShareIntent(promise: Promise) = promise.answerLater {
    MainScreen.activity?.let(::takeNew)?.let(::describe)
  }

  /** The activity always has the newest intent, and keeps it. */
  private fun takeNew(activity: Activity): Intent? {
    val intent = activity.intent?.takeIf(::isShare)
    if (intent == null || intent === taken) return null
    taken = intent
    return intent.takeIf { it !== MainScreen.openedBy || isFirstOpening(activity, it) }
  }

  /**
   * Android gives the intent that has opened the app to the next activity, too, when it restores the task after
   * the app's process has ended.
   */
  private fun isFirstOpening(activity: Activity, intent: Intent): Boolean {
    val content = listOf(Intent.EXTRA_TEXT, Intent.EXTRA_STREAM).map { intent.extras?.get(it) }
    val share = "${activity.taskId} $content".hashCode()
    val stored = storedValues(context)
    if (stored.getInt(TAKEN, 0) == share) return false
    stored.edit().putInt(TAKEN, share).apply()
    return true
  }

  private fun isShare(intent: Intent): Boolean {
    // The list of recent apps repeats the intent that once opened the app.
    val isRepeated = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    return intent.action == Intent.ACTION_SEND && !isRepeated
  }

  private fun describe(intent: Intent): WritableMap {
    val address = intent.extras?.get(Intent.EXTRA_STREAM) as? Uri
    val file = address?.let { copyShared(context, it) }
    return Arguments.createMap().apply {
      putString("text", intent.getCharSequenceExtra(Intent.EXTRA_TEXT)?.toString())
      putString("subject", intent.getStringExtra(Intent.EXTRA_SUBJECT))
      // Of the file itself if possible: the intent may only say "image/*".
      putString("mimeType", address?.let { context.contentResolver.getType(it) } ?: intent.type)
      putString("uri", file?.let { Uri.fromFile(it).toString() })
    }
  }

  private companion object {
    /** Also if the script starts anew. */
    var taken: Intent? = null
  }
}
