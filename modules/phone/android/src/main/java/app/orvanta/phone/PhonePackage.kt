package app.orvanta.phone

import app.orvanta.phone.background.BackgroundWorkModule
import app.orvanta.phone.calls.CallServiceModule
import app.orvanta.phone.calls.CallWindowModule
import app.orvanta.phone.features.DynamicFeaturesModule
import app.orvanta.phone.features.FeatureBridgeModule
import app.orvanta.phone.identity.DeviceKeyModule
import app.orvanta.phone.identity.FaceChallengeModule
import app.orvanta.phone.sharing.ShareModule
import app.orvanta.phone.ringing.RingtoneModule
import com.facebook.react.BaseReactPackage
import com.facebook.react.bridge.NativeModule
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.module.model.ReactModuleInfo
import com.facebook.react.module.model.ReactModuleInfoProvider

/** The modules that the app's platform/ folder finds by these names. */
class PhonePackage : BaseReactPackage() {
  private val modules = mapOf<String, (ReactApplicationContext) -> NativeModule>(
    "BrovikManagerFeatureBridge" to { FeatureBridgeModule(it, "BrovikManagerFeatureBridge") },
    "KelboFeatureBridge" to { FeatureBridgeModule(it, "KelboFeatureBridge") },
    "OrvantaBackgroundWork" to ::BackgroundWorkModule,
    "OrvantaCallService" to ::CallServiceModule,
    "OrvantaDynamicFeatures" to ::DynamicFeaturesModule,
    "OrvantaHVChallenge" to ::FaceChallengeModule,
    "OrvantaIamKey" to ::DeviceKeyModule,
    "OrvantaPiP" to ::CallWindowModule,
    "OrvantaRingtone" to ::RingtoneModule,
    "OrvantaShareIntent" to ::ShareModule,
  )

  override fun getModule(name: String, context: ReactApplicationContext): NativeModule? =
    modules[name]?.invoke(context)

  override fun getReactModuleInfoProvider() = ReactModuleInfoProvider {
    modules.keys.associateWith { name -> ReactModuleInfo(name, name, false, false, false, false) }
  }
}
