package app.orvanta.phone.ringing

import android.app.Notification
import android.app.Person
import android.app.Service
import android.content.Context
import android.content.Intent
import android.content.pm.ServiceInfo
import android.graphics.drawable.Icon
import android.os.Build
import android.os.Handler
import android.os.Looper
import app.orvanta.phone.R
import app.orvanta.phone.asking
import app.orvanta.phone.calls.CallChoice
import app.orvanta.phone.notice
import app.orvanta.phone.noticeBoard
import app.orvanta.phone.opening
import app.orvanta.phone.showInForeground
import com.facebook.react.HeadlessJsTaskService
import com.facebook.react.bridge.Arguments
import com.facebook.react.jstasks.HeadlessJsTaskConfig

const val RINGING_CHANNEL = "incoming_calls_v2"

private const val DECLINE = "decline"

/** In milliseconds. */
private const val MAX_DECLINING = 30_000L

/** Keeps the app alive while a call rings, and then tells the server if it was declined. */
class RingingService : HeadlessJsTaskService() {
  private val handler = Handler(Looper.getMainLooper())
  private val followCall = ::endWithCall
  private var isShown = false
  private var isDeclining = false
  private var latestStart = 0

  override fun onCreate() {
    super.onCreate()
    Ringing.follow(followCall)
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    latestStart = startId
    val call = intent?.let(IncomingCall::of)
    if (call == null) stopSelf()
    else if (intent.action == DECLINE) decline(call)
    else ring(call)
    return Service.START_NOT_STICKY
  }

  private fun ring(call: IncomingCall) {
    // Android demands this even if the call has ended in the meantime.
    showInForeground(RINGING_NOTICE, ringingNotice(this, call), ServiceInfo.FOREGROUND_SERVICE_TYPE_PHONE_CALL)
    isShown = true
    if (Ringing.call == null) return endWithCall()
    RingtonePlayer.start(this, Ringer.Android)
    handler.postDelayed({ Ringing.end(this, call.id) }, call.timeLeft)
  }

  /** The app may not run, so a task does it without any screen. */
  private fun decline(call: IncomingCall) {
    isDeclining = true
    CallChoice(call.id, DECLINE).store(this)
    Ringing.end(this, call.id)
    startTask(HeadlessJsTaskConfig("OrvantaDeclineCall", Arguments.createMap(), MAX_DECLINING, true))
  }

  private fun endWithCall() {
    if (Ringing.call != null || !isShown) return
    RingtonePlayer.stop(this, Ringer.Android)
    @Suppress("DEPRECATION")
    stopForeground(true)
    // Otherwise it ends with the task. Android ends the app if the start for a newer call comes to nothing.
    if (!isDeclining) stopSelf(latestStart)
  }

  override fun onHeadlessJsTaskFinish(taskId: Int) {
    isDeclining = false
    // Another call may ring by now.
    if (Ringing.call == null) super.onHeadlessJsTaskFinish(taskId)
  }

  override fun onDestroy() {
    Ringing.unfollow(followCall)
    handler.removeCallbacksAndMessages(null)
    RingtonePlayer.stop(this, Ringer.Android)
    super.onDestroy()
  }

  companion object {
    fun start(context: Context, call: IncomingCall) {
      Ringing.begin(call)
      try {
        startSound(context, call)
      } catch (_: IllegalStateException) {
        // After a push that wasn't urgent, Android allows only the notice.
        noticeBoard(context).notify(RINGING_NOTICE, ringingNotice(context, call))
      }
    }

    fun startSound(context: Context, call: IncomingCall) {
      val service = call.addTo(Intent(context, RingingService::class.java))
      if (Build.VERSION.SDK_INT >= 26) context.startForegroundService(service) else context.startService(service)
    }

    fun declining(context: Context, call: IncomingCall): Intent =
      call.addTo(Intent(context, RingingService::class.java).setAction(DECLINE))
  }
}

/** Covers the lock screen. On a phone in use, it shows above the other app. */
private fun ringingNotice(context: Context, call: IncomingCall): Notification {
  val screen = opening(context, RingingScreen.showing(context, call))
  val answer = opening(context, RingingScreen.answering(context, call))
  val decline = asking(context, RingingService.declining(context, call))
  val notice = notice(context, RINGING_CHANNEL)
    .setContentTitle(call.callerName)
    .setContentText(call.kind)
    .setCategory(Notification.CATEGORY_CALL)
    .setVisibility(Notification.VISIBILITY_PUBLIC)
    .setOngoing(true)
    .setContentIntent(screen)
    .setFullScreenIntent(screen, true)
  if (Build.VERSION.SDK_INT >= 26) notice.setTimeoutAfter(call.timeLeft)
  if (Build.VERSION.SDK_INT >= 31) {
    val caller = Person.Builder().setName(call.callerName).setImportant(true).build()
    notice.setStyle(Notification.CallStyle.forIncomingCall(caller, decline, answer).setIsVideo(call.isVideo))
  } else {
    val icon = Icon.createWithResource(context, R.drawable.phone_call)
    notice.addAction(Notification.Action.Builder(icon, "Decline", decline).build())
    notice.addAction(Notification.Action.Builder(icon, "Answer", answer).build())
  }
  return notice.build()
}
