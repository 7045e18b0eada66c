package app.orvanta.phone.features

import app.orvanta.phone.MainScreen
import app.orvanta.phone.PhoneModule
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod
import com.facebook.react.bridge.WritableMap
import com.google.android.play.core.splitcompat.SplitCompat
import com.google.android.play.core.splitinstall.SplitInstallException
import com.google.android.play.core.splitinstall.SplitInstallManagerFactory
import com.google.android.play.core.splitinstall.SplitInstallRequest
import com.google.android.play.core.splitinstall.SplitInstallSessionState
import com.google.android.play.core.splitinstall.model.SplitInstallErrorCode
import com.google.android.play.core.splitinstall.model.SplitInstallSessionStatus

private const val CONFIRMATION = 4713

/** Installs, opens and removes features by Google Play. */
class DynamicFeaturesModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaDynamicFeatures") {
  private val play = SplitInstallManagerFactory.create(context)
  private val removed = RemovedFeatures(context)

  /** What Google Play has reported, by feature. */
  private val running = mutableMapOf<String, SplitInstallSessionState>()

  init {
    play.registerListener(::follow)
  }

  private fun follow(state: SplitInstallSessionState) {
    for (name in state.moduleNames()) {
      running[name] = state
      report(name, describe(state))
    }
    // Play asks the person itself, such as before a large download.
    if (state.status() == SplitInstallSessionStatus.REQUIRES_USER_CONFIRMATION) {
      MainScreen.activity?.let { play.startConfirmationDialogForResult(state, it, CONFIRMATION) }
    }
  }

  private fun report(name: String, state: WritableMap) {
    state.putString("featureName", name)
    context.emitDeviceEvent("OrvantaDynamicFeatureState", state)
  }

  private fun describe(state: SplitInstallSessionState) = plain(stateText(state.status())).apply {
    putInt("sessionId", state.sessionId())
    putDouble("bytesDownloaded", state.bytesDownloaded().toDouble())
    putDouble("totalBytes", state.totalBytesToDownload().toDouble())
    putInt("errorCode", state.errorCode())
    if (state.status() == SplitInstallSessionStatus.FAILED) putString("errorMessage", reasonOf(state.errorCode()))
  }

  private fun plain(state: String): WritableMap = Arguments.createMap().apply { putString("state", state) }

  /** An APK from elsewhere than Google Play holds all features, and can't get others. */
  @ReactMethod
  fun isStandaloneApk(promise: Promise) = promise.answer {
    context.applicationInfo.splitSourceDirs.isNullOrEmpty() && Feature.entries.all { it.hasScript(context) }
  }

  @ReactMethod
  fun getModuleSnapshot(featureName: String, promise: Promise) = promise.answer {
    val state = running[featureName]
    when {
      featureName in removed -> plain("not-installed")
      featureName in play.installedModules -> plain("installed")
      state != null -> describe(state)
      else -> plain("not-installed")
    }
  }

  @ReactMethod
  fun requestInstall(featureName: String, promise: Promise) {
    removed.forget(featureName)
    play.startInstall(SplitInstallRequest.newBuilder().addModule(featureName).build())
      .addOnSuccessListener { sessionId ->
        promise.resolve(sessionId)
        // It was still there after a removal, so that Play reports nothing.
        if (featureName in play.installedModules) report(featureName, plain("installed"))
      }
      .addOnFailureListener { error -> 
        val code = (error as? SplitInstallException)?.errorCode ?: -1
        promise.reject("$code", reasonOf(code), error)
      }
  }

  @ReactMethod
  fun cancelInstall(sessionId: Double, promise: Promise) = promise.answer {
    play.cancelInstall(sessionId.toInt())
    null
  }

  /** Play removes it within a day. For the person it is gone at once. */
  @ReactMethod
  fun requestRemoval(featureName: String, promise: Promise) {
    play.deferredUninstall(listOf(featureName))
      .addOnSuccessListener {
        removed.remember(featureName)
        running.remove(featureName)
        FeatureScreen.close(context, featureName)
        promise.resolve(null)
        report(featureName, plain("not-installed"))
      }
      .addOnFailureListener { error -> promise.reject(error) }
  }

  @ReactMethod
  fun openModule(featureName: String, promise: Promise) = promise.answerOnScreen {
    val feature = Feature.of(featureName)
    // Lets the running app read what was installed after its start.
    SplitCompat.install(context.applicationContext)
    check(feature.hasScript(context)) { "The feature is damaged. Remove and reinstall the module." }
    checkNotNull(MainScreen.activity) { "Open Orvanta first." }.startActivity(FeatureScreen.showing(context, feature))
  }
}

/** Google Play's own messages are for programmers. */
private fun reasonOf(errorCode: Int): String = when (errorCode) {
  SplitInstallErrorCode.NETWORK_ERROR -> "There was no connection to Google Play. Try again later."
  SplitInstallErrorCode.INSUFFICIENT_STORAGE -> "This phone has too little free space for the module."
  else -> "Google Play could not install this module. Try again later."
}

/** The app's words for Google Play's states. */
private fun stateText(status: Int): String = when (status) {
  SplitInstallSessionStatus.PENDING, SplitInstallSessionStatus.REQUIRES_USER_CONFIRMATION -> "install-requested"
  SplitInstallSessionStatus.DOWNLOADING -> "downloading"
  SplitInstallSessionStatus.DOWNLOADED, SplitInstallSessionStatus.INSTALLING -> "installing"
  SplitInstallSessionStatus.INSTALLED -> "installed"
  SplitInstallSessionStatus.FAILED -> "install-failed"
  else -> "not-installed"
}
