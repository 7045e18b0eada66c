import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from './Icon';
import { avatarHue, initials } from './initials';
import { Text } from './Text';
import { type Colors, useColors } from './theme';

export type Presence = 'online' | 'away' | 'offline';

interface AvatarProps {
  name: string;
  /** On a quiet disc while there is no name yet. */
  icon?: IconName;
  /** Without a picture, or until it has loaded, the initials show. */
  uri?: string | null;
  /** The person's id, which decides the colour. A business has the colour of its name. */
  seed?: string;
  size?: number;
  presence?: Presence;
  /** The surface behind the avatar, for the ring around the presence dot. */
  behind?: keyof Colors;
}

const dotSize = 15;

export function Avatar({
  name,
  icon = 'person-outline',
  uri,
  seed = name,
  size = 44,
  presence,
  behind = 'background',
}: AvatarProps) {
  const colors = useColors();
  const [loadedUri, setLoadedUri] = useState<string>();
  const hasPicture = Boolean(uri) && loadedUri === uri;
  const isNamed = name.trim() !== '';
  const disc = { width: size, height: size, borderRadius: size / 2 };
  // Centres the dot on the circle's edge.
  const edge = Math.round(size * 0.146 - dotSize / 2);
  return (
    <View
      style={[
        styles.disc,
        disc,
        !hasPicture && {
          backgroundColor: isNamed ? `hsl(${avatarHue(seed)}, 60%, 35%)` : colors.raised,
        },
      ]}
    >
      {!hasPicture && !isNamed && <Icon name={icon} size={size * 0.45} color="mutedText" />}
      {!hasPicture && isNamed && (
        <Text
          aria-hidden
          allowFontScaling={false}
          style={[styles.initials, { fontSize: size * 0.35, lineHeight: size * 0.45 }]}
        >
          {initials(name)}
        </Text>
      )}
      {uri ? (
        <Image
          source={uri}
          recyclingKey={uri}
          contentFit="cover"
          onLoad={() => setLoadedUri(uri)}
          style={[StyleSheet.absoluteFill, disc]}
        />
      ) : null}
      {presence && (
        <View
          role="img"
          aria-label={presence}
          style={[
            styles.dot,
            { right: edge, bottom: edge, borderColor: colors[behind] },
            presence === 'online' && { backgroundColor: colors.success },
          ]}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  disc: { flexShrink: 0, alignItems: 'center', justifyContent: 'center' },
  initials: { color: '#FFFFFF', fontWeight: '700' },
  dot: {
    position: 'absolute',
    width: dotSize,
    height: dotSize,
    borderWidth: 2,
    borderRadius: dotSize / 2,
    backgroundColor: '#6B7280',
  },
});
