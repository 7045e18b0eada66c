import { array, boolean, type DecoderType, integer, nullish, object, string } from 'decoders';

import { flag } from '../values';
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
  /** In how many cases it is the company's turn. */
  waiting: nullish(integer, 0),
  /** Until that has ended, nobody acts for it. */
  isSuspended: flag,
});
export type KelboCompanyContext = DecoderType<typeof companyContext>;

const actingOptions = object({
  professional: boolean,
  businesses: array(actingBusiness),
  companyContexts: array(companyContext),
  /** In how many cases it is the person's own turn. */
  waiting: nullish(object({ personal: integer, professional: integer })),
});
export type KelboActingOptions = DecoderType<typeof actingOptions>;

export const actingCapacity = kelboPath('GET /acting-capacity', { reply: actingOptions });
