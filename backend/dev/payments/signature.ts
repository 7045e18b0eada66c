import { createHmac, timingSafeEqual } from 'node:crypto';

/** Payment provider and server know the same key, and by it whether a text is from the other. */
export const sign = (key: string, text: string): string =>
  createHmac('sha256', key).update(text).digest('hex');

export function isSigned(key: string, text: string, signature: string): boolean {
  const [expected, given] = [Buffer.from(sign(key, text)), Buffer.from(signature)];
  return expected.length === given.length && timingSafeEqual(expected, given);
}
