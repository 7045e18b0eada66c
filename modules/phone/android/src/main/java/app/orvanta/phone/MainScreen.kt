package app.orvanta.phone

import android.app.Activity
import android.app.Application
import android.content.Context
import android.content.Intent
import android.os.Bundle
import java.util.concurrent.CopyOnWriteArrayList

/**
 * The activity of the main app. The process can be in front without it: a feature or Android's own
 * ringing screen then covers the app, which is paused.
 */
object MainScreen : Application.ActivityLifecycleCallbacks {
  @Volatile var activity: Activity? = null
    private set
  /** The intent with which Android has made the activity. */
  @Volatile var openedBy: Intent? = null
    private set
  @Volatile var isInFront = false
    private set
  /** Also while it is paused in the system's small window, or behind something transparent. */
  var isVisible = false
    private set

  // Modules add theirs from other threads.
  private val openings = CopyOnWriteArrayList<(Activity) -> Unit>()
  private val returns = CopyOnWriteArrayList<(Activity) -> Unit>()
  private val moves = CopyOnWriteArrayList<(Activity) -> Unit>()

  /** Runs for the open activity and for each one after it. */
  fun onOpen(task: (Activity) -> Unit) {
    openings += task
    activity?.let(task)
  }

  /** Runs each time the person can see the app again. */
  fun onFront(task: (Activity) -> Unit) {
    returns += task
  }

  /** Runs each time the app comes to the front or leaves it, shows or hides. */
  fun onMove(task: (Activity) -> Unit) {
    moves += task
  }

  /** Opens the main app, or brings it to the front. */
  fun intent(context: Context): Intent =
    checkNotNull(context.packageManager.getLaunchIntentForPackage(context.packageName)) {
      "The app has no main screen."
    }

  private fun isMain(activity: Activity) = activity.componentName == intent(activity).component

  override fun onActivityCreated(activity: Activity, state: Bundle?) {
    if (!isMain(activity)) return
    this.activity = activity
    openedBy = activity.intent
    for (task in openings) task(activity)
  }

  override fun onActivityStarted(activity: Activity) = move(activity) { isVisible = true }

  override fun onActivityResumed(activity: Activity) = move(activity) {
    isInFront = true
    for (task in returns) task(activity)
  }

  override fun onActivityPaused(activity: Activity) = move(activity) { isInFront = false }
  override fun onActivityStopped(activity: Activity) = move(activity) { isVisible = false }

  private fun move(activity: Activity, change: () -> Unit) {
    if (activity !== this.activity) return
    change()
    for (task in moves) task(activity)
  }

  override fun onActivityDestroyed(activity: Activity) {
    if (activity === this.activity) this.activity = null
  }

  override fun onActivitySaveInstanceState(activity: Activity, state: Bundle) = Unit
}
