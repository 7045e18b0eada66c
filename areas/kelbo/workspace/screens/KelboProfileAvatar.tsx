/*
 * Shows the signed-in person's portrait in a round badge, or their initials where there is none.
 * The hook looks the picture up at once, after each avatar update and at an interval, and keeps it
 * together with its owner. A picture that fails to load is dropped, which brings the initials back
 * until a later lookup.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import {
  getProfileIdentityMetadata,
  subscribeToUserAvatarUpdates,
} from '@/areas/account/profiles/usersRepository';
import { latestOnly } from '@/base/async';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { useAppStore } from '@/store/appStore';
import { Text } from '@/ui/Text';
import { useColors } from '@/ui/theme';
import { initials } from './kit';

const refreshInterval = 60_000;

/** Keeps the person's picture up to date. "" without one. */
function useOwnPortrait(userId: string) {
  // The owner is kept with the address, so that after a change of user the former person's picture
  // isn't shown while the new lookup runs.
  const [portrait, setPortrait] = useState({ owner: '', url: '' });
  useEffect(() => {
    if (!userId) return undefined;
    const begin = latestOnly();
    async function refresh() {
      const isCurrent = begin();
      // A failed lookup counts as no picture: the address becomes "" and the initials appear.
      const found = await getProfileIdentityMetadata([userId]).catch(() => []);
      const url = found.find(({ ovUserId }) => ovUserId === userId)?.photo_url.trim() ?? '';
      const isSafe = /^https:\/\//i.test(url);
      if (isCurrent()) setPortrait({ owner: userId, url: isSafe ? url : '' });
    }
    void refresh();
    const ends = [
      subscribeToUserAvatarUpdates([userId], refresh),
      repeatInForeground(refresh, refreshInterval),
    ];
    return () => {
      // Begins a turn that nobody uses, so that a lookup still under way is no longer the latest
      // and can't set its result.
      begin();
      for (const end of ends) end();
    };
  }, [userId]);
  return {
    url: portrait.owner === userId ? portrait.url : '',
    drop: () => setPortrait({ owner: userId, url: '' }),
  };
}

export function KelboProfileAvatar() {
  const colors = useColors();
  const userId = useAppStore(({ user }) => user?.ovUserId?.trim() ?? '');
  const name = useAppStore(({ user }) => user?.name?.trim() ?? '');
  const { url, drop } = useOwnPortrait(userId);
  return (
    <View
      role="img"
      aria-label={url ? 'Approved profile portrait' : 'Profile initials'}
      style={[styles.badge, { borderColor: colors.accent }]}
    >
      {url ? (
        <Image source={url} contentFit="cover" onError={drop} style={styles.picture} />
      ) : (
        <Text variant="caption" color="accent" allowFontScaling={false} style={styles.initials}>
          {name ? initials(name) : '?'}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 36,
    height: 36,
    borderWidth: 1,
    borderRadius: 18,
    overflow: 'hidden',
  },
  picture: { width: '100%', height: '100%' },
  initials: { fontWeight: '700' },
});
