import { procedure } from './procedures';

/** A version of a direct conversation's key, and the phones of the two people that lack it. */
export interface WaitingPhones {
  conversation_id: string;
  conversation_key: string;
  version: number;
  phones: {
    id: string;
    user_id: string;
    public_encryption_key: string;
    algorithm: string;
    status: string;
  }[];
}

export const listWaitingPhones = procedure('ov_crypto_list_waiting_phones', {
  p_session_token: 'text',
  p_device_id: 'text',
}).returns<WaitingPhones[]>();
