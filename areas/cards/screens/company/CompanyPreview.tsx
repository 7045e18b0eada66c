import { Image } from 'expo-image';
import { type DimensionValue, StyleSheet, useWindowDimensions, View } from 'react-native';

import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import type { PickedImage } from '@/platform/media/imageLibrary';
import { column, radii, spacing } from '@/ui/theme';
import type { BcgBusinessDetails } from '../../company/details';
import { companyLogoSlot } from '../../company/structuredCard';
import { BcgCardCanvas } from '../canvas/BcgCardCanvas';
import { Hint } from './parts';

interface CompanyPreviewProps {
  details: BcgBusinessDetails;
  logo: PickedImage | null;
  document: BcgCardDocument | null;
  side: CardSide;
}

/** The card as it will be. The logo isn't uploaded yet, so it lies over the drawing. */
export function CompanyPreview({ details, logo, document, side }: CompanyPreviewProps) {
  const { width } = useWindowDimensions();
  if (!document) return <Hint>Complete the colour codes to preview.</Hint>;
  const slot = companyLogoSlot(details.companyPlacement);
  const share = (part: number, whole: number): DimensionValue => `${(part / whole) * 100}%`;
  const place = {
    left: share(slot.x, 1050),
    top: share(slot.y, 600),
    width: share(slot.width, 1050),
    height: share(slot.height, 600),
  };
  return (
    <View style={styles.card}>
      <BcgCardCanvas
        document={document}
        side={side}
        width={Math.min(width, column.maxWidth) - 2 * spacing.gutter}
      />
      {logo && side === 'front' && (
        <Image source={logo.uri} contentFit="contain" style={[styles.logo, place]} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignSelf: 'center', borderRadius: radii.tile, overflow: 'hidden' },
  logo: { position: 'absolute' },
});
