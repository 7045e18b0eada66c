package app.orvanta.phone.sharing

import android.content.ContentResolver
import android.content.Context
import android.net.Uri
import android.provider.OpenableColumns
import java.io.File
import java.io.IOException

/**
 * Copies a shared file into the cache, as the right to read it ends with the activity. Null if it can't
 * be read, or if it is one of the app's own: another app must not make the person send those.
 */
fun copyShared(context: Context, address: Uri): File? {
  val isOwn = address.authority.orEmpty().startsWith(context.packageName)
  if (address.scheme != ContentResolver.SCHEME_CONTENT || isOwn) return null
  val folder = File.createTempFile("shared", "", context.cacheDir).apply {
    delete()
    mkdir()
  }
  return try {
    val copy = File(folder, safeName(nameOf(context, address)))
    val content = context.contentResolver.openInputStream(address) ?: return null
    content.use { from -> copy.outputStream().use { to -> from.copyTo(to) } }
    copy
  } catch (_: IOException) {
    null
  } catch (_: SecurityException) {
    null
  }
}

private fun nameOf(context: Context, address: Uri): String? =
  context.contentResolver.query(address, arrayOf(OpenableColumns.DISPLAY_NAME), null, null, null)?.use { row ->
    if (row.moveToFirst()) row.getString(0) else null
  }

/** The other app chooses the name, which must not lead out of the folder. */
fun safeName(name: String?): String {
  val last = name.orEmpty().substringAfterLast('/').trim()
  return if (last.all { it == '.' }) "file" else last
}
