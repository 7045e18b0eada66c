package app.orvanta.phone.features

import android.content.Intent
import android.net.Uri
import app.orvanta.phone.MainScreen
import app.orvanta.phone.PhoneModule
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod

/** How a feature, in its own runtime, gives the screen back to the main app. */
class FeatureBridgeModule(context: ReactApplicationContext, name: String) : PhoneModule(context, name) {
  @ReactMethod
  fun closeFeature(promise: Promise) = promise.answerOnScreen { context.currentActivity?.finish() }

  /** The feature stays open behind it. */
  @ReactMethod
  fun openBaseRoute(target: String, payloadJson: String, promise: Promise) = promise.answerOnScreen {
    val scheme = context.getString(context.resources.getIdentifier("link_scheme", "string", context.packageName))
    val address = Uri.Builder().scheme(scheme).authority("feature-return")
      .appendQueryParameter("target", target)
      .appendQueryParameter("payload", payloadJson)
      .build()
    context.startActivity(MainScreen.intent(context).setAction(Intent.ACTION_VIEW).setData(address))
  }
}
