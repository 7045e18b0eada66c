package app.orvanta.phone.ringing

import android.app.Activity
import android.content.Context
import android.content.Intent
import android.os.Bundle
import android.view.WindowManager.LayoutParams
import app.orvanta.phone.MainScreen
import app.orvanta.phone.calls.CallChoice
import app.orvanta.phone.calls.LockCover

private const val SHOW = "show"
private const val ANSWER = "answer"

/** Rings above the lock screen, and wherever the app itself can't. */
class RingingScreen : Activity() {
  private val followCall = ::showNewest

  override fun onCreate(state: Bundle?) {
    super.onCreate(state)
    isOpening = true
    window.addFlags(LayoutParams.FLAG_KEEP_SCREEN_ON)
    // Newer versions read these in the manifest.
    @Suppress("DEPRECATION")
    window.addFlags(LayoutParams.FLAG_SHOW_WHEN_LOCKED or LayoutParams.FLAG_TURN_SCREEN_ON)
    Ringing.follow(followCall)
    take(intent)
  }

  /** A newer call, or an answer on the notice while this screen shows. */
  override fun onNewIntent(intent: Intent) {
    super.onNewIntent(intent)
    take(intent)
  }

  private fun take(intent: Intent) {
    val call = IncomingCall.of(intent)
    // The notice may have been pressed at the very moment when the caller gave up.
    if (call == null || call != Ringing.call) return finish()
    if (intent.action == ANSWER) answer(call, true) else show(call)
  }

  private fun show(call: IncomingCall) =
    setContentView(ringingView(this, call, { hasCamera -> answer(call, hasCamera) }, { decline(call) }))

  private fun answer(call: IncomingCall, hasCamera: Boolean) {
    CallChoice(call.id, ANSWER, hasCamera).store(this)
    LockCover.openForAnswer(this)
    startActivity(MainScreen.intent(this))
    Ringing.end(this, call.id)
  }

  private fun decline(call: IncomingCall) {
    startService(RingingService.declining(this, call))
  }

  /** Android only opens the screen again for a newer call if the phone is locked. */
  private fun showNewest() {
    Ringing.call?.let(::show) ?: finish()
  }

  override fun onResume() {
    super.onResume()
    isOpening = false
    // Only the notice may have been allowed before.
    val call = Ringing.call
    if (call != null && !RingtonePlayer.isPlaying) RingingService.startSound(this, call)
  }

  /** Android may destroy it much later, when the app already answers. */
  override fun finish() {
    isOpening = false
    super.finish()
  }

  override fun onDestroy() {
    Ringing.unfollow(followCall)
    super.onDestroy()
  }

  companion object {
    /** The app can't answer in this short moment, as it is about to be covered. */
    var isOpening = false
      private set

    fun showing(context: Context, call: IncomingCall) = opening(context, call, SHOW)
    fun answering(context: Context, call: IncomingCall) = opening(context, call, ANSWER)

    private fun opening(context: Context, call: IncomingCall, action: String): Intent =
      call.addTo(Intent(context, RingingScreen::class.java).setAction(action).addFlags(Intent.FLAG_ACTIVITY_NEW_TASK))
  }
}
