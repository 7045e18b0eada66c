package app.orvanta.phone.identity

import android.security.keystore.KeyGenParameterSpec
import android.security.keystore.KeyProperties
import android.util.Base64
import app.orvanta.phone.PhoneModule
import com.facebook.react.bridge.Promise
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.bridge.ReactMethod
import java.security.KeyPairGenerator
import java.security.KeyStore
import java.security.PrivateKey
import java.security.PublicKey
import java.security.Signature
import java.security.spec.ECGenParameterSpec

private const val KEY_STORE = "AndroidKeyStore"

/** Keys that sign for this phone and never leave it. */
class DeviceKeyModule(context: ReactApplicationContext) : PhoneModule(context, "OrvantaIamKey") {
  @ReactMethod
  fun getOrCreatePublicKey(name: String, promise: Promise) = promise.answer {
    base64((findPublicKey(name) ?: createKey(name)).encoded)
  }

  @ReactMethod
  fun sign(name: String, text: String, promise: Promise) = promise.answer {
    val key = checkNotNull(keys().getKey(name, null)) { "This device holds no such key." }
    val signature = Signature.getInstance("SHA256withECDSA").run {
      initSign(key as PrivateKey)
      update(text.toByteArray())
      sign()
    }
    base64(signatureNumbers(signature))
  }

  private fun keys(): KeyStore = KeyStore.getInstance(KEY_STORE).apply { load(null) }

  private fun findPublicKey(name: String): PublicKey? = keys().getCertificate(name)?.publicKey

  private fun createKey(name: String): PublicKey {
    val use = KeyGenParameterSpec.Builder(name, KeyProperties.PURPOSE_SIGN)
      .setAlgorithmParameterSpec(ECGenParameterSpec("secp256r1"))
      .setDigests(KeyProperties.DIGEST_SHA256)
      .build()
    return KeyPairGenerator.getInstance(KeyProperties.KEY_ALGORITHM_EC, KEY_STORE).run {
      initialize(use)
      generateKeyPair().public
    }
  }

  private fun base64(bytes: ByteArray) = Base64.encodeToString(bytes, Base64.NO_WRAP)
}
