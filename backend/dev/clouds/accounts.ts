import { Refusal } from '../../areas/area';
import type { Vault } from '../../hosted/vault';

export type CloudName = 'google' | 'microsoft';

/** What a person has allowed the app at a cloud. */
interface Grant {
  cloud: CloudName;
  email: string;
}

interface Token extends Grant {
  use: 'code' | 'access' | 'refresh' | 'download';
  /** In milliseconds. */
  validUntil: number;
  /** Of a code: proves later that the same app asks for the tokens. */
  challenge?: string;
}

/** The token holds all that it stands for, so none has to be stored. */
export const issueToken = (vault: Vault, token: Token): string =>
  vault.sealRecord(token).toString('base64url');

export function readToken(vault: Vault, text: string, cloud: CloudName, use: Token['use']): Token {
  const refusal = new Refusal(401, 'invalid_token', 'Sign in to this cloud again.');
  let token: Token;
  try {
    token = vault.openRecord(Buffer.from(text, 'base64url'));
  } catch {
    throw refusal;
  }
  const isValid = token.cloud === cloud && token.use === use && token.validUntil > Date.now();
  if (!isValid) throw refusal;
  return token;
}

/** Whose account an access token opens. */
export const emailOf = (vault: Vault, cloud: CloudName, accessToken: string): string =>
  readToken(vault, accessToken, cloud, 'access').email;
