/*
 * Holds the person's business in two layers: the stored identity, and the form with what was typed
 * over it. The loader fills the first through `takeProfile` and then marks the form as loaded,
 * which saving requires. Typing changes only the form, so a profile that arrives meanwhile doesn't
 * wipe it out. Screens and the save read both layers together through `editedBusiness`.
 */
import type { PickedImage } from '@/platform/media/imageLibrary';
import {
  type BrovikBusinessProfile,
  getBusinessProfile,
} from '../../records/people/businessProfiles';
import { getOrvantaPhoneCountryByKey } from '../../records/people/phoneCountries';
import { isBusiness } from '../frame';
import { loader } from '../jobs';
import { slice } from '../slices';
import type { Workspace } from '../workspace.types';
import { normalizeBusinessPhoneLocal } from './phoneNumber';

export interface BusinessIdentity {
  businessName: string;
  /** The same as the shop id. */
  tailorId: string;
  /** "" until the server has accepted one. */
  stableShopId: string;
  /** Without the country's code. */
  businessPhone: string;
  businessEmail: string;
  businessAddress: string;
  businessLogoUri: string;
  /** A key of `ORVANTA_PHONE_COUNTRIES`. */
  businessCountry: string;
  businessCategory: string;
  /**
   * When a profile is taken over, the first of these becomes `businessCategory`.
   */
  businessCategories: string[];
  garmentSpecializations: string[];
}

/** The person's own business, as it is stored. */
export const business = slice<BusinessIdentity>(
  'business',
  () => ({
    businessName: '',
    tailorId: '',
    stableShopId: '',
    businessPhone: '',
    businessEmail: '',
    businessAddress: '',
    businessLogoUri: '',
    businessCountry: 'NG',
    businessCategory: 'Fashion & Tailoring',
    businessCategories: [],
    garmentSpecializations: [],
  }),
  [
    'businessName',
    'tailorId',
    'stableShopId',
    'businessPhone',
    'businessEmail',
    'businessAddress',
    'businessLogoUri',
    'businessCountry',
    'businessCategory',
    'businessCategories',
    'garmentSpecializations',
  ],
);

interface BusinessForm {
  /** What was typed and isn't saved yet. */
  edits: Partial<BusinessIdentity>;
  /**
   * Picked but not uploaded yet; null leaves the logo as it is.
   */
  logo: PickedImage | null;
  notice: string;
  /** Before, saving could overwrite what another phone has stored. */
  hasLoaded: boolean;
  settingsPage: string;
}

/** The settings of the business as they are being edited. */
export const businessForm = slice<BusinessForm>(
  'businessForm',
  () => ({ edits: {}, logo: null, notice: '', hasLoaded: false, settingsPage: 'menu' }),
  ['edits', 'logo'],
);

/**
 * Merges into the earlier edits, so a caller passes only the fields that changed.
 */
export const editBusiness = (workspace: Workspace, edits: Partial<BusinessIdentity>): void =>
  businessForm.change(workspace, (now) => ({ edits: { ...now.edits, ...edits } }));

/**
 * Edits win over stored values, even when they are empty: a cleared address stays cleared.
 */
export const editedBusiness = (workspace: Workspace): BusinessIdentity => ({
  ...business.of(workspace),
  ...businessForm.of(workspace).edits,
});

/**
 * Also used after a save, with the profile that the server returned. It leaves the form alone, so
 * the caller has to drop the edits that are done.
 */
export function takeProfile(workspace: Workspace, profile: BrovikBusinessProfile): void {
  const { stableShopId, businessCategories, businessCountry } = profile;
  // The dial code must be that of the profile's own country, or its digits would stay in the local
  // number.
  const { dial } = getOrvantaPhoneCountryByKey(businessCountry);
  business.change(workspace, {
    businessName: profile.businessName,
    tailorId: stableShopId,
    stableShopId,
    businessPhone: normalizeBusinessPhoneLocal(profile.businessPhone, dial),
    businessEmail: profile.businessEmail,
    businessAddress: profile.businessAddress,
    businessLogoUri: profile.businessLogoUri,
    businessCountry,
    businessCategory: businessCategories[0] ?? '',
    businessCategories,
    garmentSpecializations: profile.garmentSpecializations,
  });
}

/**
 * Storing a profile changes `business`, so an answer asked for before that is dropped and the
 * question is put again.
 */
export const businessLoader = loader({
  what: 'business profile',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => getBusinessProfile(me),
  take(workspace, profile) {
    // Someone without a profile keeps the defaults, but the form still counts as loaded. Otherwise
    // a first profile could never be saved.
    if (profile) takeProfile(workspace, profile);
    businessForm.change(workspace, { hasLoaded: true });
  },
  changes: business.of,
  watch: ({ me }) => ({ brovik_business_profiles: `owner_uid=eq.${me}` }),
});
