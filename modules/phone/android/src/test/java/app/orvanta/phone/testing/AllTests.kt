package app.orvanta.phone.testing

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
  try {
    body()
    passed++
  } catch (error: Throwable) {
    failed++
    println("FAILED: $name")
    error.printStackTrace(System.out)
  }
}

fun main() {
  packageTests()
  identityTests()
  sharingTests()
  ringtoneTests()
  ringingTests()
  ongoingCallTests()
  protectionTests()
  featureTests()
  println("$passed passed, $failed failed")
  exitProcess(if (failed == 0) 0 else 1)
}
