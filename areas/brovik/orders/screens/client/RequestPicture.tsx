/*
 * Draws the square picture of the garment in a client's job request, and holds the name and colour
 * lookups that go with such a request. The picture comes from the garment lookup first, then from
 * the catalog item stored in the request, and a shirt icon stands in when both are empty.
 */
import { StyleSheet, View } from 'react-native';

import { fieldsOf, firstText } from '@/base/fields';
import { Icon } from '@/ui/Icon';
import { SmallPicture } from '@/ui/SmallPicture';
import { type Colors, radii, useColors } from '@/ui/theme';
import { useGarmentPicture } from '../../../garments/screens/useGarmentPicture';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import type { Resolution } from '../../clientOrders';

/**
 * Record demands an entry for each Resolution, so a new one fails to compile until it has a
 * colour. The values are keys of the theme, not colours themselves.
 */
export const colorOfResolution: Record<Resolution, keyof Colors> = {
  Accepted: 'done',
  Declined: 'dangerText',
  'In Bargain': 'negotiating',
};

/**
 * Because of ||, an empty title in the snapshot falls through to the request's own title, just as
 * a missing snapshot does.
 */
export const garmentNameOf = (request: BrovikJobRequest): string =>
  request.marketListingSnapshot?.title || request.title;

/** The garment that was asked for. */
export function RequestPicture({ request, size }: { request: BrovikJobRequest; size: number }) {
  const colors = useColors();
  // The hook returns a lookup function, which is called with the request at once. An empty result
  // moves on to the catalog item's image field.
  const picture =
    useGarmentPicture()(request) || firstText(fieldsOf(request.selectedCatalogItem), 'image');
  return (
    <View style={[styles.picture, { width: size, height: size, backgroundColor: colors.raised }]}>
      {picture ? (
        <SmallPicture
          address={picture}
          contentPosition="top"
          style={{ width: size, height: size }}
        />
      ) : (
        <Icon name="shirt-outline" size={size / 2} color="mutedText" />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  picture: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.tile,
    overflow: 'hidden',
  },
});
