import {
  array,
  type DecoderType,
  nullable,
  nullish,
  number,
  object,
  optional,
  string,
} from 'decoders';

import { text } from '../values';
import { kelboAction, kelboPath } from './paths';

/** As everybody sees it. */
const publicBusiness = object({
  id: string,
  legal_name: text,
  trading_name: text,
  category: text,
  country_code: text,
  description: text,
  verification_level: text,
});
export type KelboBusiness = DecoderType<typeof publicBusiness>;

/** A page of the directory, by name. */
export const publicBusinesses = kelboPath('GET /businesses', {
  isAnonymous: true,
  request: {
    /** In the names, the category and so on. */
    search: optional(string),
    /** The `next` of the page before. */
    from: optional(string),
  },
  reply: {
    businesses: array(publicBusiness),
    /** Of all that the search finds. */
    count: number,
    /** Nothing after the last page. */
    next: nullable(string),
  },
});

const opportunity = object({
  id: string,
  title: text,
  category: text,
  status: text,
  description: text,
});
export type KelboOpportunity = DecoderType<typeof opportunity>;

export const openOpportunities = kelboPath('GET /opportunities', {
  isAnonymous: true,
  reply: array(opportunity),
});

const relationship = object({
  id: string,
  relationship_type: text,
  status: text,
  businesses: nullish(object({ trading_name: text, legal_name: text })),
});
export type KelboRelationship = DecoderType<typeof relationship>;

export const myRelationships = kelboPath('GET /relationships', { reply: array(relationship) });
export const requestRelationship = kelboPath('POST /relationships', {
  request: { target_business_id: string, relationship_type: string },
});
export const relationshipList = kelboAction('relationship.list', { reply: array(relationship) });
export const relationshipSave = kelboAction('relationship.save', {
  request: { businessId: string, kind: string },
});
