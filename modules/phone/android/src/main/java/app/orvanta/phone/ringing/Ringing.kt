package app.orvanta.phone.ringing

import android.content.Context
import app.orvanta.phone.MainScreen
import app.orvanta.phone.noticeBoard

const val RINGING_NOTICE = 71

/**
 * The call that rings outside of the app. Its notice, its screen and its sound last as long as it does.
 * For the main thread only.
 */
object Ringing {
  var call: IncomingCall? = null
    private set

  /** Shown by the app, which may be covered by something else. */
  private var shownInApp = ""
  private val followers = mutableSetOf<() -> Unit>()

  init {
    MainScreen.onFront { end(it, shownInApp) }
  }

  /** Only the newest call rings. */
  fun begin(next: IncomingCall) {
    call = next
    tellFollowers()
  }

  /** Nothing happens if another call rings. */
  fun end(context: Context, callId: String) {
    if (call?.id != callId) return
    call = null
    noticeBoard(context).cancel(RINGING_NOTICE)
    tellFollowers()
  }

  /** From now on the app rings, as soon as the person can see it. */
  fun handOver(context: Context, callId: String) {
    shownInApp = callId
    if (MainScreen.isInFront) end(context, callId)
  }

  fun follow(follower: () -> Unit) {
    followers += follower
  }

  fun unfollow(follower: () -> Unit) {
    followers -= follower
  }

  private fun tellFollowers() {
    for (follower in followers.toList()) follower()
  }
}
