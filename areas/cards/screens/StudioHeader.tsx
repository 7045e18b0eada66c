/*
 * Draws the bar at the top of the studio with its title and a way back to the settings tab. Going
 * back starts `leaveStudio` for the signed-in owner and navigates straight away.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { sizes, spacing } from '@/ui/theme';
import { leaveStudio } from '../studio/library';

export function StudioHeader() {
  const router = useRouter();
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  function goBack() {
    // Not awaited, so the screen changes at once however long leaving takes.
    void leaveStudio({ owner });
    // Goes back to a settings screen that is already open instead of stacking a second one on top.
    // The parameter travels with the route.
    router.dismissTo({ pathname: '/(tabs)/settings', params: { bcgReturn: 'profile' } });
  }
  return (
    <View style={styles.header}>
      <IconButton
        icon="arrow-back"
        label="Back to Profile"
        hint="Return to Orvanta Profile without deleting or changing saved Business Cards"
        color="text"
        onPress={goBack}
        style={styles.back}
      />
      <View style={styles.words}>
        <Text variant="heading">
          BCG{' '}
          <Text variant="heading" color="accent" accessibilityRole="none">
            Studio
          </Text>
        </Text>
        <Text variant="caption" color="mutedText">
          ORVANTA OS · Business Card Generator
        </Text>
      </View>
    </View>
  );
}

/**
 * The negative margin takes back part of the header's left padding, which moves the arrow towards
 * the edge.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.header,
    paddingVertical: spacing.tiny,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
  },
  back: { marginLeft: -spacing.snug, marginRight: spacing.tiny },
  words: { flex: 1 },
});
