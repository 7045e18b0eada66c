package app.orvanta.phone.background

import android.app.Service
import android.content.Context
import android.content.Intent
import android.os.IBinder

/**
 * Does nothing but run while the script works without a screen, such as for a reply on a notice: Android may
 * end or freeze a process that has neither.
 */
class BackgroundWork : Service() {
  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int = START_NOT_STICKY
  override fun onBind(intent: Intent?): IBinder? = null

  companion object {
    private var tasks = 0

    /** Android allows it for a short time after the person has pressed something on a notice. */
    @Synchronized
    fun begin(context: Context) {
      context.startService(Intent(context, BackgroundWork::class.java))
      tasks++
    }

    @Synchronized
    fun end(context: Context) {
      if (--tasks == 0) context.stopService(Intent(context, BackgroundWork::class.java))
    }
  }
}
