package app.orvanta.phone.features

import android.app.Application
import com.facebook.react.ReactHost
import com.facebook.react.ReactPackage
import com.facebook.react.bridge.JSBundleLoader
import com.facebook.react.common.annotations.UnstableReactNativeAPI
import com.facebook.react.defaults.DefaultComponentsRegistry
import com.facebook.react.defaults.DefaultReactHostDelegate
import com.facebook.react.defaults.DefaultTurboModuleManagerDelegate
import com.facebook.react.fabric.ComponentFactory
import com.facebook.react.runtime.ReactHostImpl
import com.facebook.react.runtime.hermes.HermesInstance

/** Firebase serves one script only: pushes would wait for the latest. Calls belong to the main app. */
private val mainAppOnly = listOf("io.invertase.firebase", "com.oney.WebRTCModule", "com.livekit")

/**
 * A script runtime for each feature that was opened, kept while the process lives. React Native's own
 * factories know only one for the whole process.
 */
object FeatureHosts {
  private val hosts = mutableMapOf<Feature, ReactHost>()

  fun of(feature: Feature, application: Application): ReactHost =
    hosts.getOrPut(feature) { create(feature, application) }

  @OptIn(UnstableReactNativeAPI::class)
  private fun create(feature: Feature, application: Application): ReactHost {
    val delegate = DefaultReactHostDelegate(
      feature.script,
      JSBundleLoader.createAssetLoader(application, "assets://${feature.script}", true),
      packagesOf(application).filter { one -> mainAppOnly.none { one.javaClass.name.startsWith(it) } },
      HermesInstance(),
      null,
      { error -> throw error as Exception },
      DefaultTurboModuleManagerDelegate.Builder(),
    )
    val components = ComponentFactory().also(DefaultComponentsRegistry::register)
    return ReactHostImpl(application, delegate, components, false, false)
  }
}

/** Gradle writes these classes into the app itself, where a library finds them only by their names. */
private fun packagesOf(application: Application): List<ReactPackage> {
  val type = Class.forName("com.facebook.react.PackageList")
  val list = type.getConstructor(Application::class.java).newInstance(application)
  return (type.getMethod("getPackages").invoke(list) as List<*>).filterIsInstance<ReactPackage>()
    .map { if (it.javaClass.name == "expo.modules.ExpoModulesPackage") expoPackage(it.javaClass) else it }
}

/**
 * Expo hands the tasks of notifications to the script that has loaded its task manager last. That must stay
 * the main app's, as features know none of them.
 */
private fun expoPackage(type: Class<*>): ReactPackage {
  val companion = type.getField("Companion").get(null)
  val all = companion.javaClass.getMethod("getPackageList").invoke(companion) as List<*>
  val kept = all.filter { it?.javaClass?.name != "expo.modules.taskManager.TaskManagerPackage" }
  val adapter = Class.forName("expo.modules.adapters.react.ModuleRegistryAdapter")
  return adapter.getConstructor(List::class.java).newInstance(kept) as ReactPackage
}
