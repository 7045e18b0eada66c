import type { TimeCode } from '../../../contract/staffSecurity';
import type { Vault } from '../../hosted/vault';

const lifetime = 60_000;

/** Derived from the server's own key, so that there is no secret to store for each person. */
export function timeCodeOf(vault: Vault, userId: string): TimeCode {
  const period = Math.floor(Date.now() / lifetime);
  const digest = vault.sign(`staff code ${userId} ${period}`);
  return {
    code: String(digest.readUInt32BE() % 1_000_000).padStart(6, '0'),
    validUntil: (period + 1) * lifetime,
  };
}
