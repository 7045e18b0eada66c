import type { Fields } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import { filled, mapFields, type RecordOf } from '../mapping/choices';

/** A business as its clients meet it. Cards, search results and followed businesses each have names of their own. */
const tailorIdentity = {
  businessUid: filled('businessUid', 'ownerUid').text(),
  shopId: filled('stableShopId', 'shopId', 'businessId', 'tailorId').text(),
  businessName: filled('businessName', 'shopName', 'name')
    .text()
    .change((name) => name || 'Tailor Business'),
  businessPhone: filled('businessPhone').text(),
  businessAddress: filled('businessAddress').text(),
  businessLogoUri: filled('businessLogoUri', 'cardImageUri', 'logoUri').change(sharedPicture),
};

export type TailorIdentity = RecordOf<typeof tailorIdentity>;

export const normalizeTailorIdentity = (record: Fields): TailorIdentity =>
  mapFields(tailorIdentity, record);
