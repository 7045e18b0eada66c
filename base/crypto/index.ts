// A device's key pair is registered under the device's id: most callers need both.
export { ensureOrvantaDeviceId } from '../device/deviceIdentity';
export { ensureNaClPrng } from './boxes';
export {
  deriveConvKey,
  type GroupKeyEnvelope,
  type GroupKeyEnvelopeRow,
  generateGroupKey,
  openGroupKey,
  sealGroupKey,
  usableEnvelope,
} from './conversationKeys';
export {
  boxAlgorithm,
  type DeviceCryptoIdentity,
  ensureDeviceCryptoIdentity,
  isKey,
} from './deviceKeys';
export {
  type ChatCipherText,
  decryptGroupText,
  decryptText,
  encryptGroupText,
  encryptText,
  textCipherOf,
} from './texts';
