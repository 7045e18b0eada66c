package app.orvanta.phone.calls

import android.app.Activity
import android.app.PictureInPictureParams
import android.content.Intent
import android.content.pm.PackageManager
import android.os.Build
import android.util.Rational
import android.view.View
import android.view.Window
import android.view.WindowInsets
import android.view.WindowInsetsController
import androidx.activity.ComponentActivity
import app.orvanta.phone.MainScreen
import app.orvanta.phone.PhoneModule
import com.facebook.react.bridge.ActivityEventListener
import com.facebook.react.bridge.LifecycleEventListener
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod
import com.facebook.react.bridge.UiThreadUtil
import com.facebook.react.uimanager.UIManagerHelper
import com.facebook.react.uimanager.common.UIManagerType

/** The window of a video call: the whole screen, or a small one above other apps. */
class CallWindowModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaPiP"), ActivityEventListener {
  private var hasVideoCall = false

  private val canShrink
    get() = Build.VERSION.SDK_INT >= 26 &&
      context.packageManager.hasSystemFeature(PackageManager.FEATURE_PICTURE_IN_PICTURE)

  init {
    context.addActivityEventListener(this)
    if (canShrink) {
      MainScreen.onOpen(::followWindow)
      MainScreen.onMove(::keepDrawing)
    }
  }

  private fun followWindow(activity: Activity) {
    (activity as ComponentActivity).addOnPictureInPictureModeChangedListener {
      context.emitDeviceEvent("OrvantaPiPModeChanged", activity.isInPictureInPictureMode)
      keepDrawing(activity)
    }
  }

  /** React Native stops drawing when its activity pauses, though the small window goes on showing it. */
  private fun keepDrawing(activity: Activity) {
    // Later, as React Native has yet to hear of the same change.
    UiThreadUtil.runOnUiThread {
      if (MainScreen.isInFront) return@runOnUiThread
      val drawing = UIManagerHelper.getUIManager(context, UIManagerType.FABRIC) as? LifecycleEventListener
      if (MainScreen.isVisible && activity.isInPictureInPictureMode) drawing?.onHostResume() else drawing?.onHostPause()
    }
  }

  /** During a video call the small window also opens by itself, when the person leaves the app. */
  @ReactMethod
  fun setConnectedVideoCallActive(isActive: Boolean, isCameraOn: Boolean, promise: Promise) =
    promise.answerOnScreen {
      hasVideoCall = isActive
      if (canShrink) MainScreen.activity?.setPictureInPictureParams(shape())
    }

  /** Newer versions of Android do this on their own. */
  override fun onUserLeaveHint(activity: Activity) {
    if (hasVideoCall && canShrink && Build.VERSION.SDK_INT < 31) activity.enterPictureInPictureMode(shape())
  }

  @ReactMethod
  fun enterPictureInPicture(promise: Promise) = promise.answerOnScreen {
    canShrink && MainScreen.activity?.enterPictureInPictureMode(shape()) == true
  }

  @ReactMethod
  fun isInPictureInPicture(promise: Promise) = promise.answerOnScreen {
    canShrink && MainScreen.activity?.isInPictureInPictureMode == true
  }

  private fun shape(): PictureInPictureParams {
    val shape = PictureInPictureParams.Builder().setAspectRatio(Rational(9, 16))
    if (Build.VERSION.SDK_INT >= 31) shape.setAutoEnterEnabled(hasVideoCall)
    return shape.build()
  }

  @ReactMethod
  fun setCallFullScreen(isFull: Boolean, promise: Promise) = promise.answerOnScreen {
    val window = MainScreen.activity?.window ?: return@answerOnScreen null
    if (Build.VERSION.SDK_INT >= 30) setBars(window, isFull) else setOldBars(window, isFull)
  }

  private fun setBars(window: Window, isFull: Boolean) {
    val bars = window.insetsController ?: return
    // They come back for a moment when the person swipes from the edge.
    bars.systemBarsBehavior = WindowInsetsController.BEHAVIOR_SHOW_TRANSIENT_BARS_BY_SWIPE
    if (isFull) bars.hide(WindowInsets.Type.systemBars()) else bars.show(WindowInsets.Type.systemBars())
  }

  @Suppress("DEPRECATION")
  private fun setOldBars(window: Window, isFull: Boolean) {
    val hidden = View.SYSTEM_UI_FLAG_FULLSCREEN or
      View.SYSTEM_UI_FLAG_HIDE_NAVIGATION or
      View.SYSTEM_UI_FLAG_IMMERSIVE_STICKY
    val now = window.decorView.systemUiVisibility
    window.decorView.systemUiVisibility = if (isFull) now or hidden else now and hidden.inv()
  }

  /** This may be the answer to whether the screen may be shared. */
  override fun onActivityResult(activity: Activity, request: Int, result: Int, data: Intent?) {
    if (result == Activity.RESULT_OK && data != null) OngoingCall.allowSharing()
  }

  override fun onNewIntent(intent: Intent) = Unit
}
