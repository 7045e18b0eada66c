/*
 * Stores the business as the form shows it, and tells whether that worked. A save settles the shop
 * id, uploads a new logo, and then changes the stored profile or creates one, trying further ids
 * while the wanted one is taken. The server's answer goes into `business` before the saved edits
 * leave the form. If storing fails, edits and logo stay there for another try.
 */
import { failureOf } from '@/base/failure';
import { fieldsOf } from '@/base/fields';
import { uploadFile } from '@/server/storageUploads';
import { useAppStore } from '@/store/appStore';
import { removeDraftFiles } from '@/store/draftFiles';
import {
  type BrovikBusinessProfile,
  changeBusinessProfile,
  keepBusinessIdentity,
  upsertBusinessProfile,
} from '../../records/people/businessProfiles';
import { getOrvantaPhoneCountryByKey } from '../../records/people/phoneCountries';
import { workspaceAlert } from '../alerts';
import type { Workspace } from '../workspace.types';
import {
  type BusinessIdentity,
  business,
  businessForm,
  editedBusiness,
  takeProfile,
} from './business';
import { normalizeBusinessPhoneLocal } from './phoneNumber';
import { ensureStableShopId, nextShopId } from './shopId';

/** So many businesses in a row with the same initials are a mistake, not chance. */
const maxTaken = 50;

/** Nothing else in a profile has to be unique, as it replaces the person's own. */
const isShopIdTaken = (error: unknown) => fieldsOf(error).code === '23505';

/** With the next free shop id if the wanted one is taken. */
async function storeProfile(
  me: string,
  profile: Partial<BrovikBusinessProfile>,
  stableShopId: string,
): Promise<BrovikBusinessProfile> {
  let shopId = stableShopId;
  for (let taken = 0; ; taken += 1) {
    try {
      return await upsertBusinessProfile(me, { ...profile, stableShopId: shopId });
    } catch (error) {
      // Code 23505 is a unique violation in Postgres. Any other error ends the loop at once, and
      // so does the 51st taken id, after 50 steps onward.
      if (!isShopIdTaken(error) || taken >= maxTaken) throw error;
      shopId = nextShopId(shopId);
    }
  }
}

/**
 * Null means that no new logo was picked, and the caller keeps the present address of the image.
 */
async function uploadLogo(workspace: Workspace): Promise<string | null> {
  const { logo } = businessForm.of(workspace);
  if (!logo) return null;
  // The time gives each upload its own path, and the ending comes from the type: "image/png" gives
  // "png".
  const path = `brovik-logos/${workspace.me}/${Date.now()}.${logo.mime.split('/')[1]}`;
  return uploadFile('chat-media', path, logo.uri, logo.mime);
}

/**
 * The list wins over the single category, which counts only while the list is empty.
 */
const categoriesOf = ({ businessCategories, businessCategory }: BusinessIdentity): string[] => {
  if (businessCategories.length) return businessCategories;
  return businessCategory ? [businessCategory] : [];
};

const profileOf = (identity: BusinessIdentity): Partial<BrovikBusinessProfile> => {
  const { dial } = getOrvantaPhoneCountryByKey(identity.businessCountry);
  return {
    ...identity,
    businessPhone: normalizeBusinessPhoneLocal(identity.businessPhone, dial),
    businessCategories: categoriesOf(identity),
    isActive: true,
  };
};

/** Returns whether the profile is stored. What is typed meanwhile stays in the form. */
export async function saveBusinessProfileSettings(workspace: Workspace): Promise<boolean> {
  // Taken before the first await, to tell later what was saved from what was typed during the
  // save.
  const { hasLoaded, edits: saved, logo } = businessForm.of(workspace);
  if (!hasLoaded) return false;
  const before = business.of(workspace);
  const identity = editedBusiness(workspace);
  const { user } = useAppStore.getState();
  const owner = { id: workspace.me, name: user?.name ?? '' };
  const shopId = ensureStableShopId(identity.stableShopId, identity.businessName, owner);
  businessForm.change(workspace, { notice: 'Saving Business Profile…' });
  try {
    // Thrown inside the `try`, so that a missing name is reported like any other failure, and
    // before the logo is uploaded.
    if (!identity.businessName.trim()) throw new Error('Enter the name of your business.');
    const businessLogoUri = (await uploadLogo(workspace)) ?? identity.businessLogoUri;
    const profile = profileOf({ ...identity, businessLogoUri });
    // Looks at the stored business and not at the edits, since a typed shop id doesn't mean that a
    // profile exists.
    const isStored = before.stableShopId !== '';
    // Without a stored profile, or when the change returns nothing, the whole profile is stored
    // under the settled id.
    const stored =
      (isStored && (await changeBusinessProfile(workspace.me, profileOf(before), profile))) ||
      (await storeProfile(workspace.me, profile, shopId));
    takeProfile(workspace, stored);
    // The profile is what counts.
    await keepBusinessIdentity(workspace.me, stored).catch((error) =>
      console.warn('[BrovikManagerNative] persistStableShopId cloud save failed', error),
    );
    // An edit goes only if it still has the saved value. If "Ace" was saved and "Ace Fashion"
    // typed meanwhile, the name stays an edit.
    businessForm.change(workspace, (now) => ({
      edits: Object.fromEntries(
        Object.entries(now.edits).filter(([name, value]) => fieldsOf(saved)[name] !== value),
      ),
      logo: now.logo === logo ? null : now.logo,
      notice:
        'Business Profile saved. Your Business Card has been created/updated and is ready to send through Orvanta Messages.',
    }));
    // Only now, as a failed save still needs the file for the next try.
    if (logo) removeDraftFiles([logo]);
    return true;
  } catch (error) {
    console.warn('[BrovikManagerNative] business profile not saved', error);
    const { message } = failureOf(error, 'Please try again.');
    businessForm.change(workspace, {
      notice: 'Business Profile was not saved. Please try again.',
    });
    workspaceAlert(workspace, 'error', 'Save Failed', message);
    return false;
  }
}
