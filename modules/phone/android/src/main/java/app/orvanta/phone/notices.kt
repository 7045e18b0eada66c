package app.orvanta.phone

import android.app.Notification
import android.app.NotificationManager
import android.app.PendingIntent
import android.app.Service
import android.content.Context
import android.content.Intent
import android.os.Build

/** The app creates the channels. */
fun notice(context: Context, channel: String): Notification.Builder {
  @Suppress("DEPRECATION")
  val notice =
    if (Build.VERSION.SDK_INT >= 26) Notification.Builder(context, channel) else Notification.Builder(context)
  // Belongs to the app, so that this module can't name it directly.
  val icon = context.resources.getIdentifier("notification_icon", "drawable", context.packageName)
  return notice.setSmallIcon(if (icon == 0) R.drawable.phone_call else icon)
}

/** False if the person has switched the channel or all notices off, or if the app has yet to create it. */
fun isChannelOn(context: Context, channel: String): Boolean {
  if (!noticeBoard(context).areNotificationsEnabled()) return false
  if (Build.VERSION.SDK_INT < 26) return true
  val importance = noticeBoard(context).getNotificationChannel(channel)?.importance
  return importance != null && importance != NotificationManager.IMPORTANCE_NONE
}

fun noticeBoard(context: Context) = context.getSystemService(Context.NOTIFICATION_SERVICE) as NotificationManager

private const val PENDING = PendingIntent.FLAG_IMMUTABLE or PendingIntent.FLAG_UPDATE_CURRENT

fun opening(context: Context, screen: Intent): PendingIntent = PendingIntent.getActivity(context, 0, screen, PENDING)

fun asking(context: Context, service: Intent): PendingIntent = PendingIntent.getService(context, 0, service, PENDING)

/** The types tell Android what the service does, and are a sum of flags. */
fun Service.showInForeground(id: Int, notice: Notification, types: Int) {
  if (Build.VERSION.SDK_INT >= 29) startForeground(id, notice, types) else startForeground(id, notice)
}
