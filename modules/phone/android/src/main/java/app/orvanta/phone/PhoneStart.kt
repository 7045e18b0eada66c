package app.orvanta.phone

import android.app.Application
import android.content.ContentProvider
import android.content.ContentValues
import android.database.Cursor
import android.net.Uri
import app.orvanta.phone.protection.Silence
import com.google.android.play.core.splitcompat.SplitCompat

/** Android makes it before anything else of the app, also when no screen opens. It offers no content. */
class PhoneStart : ContentProvider() {
  override fun onCreate(): Boolean {
    val application = context?.applicationContext as? Application ?: return false
    application.registerActivityLifecycleCallbacks(MainScreen)
    // Before any screen: Android may restore one of an installed feature. Without this, Google Play also
    // never tells that an installation is complete.
    SplitCompat.install(application)
    Silence.end(application)
    return true
  }

  override fun query(
    uri: Uri,
    columns: Array<String>?,
    where: String?,
    values: Array<String>?,
    order: String?,
  ): Cursor? = null

  override fun getType(uri: Uri): String? = null
  override fun insert(uri: Uri, values: ContentValues?): Uri? = null
  override fun delete(uri: Uri, where: String?, values: Array<String>?) = 0
  override fun update(uri: Uri, values: ContentValues?, where: String?, arguments: Array<String>?) = 0
}
