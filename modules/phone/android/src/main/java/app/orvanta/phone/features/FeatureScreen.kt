package app.orvanta.phone.features

import android.app.ActivityManager
import android.content.Context
import android.content.Intent
import android.net.Uri
import android.os.Bundle
import app.orvanta.phone.MainScreen
import com.facebook.react.ReactActivity
import com.facebook.react.ReactActivityDelegate
import com.facebook.react.defaults.DefaultReactActivityDelegate
import com.google.android.play.core.splitcompat.SplitCompat

/**
 * Shows a feature in a task of its own. In the main app's, that app's icon would close it, with all that the
 * person has typed.
 */
class FeatureScreen : ReactActivity() {
  private val feature get() = Feature.of(intent.getStringExtra("feature"))

  override fun attachBaseContext(base: Context) {
    super.attachBaseContext(base)
    SplitCompat.installActivity(this)
  }

  /** Parts of the screen can't be restored: the script draws all of it anew. */
  override fun onCreate(state: Bundle?) {
    super.onCreate(null)
    if (!feature.hasScript(this)) finish()
  }

  /** Leads back to the main app, wherever the feature was opened from. */
  override fun finish() {
    startActivity(MainScreen.intent(this))
    finishAndRemoveTask()
  }

  override fun getMainComponentName() = feature.component

  override fun createReactActivityDelegate(): ReactActivityDelegate =
    object : DefaultReactActivityDelegate(this, "", true) {
      // Android tells the activity only later which feature it shows. It may have been removed since it was open.
      override fun getMainComponentName() = feature.component.takeIf { feature.hasScript(this@FeatureScreen) }
      override fun getReactHost() = FeatureHosts.of(feature, application)
    }

  companion object {
    /** Android would keep it in the list of recent apps. */
    fun close(context: Context, featureName: String) {
      val open = (context.getSystemService(Context.ACTIVITY_SERVICE) as ActivityManager).appTasks
      open.filter { it.taskInfo?.baseIntent?.data?.schemeSpecificPart == featureName }.forEach { it.finishAndRemoveTask() }
    }

    /** Android tells the tasks apart by the address. */
    fun showing(context: Context, feature: Feature): Intent =
      Intent(context, FeatureScreen::class.java)
        .setData(Uri.fromParts("feature", feature.playName, null))
        .putExtra("feature", feature.playName)
  }
}
