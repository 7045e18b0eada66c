package app.orvanta.phone.testing

import app.orvanta.phone.identity.signatureNumbers
import java.math.BigInteger
import java.security.KeyPairGenerator
import java.security.Signature
import java.security.spec.ECGenParameterSpec
import kotlin.test.assertEquals

fun identityTests() {
  test("a signature reaches the server as two numbers of full size") {
    val keys = KeyPairGenerator.getInstance("EC").run {
      initialize(ECGenParameterSpec("secp256r1"))
      generateKeyPair()
    }
    // Among so many, some numbers begin with zeros, and about half need one more byte.
    repeat(500) { round ->
      val text = "text $round".toByteArray()
      val der = Signature.getInstance("SHA256withECDSA").run {
        initSign(keys.private)
        update(text)
        sign()
      }
      val numbers = signatureNumbers(der)
      assertEquals(64, numbers.size)
      val isRight = Signature.getInstance("SHA256withECDSAinP1363Format").run {
        initVerify(keys.public)
        update(text)
        verify(numbers)
      }
      assertEquals(true, isRight, BigInteger(1, der).toString(16))
    }
  }
}
