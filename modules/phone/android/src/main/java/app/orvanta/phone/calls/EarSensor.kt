package app.orvanta.phone.calls

import android.content.Context
import android.os.PowerManager

/** Turns the screen off while the phone is held to the ear, so that a cheek presses nothing. */
object EarSensor {
  private var lock: PowerManager.WakeLock? = null

  @Synchronized
  fun setActive(context: Context, isActive: Boolean) {
    if (isActive == (lock != null)) return
    // After a call that the other one ended, the phone may still be at the ear.
    lock?.release(PowerManager.RELEASE_FLAG_WAIT_FOR_NO_PROXIMITY)
    lock = if (isActive) open(context) else null
  }

  /** Null on devices without such a sensor, such as most tablets. */
  private fun open(context: Context): PowerManager.WakeLock? {
    val power = context.getSystemService(Context.POWER_SERVICE) as PowerManager
    if (!power.isWakeLockLevelSupported(PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK)) return null
    return power.newWakeLock(PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK, "orvanta:ear").apply { acquire() }
  }
}
