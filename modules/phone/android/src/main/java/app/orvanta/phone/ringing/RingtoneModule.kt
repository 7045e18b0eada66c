package app.orvanta.phone.ringing

import android.app.Activity
import android.content.Intent
import android.media.RingtoneManager
import android.net.Uri
import android.os.Build
import android.provider.Settings
import app.orvanta.phone.MainScreen
import app.orvanta.phone.PhoneModule
import app.orvanta.phone.noticeBoard
import com.facebook.react.bridge.ActivityEventListener
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod

private const val PICKER = 4711

/** The ringtone of calls, and Android's settings around it. */
class RingtoneModule(context: ReactApplicationContext) :
  PhoneModule(context, "OrvantaRingtone"), ActivityEventListener {
  private var picking: Promise? = null
  private var isWanted = false

  init {
    context.addActivityEventListener(this)
    MainScreen.onFront { ring() }
  }

  /** The title is for the app's own settings. */
  @ReactMethod
  fun setIncomingRingtonePreference(mode: String, uri: String, title: String, promise: Promise) =
    promise.answer { RingtonePlayer.choose(context, mode == "vibrate", uri) }

  @ReactMethod
  fun startRingtone(promise: Promise) = promise.answerOnScreen {
    isWanted = true
    ring()
  }

  /** Behind other apps, only together with the notice on which people can answer and decline. */
  private fun ring() {
    if (isWanted && (MainScreen.isInFront || Ringing.call != null)) RingtonePlayer.start(context, Ringer.App)
  }

  @ReactMethod
  fun stopRingtone(promise: Promise) = promise.answerOnScreen {
    isWanted = false
    RingtonePlayer.stop(context, Ringer.App)
  }

  @ReactMethod
  fun pickRingtone(uri: String, promise: Promise) {
    val picker = Intent(RingtoneManager.ACTION_RINGTONE_PICKER)
      .putExtra(RingtoneManager.EXTRA_RINGTONE_TYPE, RingtoneManager.TYPE_RINGTONE)
      .putExtra(RingtoneManager.EXTRA_RINGTONE_SHOW_SILENT, false)
      .putExtra(RingtoneManager.EXTRA_RINGTONE_EXISTING_URI, if (uri.isEmpty()) null else Uri.parse(uri))
    picking = promise
    try {
      checkNotNull(MainScreen.activity) { "Open Orvanta first." }.startActivityForResult(picker, PICKER)
    } catch (error: Exception) {
      picking = null
      promise.reject(error)
    }
  }

  override fun onActivityResult(activity: Activity, request: Int, result: Int, data: Intent?) {
    if (request != PICKER) return
    picking?.answer {
      @Suppress("DEPRECATION")
      val picked = data?.extras?.get(RingtoneManager.EXTRA_RINGTONE_PICKED_URI) as? Uri
      Arguments.createMap().apply {
        putString("uri", picked?.toString())
        putString("title", picked?.let { RingtoneManager.getRingtone(context, it)?.getTitle(context) })
      }
    }
    picking = null
  }

  override fun onNewIntent(intent: Intent) = Unit

  @ReactMethod
  fun canUseFullScreenIntent(promise: Promise) = promise.answer {
    Build.VERSION.SDK_INT < 34 || noticeBoard(context).canUseFullScreenIntent()
  }

  @ReactMethod
  fun openFullScreenIntentSettings(promise: Promise) = promise.answer {
    open(Intent(Settings.ACTION_MANAGE_APP_USE_FULL_SCREEN_INTENT, Uri.parse("package:${context.packageName}")))
  }

  @ReactMethod
  fun openChatMessageNotificationSettings(promise: Promise) = promise.answer {
    // Older versions have no channels, and know the page of the app by other names.
    open(
      if (Build.VERSION.SDK_INT >= 26) {
        Intent(Settings.ACTION_CHANNEL_NOTIFICATION_SETTINGS)
          .putExtra(Settings.EXTRA_APP_PACKAGE, context.packageName)
          .putExtra(Settings.EXTRA_CHANNEL_ID, "chat_messages")
      } else {
        Intent("android.settings.APP_NOTIFICATION_SETTINGS")
          .putExtra("app_package", context.packageName)
          .putExtra("app_uid", context.applicationInfo.uid)
      },
    )
  }

  private fun open(page: Intent) = context.startActivity(page.addFlags(Intent.FLAG_ACTIVITY_NEW_TASK))
}
