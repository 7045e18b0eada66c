package app.orvanta.phone.features

import android.content.Context
import android.content.Intent
import com.facebook.react.ReactActivity
import com.facebook.react.ReactActivityDelegate
import com.facebook.react.defaults.DefaultReactActivityDelegate
import com.google.android.play.core.splitcompat.SplitCompat

/** Shows a feature above the main app. */
class FeatureScreen : ReactActivity() {
  private val feature get() = Feature.of(intent.getStringExtra("feature"))

  override fun attachBaseContext(base: Context) {
    super.attachBaseContext(base)
    SplitCompat.installActivity(this)
  }

  override fun getMainComponentName() = feature.component

  override fun createReactActivityDelegate(): ReactActivityDelegate =
    object : DefaultReactActivityDelegate(this, "", true) {
      // Android tells the activity only later which feature it shows.
      override fun getMainComponentName() = feature.component
      override fun getReactHost() = FeatureHosts.of(feature, application)
    }

  companion object {
    fun showing(context: Context, feature: Feature): Intent =
      Intent(context, FeatureScreen::class.java).putExtra("feature", feature.playName)
  }
}
