import { array, type DecoderType, nullish, object, oneOf, string } from 'decoders';

import { text } from '../values';
import { kelboPath } from './paths';

/** How somebody is registered for Clients & Relations. */
const registration = object({
  /** Of the biography: "complete", "incomplete", "stale" or "revoked". */
  mirelStatus: text,
  /** "" if they aren't, as with the next one. */
  individualRegisteredAt: text,
  professionalDeclaredAt: text,
  professions: nullish(array(string)).transform((professions) => professions ?? []),
});
export type KelboCrRegistration = DecoderType<typeof registration>;

export const clientRegistration = kelboPath('GET /professional-profile', { reply: registration });
export const registerAsClient = kelboPath('POST /professional-profile', {
  request: { track: oneOf(['individual', 'professional']), professions: array(string) },
  reply: registration,
});

const mostProfessions = 20;
const longestProfession = 100;

/** 1 to 20 different ones, of at most 100 characters. */
export const areProfessions = (professions: readonly string[]): boolean =>
  professions.length >= 1 &&
  professions.length <= mostProfessions &&
  professions.every((name) => name.trim() && [...name].length <= longestProfession) &&
  new Set(professions.map((name) => name.toLowerCase())).size === professions.length;
