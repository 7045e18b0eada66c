import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { signOut } from '@/areas/account/signIn/signOut';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useHasLostAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Screen } from '@/ui/Screen';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { darkColors, spacing, ThemeColors } from '@/ui/theme';

export function SettingsScreen() {
  const user = useAppStore((state) => state.user);
  const needsRecovery = useHasLostAccess();
  const requestOnlineRecovery = useAppStore((state) => state.requestOnlineRecovery);
  // Signing out may take a few seconds.
  const [isLeaving, setLeaving] = useState(false);
  const leave = () => {
    setLeaving(true);
    void signOut().finally(() => setLeaving(false));
  };
  const askToSignOut = () =>
    brovikAlertAlert('Sign Out', 'Are you sure you want to sign out?', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Sign Out', style: 'destructive', onPress: leave },
    ]);
  return (
    <ThemeColors value={darkColors}>
      <Screen aboveTabs style={styles.page}>
        <View>
          <Text variant="title">Settings</Text>
          <Text color="mutedText">Manage your Orvanta OS</Text>
        </View>
        <SectionLabel style={styles.section}>Account</SectionLabel>
        <Card style={styles.menu}>
          <ListRow
            inset
            title={user?.name || 'Without a name'}
            note={user?.phone}
            leading={<Avatar name={user?.name ?? ''} uri={user?.avatar} seed={user?.ovUserId} />}
          />
          <ListRow
            chevron
            inset
            separator
            title="Human Verification"
            note="Verify your identity or view your current status"
            leading={<IconTile icon="finger-print" tint="blue" size={44} />}
            onPress={() => router.push('/human-verification')}
          />
          {needsRecovery && (
            <ListRow
              chevron
              inset
              separator
              title="Restore online access"
              note="Verify your existing account"
              leading={<IconTile icon="shield-checkmark-outline" tint="sand" size={44} />}
              onPress={() => requestOnlineRecovery(true)}
            />
          )}
        </Card>
        <Button kind="danger" label="SIGN OUT" busy={isLeaving} onPress={askToSignOut} />
      </Screen>
    </ThemeColors>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, paddingTop: spacing.snug },
  section: { marginTop: spacing.snug },
  menu: {
    marginBottom: spacing.small,
    padding: 0,
    borderWidth: 1,
    borderColor: darkColors.border,
    backgroundColor: darkColors.bar,
    overflow: 'hidden',
  },
});
