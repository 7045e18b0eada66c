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

  fun sending() = Intent().setAction(Intent.ACTION_SEND)
  fun take(): Any? = answerOf(ShareModule(script())::getShareIntent)

  /** What the app gets when another one shares this file, and when it asks again. */
  fun share(authority: String, name: String): Pair<Map<String, Any?>, Any?> {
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
    val intent = sending()
    Phone.answer("Activity.getIntent") { intent }
    val shared = watchMaps()
    return inFront {
      take()
      shared to take()
    }
  }

  test("a shared file is copied, and given to the app once") {
    val (shared, again) = share("com.photos", "../../databases/Holiday.jpg")
    val copy = File(shared["uri"] as String)
    assertEquals("Holiday.jpg" to secret, copy.name to copy.readText())
    assertNull(again)
  }

  test("a text isn't shared again after the app's process has ended") {
    val shared = watchMaps()
    /** `next` is shared into the app that Android has just restored. */
    fun takeAfterStart(task: Int, next: Intent? = null): Any? {
      shared as MutableMap
      shared.clear()
      // Android restores the same intent, whatever the app has changed in it.
      val opening = sending()
      Phone.answer("Activity.getIntent") { opening }
      Phone.answer("Intent.getExtras") { make<Bundle>() }
      Phone.answer("getCharSequenceExtra") { "Hello" }
      Phone.answer("getTaskId") { task }
      inFront {
        if (next != null) Phone.answer("Activity.getIntent") { next }
        take()
      }
      return shared["text"]
    }
    assertEquals(listOf<Any?>("Hello", null, "Hello"), listOf(1, 1, 2).map { takeAfterStart(it) })
    assertEquals("Hello", takeAfterStart(2, sending()))
  }

  test("another app can't share this app's own files") {
    val (shared) = share("app.orvanta.files", "keys")
    assertTrue("uri" in shared && shared["uri"] == null)
  }
}
