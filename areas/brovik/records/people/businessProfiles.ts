/*
 * Stores and finds the profile that a business shows to its clients, keyed by its owner. Rows
 * become profiles through `profileOf`, which renames the columns and completes the phone number,
 * and profiles become rows through `profileRow`, which brings texts into one form. Saving and
 * changing return the written row by the same way back, so callers get what a later read would
 * give. `keepBusinessIdentity` puts part of a profile into a second table; nothing here calls it,
 * so whoever changes a profile has to do that as well.
 */
import { type Fields, isSame } from '@/base/fields';
import { findBusinesses } from '@/contract/tailoringSearches';
import { runProcedure } from '@/server/runProcedure';
import { sharedPicture } from '@/server/storageDownloads';
import { filled, given, isoNow, listIn, mapFields, type RecordOf } from '../mapping/choices';
import { changeRow, findRow, listRows, saveRow } from '../mapping/rows';
import { getOrvantaPhoneCountryByKey } from './phoneCountries';

const table = 'brovik_business_profiles';

const profile = {
  id: filled('id').or(''),
  ownerUid: filled('owner_uid').or(''),
  stableShopId: filled('stable_shop_id').or(''),
  businessName: filled('business_name').or(''),
  businessCategories: listIn<string>('business_categories'),
  garmentSpecializations: listIn<string>('garment_specializations'),
  businessPhone: filled('business_phone').or(''),
  businessEmail: filled('business_email').or(''),
  businessAddress: filled('business_address').or(''),
  businessCountry: filled('business_country').or(''),
  businessLogoUri: filled('business_logo_uri').change(sharedPicture),
  isActive: filled('is_active').flag(),
  createdAt: filled('created_at'),
  updatedAt: filled('updated_at'),
};

/**
 * Follows from the map above. A new field has to be added there to be read, and to `profileRow` to
 * be written.
 */
export type BrovikBusinessProfile = RecordOf<typeof profile>;

/** Rows hold the number as it is dialled within the country, and clients may live in another one. */
function profileOf(row: Fields): BrovikBusinessProfile {
  const found = mapFields(profile, row);
  const { businessPhone: phone, businessCountry } = found;
  const { dial } = getOrvantaPhoneCountryByKey(businessCountry);
  // A number that starts with + or is empty stays as it is. Otherwise the leading zeros give way
  // to the country's prefix: with a `dial` of +234, 0801 becomes +234801.
  const businessPhone = /^\+|^$/.test(phone) ? phone : dial + phone.replace(/^0+/, '');
  return { ...found, businessPhone };
}

const trimmed = (name: string) => filled(name).text();
/**
 * An emptied field is written as null rather than as "".
 */
const trimmedOrNull = (name: string) => trimmed(name).change((text) => text || null);

/** Each text once, without blanks around it. */
const cleanTexts = (name: string) =>
  listIn(name).change((texts) =>
    [...new Set(texts.map((text) => String(text).trim()))].filter(Boolean),
  );

/**
 * The shop id is kept in capitals, and `getBusinessProfileByShopId` relies on that. `is_active` is
 * compared with `false` itself, so a 0 still comes out as true.
 */
const profileRow = {
  owner_uid: trimmed('ownerUid'),
  stable_shop_id: trimmed('stableShopId').change((id) => id.toUpperCase()),
  business_name: trimmed('businessName'),
  business_categories: cleanTexts('businessCategories'),
  garment_specializations: cleanTexts('garmentSpecializations'),
  business_phone: trimmedOrNull('businessPhone'),
  business_email: trimmedOrNull('businessEmail'),
  business_address: trimmedOrNull('businessAddress'),
  business_country: trimmedOrNull('businessCountry'),
  business_logo_uri: trimmedOrNull('businessLogoUri'),
  is_active: given<unknown>('isActive').change((isActive) => isActive !== false),
  updated_at: isoNow,
};

/** Fails if another business has the shop id. */
export async function upsertBusinessProfile(
  ownerUid: string,
  fields: Partial<BrovikBusinessProfile>,
): Promise<BrovikBusinessProfile> {
  // `ownerUid` comes last, so the argument wins over an owner named in `fields`. The checks below
  // look at the row as it would be written, not at the raw input.
  const row = mapFields(profileRow, { ...fields, ownerUid });
  if (!row.owner_uid) throw new Error('ownerUid is required');
  if (!row.stable_shop_id) throw new Error('stableShopId is required');
  if (!row.business_name) throw new Error('businessName is required');
  // The owner is the key of the save, as `profileRow` carries no `id`.
  return profileOf(await saveRow(table, row, 'owner_uid'));
}

/** Changes only what differs: another phone may have changed the rest. Null if there is no profile yet. */
export async function changeBusinessProfile(
  ownerUid: string,
  before: Partial<BrovikBusinessProfile>,
  after: Partial<BrovikBusinessProfile>,
): Promise<BrovikBusinessProfile | null> {
  // Both states go through the same map, so what differs only in form is no change: shop ids ab1
  // and AB1 are equal here. `ownerUid` is put into both, which keeps it out of the changes. The
  // phone number that `profileOf` has completed is also the same on both sides unless it was
  // edited, so the number in the row isn't overwritten by accident.
  const stored: Fields = mapFields(profileRow, { ...before, ownerUid });
  // The time goes along even if nothing else differs. Hand over both states with the same fields:
  // one that only `before` has is compared with what a missing value maps to, and may so count as
  // changed.
  const changes = Object.entries(mapFields(profileRow, { ...after, ownerUid })).filter(
    ([column, value]) => column === 'updated_at' || !isSame(value, stored[column]),
  );
  const row = await changeRow(table, { owner_uid: ownerUid }, Object.fromEntries(changes));
  return row && profileOf(row);
}

/** What the owner's row of the workspace holds, beside the profile that clients see. */
export const keepBusinessIdentity = (
  ownerUid: string,
  profile: BrovikBusinessProfile,
): Promise<Fields> =>
  saveRow('brovik_native_snapshots', {
    id: ownerUid,
    businessProfile: {
      businessName: profile.businessName,
      tailorId: profile.stableShopId,
      stableShopId: profile.stableShopId,
      businessPhone: profile.businessPhone,
      businessAddress: profile.businessAddress,
      businessLogoUri: profile.businessLogoUri,
      businessCountry: profile.businessCountry,
    },
    updatedAt: Date.now(),
  });

export async function getBusinessProfile(ownerUid: string): Promise<BrovikBusinessProfile | null> {
  const row = await findRow(table, { where: { owner_uid: ownerUid.trim() } });
  return row && profileOf(row);
}

export async function getBusinessProfileByShopId(
  shopId: string,
): Promise<BrovikBusinessProfile | null> {
  // Brought into the form that `profileRow` writes, so that " ab12 " finds AB12.
  const row = await findRow(table, { where: { stable_shop_id: shopId.trim().toUpperCase() } });
  return row && profileOf(row);
}

/** Those of others in whose name, shop id, address and so on the text is, by name. */
export const findBusinessProfiles = async (text: string): Promise<BrovikBusinessProfile[]> =>
  (await runProcedure(findBusinesses, { p_search: text })).map(profileOf);

/** Those of these people who have a business. */
export async function listBusinessProfilesOf(
  ownerUids: readonly string[],
): Promise<BrovikBusinessProfile[]> {
  // Nobody to look for, so no request is made.
  if (!ownerUids.length) return [];
  return (await listRows(table, { where: { owner_uid: ownerUids } })).map(profileOf);
}
