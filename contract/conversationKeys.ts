import { procedure } from './procedures';

/** A version of a conversation's key, and the phones that lack it. */
export interface WaitingPhones {
  conversation_id: string;
  version: number;
  phones: {
    id: string;
    user_id: string;
    public_encryption_key: string;
    algorithm: string;
    status: string;
  }[];
}

/** Of direct conversations. */
export const listWaitingPhones = procedure('ov_crypto_list_waiting_phones', {
  p_session_token: 'text',
  p_device_id: 'text',
}).returns<(WaitingPhones & { conversation_key: string })[]>();

/** Of groups and of their private discussions. */
export const listWaitingGroupPhones = procedure('ov_crypto_list_waiting_group_phones', {
  p_session_token: 'text',
  p_device_id: 'text',
}).returns<(WaitingPhones & { is_seclusion: boolean })[]>();
