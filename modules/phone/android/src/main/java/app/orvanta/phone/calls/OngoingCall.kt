package app.orvanta.phone.calls

import android.Manifest
import android.app.Notification
import android.app.Person
import android.app.Service
import android.content.Context
import android.content.Intent
import android.content.pm.PackageManager
import android.content.pm.ServiceInfo
import android.graphics.drawable.Icon
import android.os.Build
import android.os.PowerManager
import app.orvanta.phone.MainScreen
import app.orvanta.phone.R
import app.orvanta.phone.asking
import app.orvanta.phone.notice
import app.orvanta.phone.noticeBoard
import app.orvanta.phone.opening
import app.orvanta.phone.showInForeground
import com.facebook.react.HeadlessJsTaskService
import com.facebook.react.bridge.Arguments
import com.facebook.react.jstasks.HeadlessJsTaskConfig

private const val NOTICE = 72
private const val HANG_UP = "hang up"

/**
 * Keeps a call going while the app is covered or in the pocket. Its task does nothing but last as long as
 * the call: without one, the timers of the app's script stand still there.
 */
class OngoingCall : HeadlessJsTaskService() {
  /** The one of React Native ends with any of its tasks, such as a push during the call. */
  private val wakefulness by lazy {
    val power = getSystemService(Context.POWER_SERVICE) as PowerManager
    power.newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "orvanta:call")
  }

  private var isShown = false

  /** What the notice says. */
  private var latest: Intent? = null

  /** The type for sharing the screen, once the person has allowed that. */
  private var sharing = 0

  override fun onCreate() {
    super.onCreate()
    running = this
    wakefulness.acquire()
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    if (intent?.action == HANG_UP) {
      CallChoice(callId, "terminal").store(this)
      // The call had ended just before, and Android has started the service again for this.
      if (!isShown) stopSelf()
    } else {
      isShown = true
      latest = intent
      show()
      startTask(HeadlessJsTaskConfig("OrvantaCall", Arguments.createMap(), 0, true))
    }
    return Service.START_NOT_STICKY
  }

  /** In front, Android also accepts what the person has allowed since the start. */
  private fun update(intent: Intent) {
    latest = intent
    if (MainScreen.isInFront) show() else noticeBoard(this).notify(NOTICE, callNotice(intent))
  }

  private fun show() {
    try {
      showInForeground(NOTICE, callNotice(latest), typesNow() or sharing)
    } catch (error: SecurityException) {
      if (sharing == 0) throw error
      // The person hasn't allowed it, or no longer.
      sharing = 0
      show()
    }
  }

  /** Android ends the app for a type that isn't allowed yet, or that begins in the background. */
  private fun typesNow(): Int {
    var types = ServiceInfo.FOREGROUND_SERVICE_TYPE_PHONE_CALL
    if (Build.VERSION.SDK_INT < 30 || !MainScreen.isInFront) return types
    if (isAllowed(Manifest.permission.RECORD_AUDIO)) types = types or ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE
    if (isAllowed(Manifest.permission.CAMERA)) types = types or ServiceInfo.FOREGROUND_SERVICE_TYPE_CAMERA
    return types
  }

  private fun isAllowed(permission: String) = checkSelfPermission(permission) == PackageManager.PERMISSION_GRANTED

  private fun callNotice(intent: Intent?): Notification {
    val title = intent?.getStringExtra("title").orEmpty()
    val hangUp = asking(this, Intent(this, OngoingCall::class.java).setAction(HANG_UP))
    val notice = notice(this, "active_calls")
      .setContentTitle(title)
      .setContentText(intent?.getStringExtra("text"))
      .setCategory(Notification.CATEGORY_CALL)
      .setOngoing(true)
      .setOnlyAlertOnce(true)
      .setContentIntent(opening(this, MainScreen.intent(this)))
    if (Build.VERSION.SDK_INT >= 31) {
      notice.setStyle(Notification.CallStyle.forOngoingCall(Person.Builder().setName(title).build(), hangUp))
    } else {
      val icon = Icon.createWithResource(this, R.drawable.phone_hang_up)
      notice.addAction(Notification.Action.Builder(icon, "Hang up", hangUp).build())
    }
    return notice.build()
  }

  override fun onDestroy() {
    if (running === this) running = null
    wakefulness.release()
    // It must not end the next call.
    CallChoice.forget(this, callId, "terminal")
    super.onDestroy()
  }

  companion object {
    private var running: OngoingCall? = null
    val isRunning get() = running != null

    /** As far as the app has told it; "" is any call. */
    var callId = ""

    /** Fails in the background, where Android starts no service. For the main thread only. */
    fun start(context: Context, title: String, text: String) {
      val intent = Intent(context, OngoingCall::class.java).putExtra("title", title).putExtra("text", text)
      running?.update(intent) ?: context.startService(intent)
    }

    /**
     * The media client captures the screen before its own service is in front, which Android refuses. So this
     * one stands in for it, as soon as the person may have agreed.
     */
    fun allowSharing() {
      if (Build.VERSION.SDK_INT < 29) return
      running?.takeIf { it.isShown }?.run {
        sharing = ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PROJECTION
        show()
      }
    }

    /** Android ends it a little later. Until then, the next call may already need another. */
    fun stop(context: Context) {
      running = null
      context.stopService(Intent(context, OngoingCall::class.java))
    }
  }
}
