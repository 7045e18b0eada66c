/*
 * Calls the database procedures for device keys and group keys. A phone registers its public key,
 * lists the members' devices, publishes envelopes sealed for them and later fetches its own.
 * Sealing and opening happen in the callers.
 */
import { boxAlgorithm, type GroupKeyEnvelopeRow } from '@/base/crypto';
import { forConversation, runGroup, wholeNumber } from './procedures';
import type { MemberDeviceKey } from './records';

export const registerDeviceCryptoKey = (device: {
  deviceId: string;
  platform: string;
  publicKey: string;
  algorithm?: string;
}) =>
  runGroup<MemberDeviceKey>('ov_crypto_register_device_key', {
    p_device_id: device.deviceId,
    p_platform: device.platform,
    p_public_key: device.publicKey,
    p_algorithm: device.algorithm || boxAlgorithm,
  });

// From here on, `conversationId` may also be a direct conversation's row id.

export const listGroupMemberCryptoKeys = forConversation<MemberDeviceKey[]>(
  'ov_crypto_list_group_member_keys',
);

/** 0 without a valid key, for example after a member has left. */
export const getActiveGroupCryptoKeyVersion = async (conversationId: string) =>
  wholeNumber(
    await runGroup<unknown>('ov_crypto_get_active_group_key_version', {
      p_conversation_id: conversationId,
    }),
  );

/**
 * Keeps its value when the active version drops to 0, so the next number is counted from here:
 * with 3 as the latest, a new key is version 4.
 */
export const getLatestGroupCryptoKeyVersion = async (conversationId: string) =>
  wholeNumber(
    await runGroup<unknown>('ov_crypto_get_latest_group_key_version', {
      p_conversation_id: conversationId,
    }),
  );

/**
 * Publishing an existing version again hands the same key to more devices; a different key is
 * refused.
 */
export const publishGroupCryptoKey = (
  conversationId: string,
  keyVersion: number,
  envelopes: GroupKeyEnvelopeRow[],
) =>
  runGroup('ov_crypto_publish_group_key', {
    p_conversation_id: conversationId,
    p_key_version: keyVersion,
    p_envelopes: envelopes,
  });

/**
 * Null if this device has no envelope for the version.
 */
export const getMyGroupCryptoEnvelope = (
  conversationId: string,
  keyVersion: number,
  deviceId: string,
) =>
  runGroup<GroupKeyEnvelopeRow | null>('ov_crypto_get_my_group_envelope', {
    p_conversation_id: conversationId,
    p_key_version: keyVersion,
    p_device_id: deviceId,
  });
