import { array, type DecoderType, nullish, number, object, string } from 'decoders';

import { text } from '../values';
import { kelboPath } from './paths';

const list = <Value>(of: Parameters<typeof array<Value>>[0]) =>
  nullish(array(of)).transform((values) => values ?? []);

const policyUpdate = object({
  id: string,
  title: text,
  policy_version: number,
  status: text,
  request_message: text,
  summary: text,
  decision_reason: text,
});
export type KelboPolicyUpdate = DecoderType<typeof policyUpdate>;

const ownedBusiness = object({
  id: string,
  owner_user_id: text,
  legal_name: text,
  trading_name: text,
  category: text,
  description: text,
  country_code: text,
  registration_number: text,
  verification_level: text,
  review: nullish(object({ decision: text, decided_at: text })),
  policy_updates: list(policyUpdate),
});
export type KelboOwnedBusiness = DecoderType<typeof ownedBusiness>;

export const myBusinesses = kelboPath('GET /my-businesses', { reply: array(ownedBusiness) });
