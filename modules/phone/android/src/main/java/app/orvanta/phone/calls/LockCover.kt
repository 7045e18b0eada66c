package app.orvanta.phone.calls

import android.app.Activity
import android.app.KeyguardManager
import android.content.Context
import android.graphics.Color
import android.os.Build
import android.os.Handler
import android.os.Looper
import android.view.Gravity
import android.view.View
import android.view.ViewGroup
import android.view.WindowManager
import android.widget.TextView
import app.orvanta.phone.MainScreen

/** In milliseconds: the curtain rises when something else covers the app. */
private const val DRAWING = 300L

/** In milliseconds. An answered call connects sooner, or not at all. */
private const val MAX_CONNECTING = 30_000L

/**
 * Lets the app show a call above the lock screen, and nothing else: whoever holds the phone may answer,
 * but not read. For the main thread only.
 */
object LockCover {
  private val handler = Handler(Looper.getMainLooper())
  private var curtain: View? = null
  private var isOpen = false
  private var isInCall = false

  init {
    // During a call the app draws it at once, also after the person had swiped the app away.
    MainScreen.onOpen { if (isInCall) setAboveLock(it, true) else if (isOpen) show(it) }
  }

  /** For an answered call, until the app shows it. */
  fun openForAnswer(context: Context) {
    if (!isLocked(context)) return
    isOpen = true
    handler.removeCallbacksAndMessages(null)
    MainScreen.activity?.let(::show)
    handler.postDelayed(::close, MAX_CONNECTING)
  }

  fun openForCall() {
    isOpen = true
    isInCall = true
    handler.removeCallbacksAndMessages(null)
    MainScreen.activity?.let { setAboveLock(it, true) }
    handler.postDelayed(::raiseCurtain, DRAWING)
  }

  /** The answered call was gone. */
  fun closeWithoutCall() {
    if (!isInCall) close()
  }

  fun close() {
    isOpen = false
    isInCall = false
    handler.removeCallbacksAndMessages(null)
    MainScreen.activity?.let { setAboveLock(it, false) }
    // By then the lock screen is in front again.
    handler.postDelayed(::raiseCurtain, DRAWING)
  }

  fun isLocked(context: Context): Boolean =
    (context.getSystemService(Context.KEYGUARD_SERVICE) as KeyguardManager).isKeyguardLocked

  private fun show(activity: Activity) {
    setAboveLock(activity, true)
    raiseCurtain()
    curtain = curtainOf(activity).also { (activity.window.decorView as ViewGroup).addView(it) }
  }

  private fun curtainOf(activity: Activity) = TextView(activity).apply {
    text = "Connecting…"
    textSize = 20f
    gravity = Gravity.CENTER
    setTextColor(Color.WHITE)
    setBackgroundColor(Color.BLACK)
    // Nothing below it can be pressed either.
    isClickable = true
  }

  private fun raiseCurtain() {
    curtain?.let { (it.parent as? ViewGroup)?.removeView(it) }
    curtain = null
  }

  private fun setAboveLock(activity: Activity, isAbove: Boolean) {
    if (Build.VERSION.SDK_INT >= 27) {
      activity.setShowWhenLocked(isAbove)
      activity.setTurnScreenOn(isAbove)
    } else {
      @Suppress("DEPRECATION")
      val flags = WindowManager.LayoutParams.FLAG_SHOW_WHEN_LOCKED or WindowManager.LayoutParams.FLAG_TURN_SCREEN_ON
      if (isAbove) activity.window.addFlags(flags) else activity.window.clearFlags(flags)
    }
  }
}
