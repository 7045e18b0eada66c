package app.orvanta.phone.identity

import android.content.Context
import android.graphics.Bitmap
import android.graphics.Color
import android.media.FaceDetector
import android.media.MediaMetadataRetriever
import android.net.Uri
import java.io.File
import kotlin.math.abs

/** In microseconds, when the person looks straight at the camera. */
private val moments = listOf(800_000L, 1_300_000L, 1_800_000L, 2_300_000L, 2_800_000L)

/** Faces are looked for in a small copy, which takes much less time. */
private const val SEARCH_WIDTH = 480

private const val JPEG_QUALITY = 92

/** A JPEG file of the sharpest picture that shows exactly one face, or null. */
fun findFacePicture(context: Context, video: Uri): File? {
  val best = picturesOf(context, video)
    .map { it to smallCopy(it) }
    .filter { (_, copy) -> countFaces(copy) == 1 }
    .maxByOrNull { (_, copy) -> sharpness(copy) }
    ?: return null
  return File.createTempFile("face", ".jpg", context.cacheDir).also { file ->
    file.outputStream().use { best.first.compress(Bitmap.CompressFormat.JPEG, JPEG_QUALITY, it) }
  }
}

private fun picturesOf(context: Context, video: Uri): List<Bitmap> {
  val reader = MediaMetadataRetriever()
  try {
    reader.setDataSource(context, video)
    return moments.mapNotNull { reader.getFrameAtTime(it, MediaMetadataRetriever.OPTION_CLOSEST) }
  } finally {
    reader.release()
  }
}

/** The face detector only takes this kind of picture. */
private fun smallCopy(picture: Bitmap): Bitmap {
  val height = picture.height * SEARCH_WIDTH / picture.width
  return Bitmap.createScaledBitmap(picture, SEARCH_WIDTH, height, true).copy(Bitmap.Config.RGB_565, false)
}

private fun countFaces(picture: Bitmap): Int {
  val found = arrayOfNulls<FaceDetector.Face>(2)
  return FaceDetector(picture.width, picture.height, found.size).findFaces(picture, found)
}

/** How much neighbouring pixels differ, which is little in blurred pictures. */
private fun sharpness(picture: Bitmap): Long {
  val (width, height) = picture.width to picture.height
  val pixels = IntArray(width * height)
  picture.getPixels(pixels, 0, width, 0, 0, width, height)
  var sum = 0L
  for (at in 0 until pixels.size - width step 4) {
    val green = Color.green(pixels[at])
    sum += abs(green - Color.green(pixels[at + 1])) + abs(green - Color.green(pixels[at + width]))
  }
  return sum
}
