import { createHmac, timingSafeEqual } from 'node:crypto';

/** A page that the server asks for, or a message of the provider. Neither can stand for the other. */
type Purpose = 'page' | 'message';

/** Payment provider and server know the same key, and by it whether a text is from the other. */
export const sign = (key: string, purpose: Purpose, text: string): string =>
  createHmac('sha256', key).update(`${purpose}:${text}`).digest('hex');

export function isSigned(key: string, purpose: Purpose, text: string, signature: string): boolean {
  const [expected, given] = [Buffer.from(sign(key, purpose, text)), Buffer.from(signature)];
  return expected.length === given.length && timingSafeEqual(expected, given);
}
