import type { ComponentProps } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import { Icon } from '@/ui/Icon';
import { SmallPicture } from '@/ui/SmallPicture';
import { useColors } from '@/ui/theme';

interface GarmentCoverProps {
  /** The picture's address, if there is one. */
  cover: string | null | undefined;
  /** Shown in place of a missing picture. */
  icon?: ComponentProps<typeof Icon>['name'];
  /** Its size and corners. */
  style: ViewStyle;
}

/** A garment's picture in a list, cropped from the top so that the neck shows. */
export function GarmentCover({ cover, icon = 'shirt-outline', style }: GarmentCoverProps) {
  const colors = useColors();
  return (
    <View style={[styles.cover, { backgroundColor: colors.raised }, style]}>
      {cover ? (
        <SmallPicture
          address={cover}
          recyclingKey={cover}
          contentPosition="top"
          style={StyleSheet.absoluteFill}
        />
      ) : (
        <Icon name={icon} size={32} color="mutedText" />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  cover: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
