package app.orvanta.phone.features

import android.content.Context
import java.io.IOException

/** A part of the app that Google Play installs separately: a script that runs beside the main one. */
enum class Feature(val playName: String, val component: String, val script: String) {
  Kelbo("kelbo", "KelboFeature", "kelbo.hbc"),
  BrovikManager("brovikmanager", "BrovikManagerFeature", "brovik-manager.hbc");

  fun hasScript(context: Context): Boolean = try {
    context.assets.open(script).close()
    true
  } catch (_: IOException) {
    false
  }

  companion object {
    fun of(playName: String?): Feature =
      requireNotNull(entries.find { it.playName == playName }) { "There is no feature named $playName." }
  }
}
