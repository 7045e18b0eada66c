import { boxAlgorithm, type GroupKeyEnvelopeRow } from '@/base/crypto';
import { call, forConversation, wholeNumber } from './procedures';
import type { MemberDeviceKey } from './records';

export const registerDeviceCryptoKey = (device: {
  deviceId: string;
  platform: string;
  publicKey: string;
  algorithm?: string;
}) =>
  call<MemberDeviceKey>('ov_crypto_register_device_key', {
    p_device_id: device.deviceId,
    p_platform: device.platform,
    p_public_key: device.publicKey,
    p_algorithm: device.algorithm || boxAlgorithm,
  });

// The conversation of the following may also be a direct one, named by its row id.

export const listGroupMemberCryptoKeys = forConversation<MemberDeviceKey[]>(
  'ov_crypto_list_group_member_keys',
);

/** 0 while there is no key, or none that everyone in the conversation may still use. */
export const getActiveGroupCryptoKeyVersion = async (conversationId: string) =>
  wholeNumber(
    await call<unknown>('ov_crypto_get_active_group_key_version', {
      p_conversation_id: conversationId,
    }),
  );

export const getLatestGroupCryptoKeyVersion = async (conversationId: string) =>
  wholeNumber(
    await call<unknown>('ov_crypto_get_latest_group_key_version', {
      p_conversation_id: conversationId,
    }),
  );

export const publishGroupCryptoKey = (
  conversationId: string,
  keyVersion: number,
  envelopes: GroupKeyEnvelopeRow[],
) =>
  call('ov_crypto_publish_group_key', {
    p_conversation_id: conversationId,
    p_key_version: keyVersion,
    p_envelopes: envelopes,
  });

export const getMyGroupCryptoEnvelope = (
  conversationId: string,
  keyVersion: number,
  deviceId: string,
) =>
  call<GroupKeyEnvelopeRow | null>('ov_crypto_get_my_group_envelope', {
    p_conversation_id: conversationId,
    p_key_version: keyVersion,
    p_device_id: deviceId,
  });
