import { array, boolean, type DecoderType, integer, nullish, object, string } from 'decoders';

import { kelboPath } from './paths';

export const kelboPermissions = [
  'enquiry.submit',
  'enquiry.respond',
  'relationship.manage',
  'offer.negotiate',
] as const;
export type KelboPermission = (typeof kelboPermissions)[number];

const representedBusiness = { id: string, name: string, actions: array(string) };

const actingBusiness = object(representedBusiness);
export type KelboActingBusiness = DecoderType<typeof actingBusiness>;

const companyContext = object({
  ...representedBusiness,
  /** "owner" for owned businesses. */
  access: string,
  /** How many cases wait for an answer or a signature of the company. */
  waiting: nullish(integer, 0),
});
export type KelboCompanyContext = DecoderType<typeof companyContext>;

const actingOptions = object({
  professional: boolean,
  businesses: array(actingBusiness),
  companyContexts: array(companyContext),
});
export type KelboActingOptions = DecoderType<typeof actingOptions>;

export const actingCapacity = kelboPath('GET /acting-capacity', { reply: actingOptions });
