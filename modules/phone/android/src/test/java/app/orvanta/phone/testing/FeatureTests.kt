package app.orvanta.phone.testing

import android.app.ActivityManager
import android.app.Application
import android.content.Intent
import android.content.pm.ApplicationInfo
import android.content.pm.PackageManager
import android.content.res.AssetManager
import android.net.Uri
import app.orvanta.phone.PhoneStart
import app.orvanta.phone.features.DynamicFeaturesModule
import app.orvanta.phone.features.FeatureScreen
import com.google.android.gms.tasks.OnSuccessListener
import com.google.android.play.core.splitinstall.SplitInstallManager
import com.google.android.play.core.splitinstall.SplitInstallSessionState
import com.google.android.play.core.splitinstall.SplitInstallStateUpdatedListener
import com.google.android.play.core.splitinstall.model.SplitInstallSessionStatus
import stand.Phone
import java.io.IOException
import kotlin.test.assertEquals
import kotlin.test.assertFails

fun featureTests() {
  test("an installation is told as Google Play reports it") {
    val told = watchMaps()
    DynamicFeaturesModule(script())
    val listener = Phone.of("registerListener").single().arguments()[0] as SplitInstallStateUpdatedListener
    Phone.answer("moduleNames") { listOf("kelbo") }
    Phone.answer("errorCode") { -10 }
    Phone.answer("bytesDownloaded") { 5_000_000_000L }
    val states = listOf(
      SplitInstallSessionStatus.PENDING,
      SplitInstallSessionStatus.DOWNLOADING,
      SplitInstallSessionStatus.DOWNLOADED,
      SplitInstallSessionStatus.INSTALLED,
      SplitInstallSessionStatus.FAILED,
      SplitInstallSessionStatus.CANCELED,
    ).map { status ->
      Phone.answer("status") { status }
      listener.onStateUpdate(make<SplitInstallSessionState>())
      told["errorMessage"] ?: told["state"]
    }
    val reason = "This phone has too little free space for the module."
    val expected = listOf<Any?>("install-requested", "downloading", "installing", "installed", reason, "not-installed")
    assertEquals(expected, states)
    assertEquals("kelbo" to 5e9, told["featureName"] to told["bytesDownloaded"])
  }

  test("a removed feature is gone at once, though Google Play removes it later") {
    val told = watchMaps()
    Phone.answer("getInstalledModules") { setOf("kelbo") }
    Phone.answer("SplitInstallManagerFactory.create") { make<SplitInstallManager>() }
    Phone.answer("addOnSuccessListener") { (listener) ->
      val task = Phone.on
      (listener as OnSuccessListener).onSuccess(7)
      task
    }
    fun stateAfterStart(): Any? {
      answerOf { DynamicFeaturesModule(script()).getModuleSnapshot("kelbo", it) }
      return told["state"]
    }
    assertEquals("installed", stateAfterStart())
    Phone.answer("getAppTasks") { listOf(make<ActivityManager.AppTask>()) }
    Phone.answer("getTaskInfo") { make<ActivityManager.RecentTaskInfo>().apply { baseIntent = Intent() } }
    Phone.answer("Intent.getData") { make<Uri>() }
    Phone.answer("getSchemeSpecificPart") { "kelbo" }
    answerOf { DynamicFeaturesModule(script()).requestRemoval("kelbo", it) }
    assertEquals(1, Phone.of("AppTask.finishAndRemoveTask").size)
    assertEquals("not-installed", stateAfterStart())
    assertEquals(7, answerOf { DynamicFeaturesModule(script()).requestInstall("kelbo", it) })
    assertEquals("installed", stateAfterStart())
  }

  test("installed features can be read from the app's start on") {
    val application = make<Application>()
    Phone.answer("getContext") { application }
    Phone.answer("getApplicationContext") { application }
    PhoneStart().onCreate()
    assertEquals(listOf<Any?>(application), Phone.of("SplitCompat.install").single().arguments())
  }

  test("closing a feature leads to the main app") {
    Phone.answer("getPackageManager") { make<PackageManager>() }
    Phone.answer("getLaunchIntentForPackage") { Intent() }
    FeatureScreen().finish()
    assertEquals(1 to 1, Phone.of("startActivity").size to Phone.of("finishAndRemoveTask").size)
  }

  test("a feature without its script doesn't open") {
    Phone.answer("getAssets") { make<AssetManager>() }
    Phone.answer("getApplicationInfo") { make<ApplicationInfo>() }
    val module = DynamicFeaturesModule(script())
    Phone.answer("AssetManager.open") { "script".byteInputStream() }
    inFront { answerOf { promise -> module.openModule("kelbo", promise) } }
    Phone.answer("AssetManager.open") { throw IOException("No such file") }
    inFront { assertFails { answerOf { promise -> module.openModule("kelbo", promise) } } }
    assertEquals(1, Phone.of("startActivity").size)
  }
}
