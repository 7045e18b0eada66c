package app.orvanta.phone.testing

import android.content.ContentResolver
import android.content.Intent
import android.database.Cursor
import android.net.Uri
import android.os.Bundle
import app.orvanta.phone.sharing.ShareModule
import stand.Phone
import java.io.File
import java.nio.file.Files
import kotlin.test.assertEquals
import kotlin.test.assertNull
import kotlin.test.assertTrue

fun sharingTests() {
  val secret = "content of the file"

  fun share(authority: String, name: String): Pair<ShareModule, Map<String, Any?>> {
    val folder = Files.createTempDirectory("cache").toFile()
    Phone.answer("getCacheDir") { folder }
    Phone.answer("getPackageName") { "app.orvanta" }
    Phone.answer("getContentResolver") { make<ContentResolver>() }
    val row = standIn<Cursor> { function, _ -> if (function == "getString") name else true }
    Phone.answer("ContentResolver.query") { row }
    Phone.answer("ContentResolver.openInputStream") { secret.byteInputStream() }
    Phone.answer("Uri.getScheme") { "content" }
    Phone.answer("Uri.getAuthority") { authority }
    Phone.answer("Uri.fromFile") { (file) -> make<Uri>().also { Phone.answer("Uri.toString") { (file as File).path } } }
    Phone.answer("BaseBundle.get") { make<Uri>() }
    Phone.answer("Intent.getExtras") { make<Bundle>() }
    val module = ShareModule(script())
    module.onNewIntent(Intent().setAction(Intent.ACTION_SEND))
    return module to watchMaps()
  }

  test("a shared file is copied, and given to the app once") {
    val (module, shared) = share("com.photos", "../../databases/Holiday.jpg")
    answerOf(module::getShareIntent)
    val copy = File(shared["uri"] as String)
    assertEquals("Holiday.jpg" to secret, copy.name to copy.readText())
    assertNull(answerOf(module::getShareIntent))
  }

  test("a text isn't shared again after the app's process has ended") {
    val shared = watchMaps()
    fun takeAfterStart(task: Int): Any? {
      shared as MutableMap
      shared.clear()
      // Android restores the same intent, whatever the app has changed in it.
      Phone.answer("Activity.getIntent") { Intent().setAction(Intent.ACTION_SEND) }
      Phone.answer("Intent.getExtras") { make<Bundle>() }
      Phone.answer("getCharSequenceExtra") { "Hello" }
      Phone.answer("getTaskId") { task }
      inFront { answerOf(ShareModule(script())::getShareIntent) }
      return shared["text"]
    }
    assertEquals(listOf<Any?>("Hello", null, "Hello"), listOf(1, 1, 2).map(::takeAfterStart))
  }

  test("another app can't share this app's own files") {
    val (module, shared) = share("app.orvanta.files", "keys")
    answerOf(module::getShareIntent)
    assertTrue("uri" in shared && shared["uri"] == null)
  }
}
