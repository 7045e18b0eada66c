package app.orvanta.phone.ringing

import android.content.Context
import app.orvanta.phone.MainScreen
import app.orvanta.phone.noticeBoard
import app.orvanta.phone.storedValues
import app.orvanta.phone.text

const val RINGING_NOTICE = 71

private const val ENDED = "calls.ended"
private const val MAX_REMEMBERED = 10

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

  /** Another call rings on. */
  fun end(context: Context, callId: String) {
    remember(context, callId)
    if (call?.id != callId) return
    call = null
    noticeBoard(context).cancel(RINGING_NOTICE)
    tellFollowers()
  }

  /** The push with which a call begins can arrive after the one with which it ends. */
  fun hasEnded(context: Context, callId: String) = callId in endedCalls(context)

  private fun endedCalls(context: Context) = storedValues(context).text(ENDED).lines()

  private fun remember(context: Context, callId: String) {
    if (callId.isEmpty()) return
    val ended = (endedCalls(context) - callId + callId).takeLast(MAX_REMEMBERED)
    storedValues(context).edit().putString(ENDED, ended.joinToString("\n")).apply()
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
