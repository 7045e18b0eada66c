package app.orvanta.phone.testing

import android.app.NotificationManager
import android.content.res.Resources
import android.media.AudioManager
import android.os.Build
import stand.Phone
import kotlin.system.exitProcess

private var passed = 0
private var failed = 0

/** Each test gets a phone that was never asked anything. */
fun test(name: String, body: () -> Unit) {
  Phone.clear()
  Phone.answer("UiThreadUtil.runOnUiThread") { (task) -> (task as Runnable).run().let { true } }
  rememberIntents()
  rememberValues()
  Phone.answer("getSystemService") { (name) -> systemService(name as String) }
  Phone.answer("areNotificationsEnabled") { true }
  Phone.answer("NotificationChannel.getImportance") { NotificationManager.IMPORTANCE_HIGH }
  Phone.answer("getRingerMode") { AudioManager.RINGER_MODE_NORMAL }
  Phone.answer("getResources") { make<Resources>() }
  try {
    body()
    passed++
  } catch (error: Throwable) {
    failed++
    println("FAILED on Android API ${Build.VERSION.SDK_INT}: $name")
    error.printStackTrace(System.out)
  }
}

fun main() {
  // The oldest that the app supports, and the latest.
  for (android in listOf(24, 36)) {
    Build.VERSION.SDK_INT = android
    packageTests()
    identityTests()
    sharingTests()
    ringtoneTests()
    ringingTests()
    ongoingCallTests()
    callWindowTests()
    protectionTests()
    featureTests()
  }
  println("$passed passed, $failed failed")
  exitProcess(if (failed == 0) 0 else 1)
}
