package app.orvanta.phone.protection

import android.os.SystemClock

/**
 * Mobile calls during a call of the app. All of this is gone with the app's process: if that dies, mobile
 * calls must get through again.
 */
object MobileCalls {
  @Volatile var areUnwanted = false
  @Volatile var isCallGoingOn = false

  /** In milliseconds since the phone's start; 0 if there was none. */
  private var latest = 0L

  /** Whether Android should refuse the call that comes in now. */
  @Synchronized
  fun take(): Boolean {
    latest = SystemClock.elapsedRealtime()
    return areUnwanted && isCallGoingOn
  }

  /** Whether one came in these milliseconds. Each is told once. */
  @Synchronized
  fun takeRecent(milliseconds: Long): Boolean {
    val isRecent = latest > 0 && SystemClock.elapsedRealtime() - latest <= milliseconds
    latest = 0
    return isRecent
  }
}
