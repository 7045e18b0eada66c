/*
 * Draws a shared location as a card with a pin on a few fixed streets, the same for every place.
 * The message's coordinates do not affect the drawing; only the link, passed in separately, leads
 * to the real spot when the card is pressed.
 */
import { StyleSheet, View, type ViewStyle } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { openLink } from '@/areas/richText/screens/LinkedText';
import { openMaps } from '@/platform/links/phoneApps';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { useColors } from '@/ui/theme';
import { Frame } from './Frame';

/** Where somebody is. Opens in the phone's maps. */
export function BubblePlace({ message, url }: { message: ChatMessage; url: string }) {
  const colors = useColors();
  return (
    <Frame
      message={message}
      label="Shared location. Tap to open in Maps"
      onPress={() => openLink(url, openMaps)}
      size={cardSize}
    >
      <View style={styles.map}>
        {streets.map((street, index) => (
          <View
            key={index}
            style={[styles.street, street, { backgroundColor: colors.bubbleInset }]}
          />
        ))}
        <Icon name="location" size={34} color="accent" />
      </View>
      <View style={styles.words}>
        <Text variant="label">Shared location</Text>
        <Text variant="caption" color="bubbleNote">
          Tap to open in Maps
        </Text>
      </View>
    </Frame>
  );
}

/**
 * Read only when a card is drawn, by which time the whole module has run, so it may stand below
 * its use.
 */
const cardSize = { width: 252, height: 188 };

/** Stand for a map, which would tell its maker who reads the message. */
const streets: ViewStyle[] = [
  { transform: [{ translateY: -30 }, { rotate: '-12deg' }] },
  { transform: [{ translateY: 38 }, { rotate: '-12deg' }] },
  { transform: [{ translateX: -58 }, { rotate: '74deg' }] },
  { transform: [{ translateX: 66 }, { rotate: '66deg' }] },
];

/**
 * Streets start from the middle of the map, where the centring puts them, and their transforms
 * shift and turn them from there. At 400 they are longer than the card's 252, so their ends stay
 * outside and get clipped.
 */
const styles = StyleSheet.create({
  map: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  street: { position: 'absolute', width: 400, height: 10 },
  words: { paddingHorizontal: 12, paddingVertical: 8 },
});
