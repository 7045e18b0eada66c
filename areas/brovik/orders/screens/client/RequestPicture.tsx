import { StyleSheet, View } from 'react-native';

import { fieldsOf, firstText } from '@/base/fields';
import { Icon } from '@/ui/Icon';
import { SmallPicture } from '@/ui/SmallPicture';
import { type Colors, radii, useColors } from '@/ui/theme';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import type { Resolution } from '../../clientOrders';

export const colorOfResolution: Record<Resolution, keyof Colors> = {
  Accepted: 'done',
  Declined: 'dangerText',
  'In Bargain': 'negotiating',
};

export const garmentNameOf = (request: BrovikJobRequest): string =>
  request.marketListingSnapshot?.title || request.title;

const pictureOf = (request: BrovikJobRequest): string | null =>
  request.garmentImage || firstText(fieldsOf(request.selectedCatalogItem), 'image');

/** The garment that was asked for. */
export function RequestPicture({ request, size }: { request: BrovikJobRequest; size: number }) {
  const colors = useColors();
  const picture = pictureOf(request);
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
