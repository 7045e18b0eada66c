package app.orvanta.phone.protection

import android.app.NotificationManager
import android.content.Context
import android.content.Intent
import android.provider.Settings
import app.orvanta.phone.noticeBoard
import app.orvanta.phone.storedValues

private const val IS_ON = "silence.isOn"

/** Android's Do Not Disturb, switched on for the time of a call. */
object Silence {
  @Volatile var isWanted = false

  fun isAllowed(context: Context): Boolean = noticeBoard(context).isNotificationPolicyAccessGranted

  /** Also after the person has changed their mind during the call. */
  fun follow(context: Context, isInCall: Boolean) = if (isInCall && isWanted) begin(context) else end(context)

  private fun begin(context: Context) {
    val notices = noticeBoard(context)
    // What the person has switched on stays on after the call.
    val isFree = notices.currentInterruptionFilter == NotificationManager.INTERRUPTION_FILTER_ALL
    if (!isFree || !isAllowed(context)) return
    // Stored first, so that it surely ends.
    storedValues(context).edit().putBoolean(IS_ON, true).apply()
    notices.setInterruptionFilter(NotificationManager.INTERRUPTION_FILTER_PRIORITY)
  }

  /** Also runs at the app's start, as it may have died during a call. */
  fun end(context: Context) {
    if (!storedValues(context).getBoolean(IS_ON, false)) return
    if (isAllowed(context)) noticeBoard(context).setInterruptionFilter(NotificationManager.INTERRUPTION_FILTER_ALL)
    storedValues(context).edit().remove(IS_ON).apply()
  }

  fun openSettings(context: Context) {
    val page = Intent(Settings.ACTION_NOTIFICATION_POLICY_ACCESS_SETTINGS)
    context.startActivity(page.addFlags(Intent.FLAG_ACTIVITY_NEW_TASK))
  }
}
