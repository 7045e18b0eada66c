import { router } from 'expo-router';
import { useState } from 'react';

import { signOut } from '@/areas/account/signIn/signOut';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useAppStore } from '@/store/appStore';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { SettingRow } from '../SettingRow';
import type { Section } from '../sections';

export const profile: Section = {
  id: 'profile',
  title: 'Profile',
  note: 'Identity and personal information',
  icon: 'person-outline',
  tint: 'mint',
  Content: ProfileSection,
};

function ProfileSection() {
  const user = useAppStore((state) => state.user);
  const needsRecovery = useAppStore(
    (state) => state.onlineRecoveryRequired && state.networkAvailable,
  );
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
    <>
      <Card padded={false}>
        <ListRow
          inset
          title={user?.name || 'Without a name'}
          note={user?.phone}
          leading={<Avatar name={user?.name ?? ''} uri={user?.avatar} seed={user?.ovUserId} />}
        />
        <SettingRow
          separator
          icon="finger-print"
          tint="blue"
          label="Human Verification"
          value="Verify your identity or view your current status"
          onPress={() => router.push('/human-verification')}
        />
        {needsRecovery && (
          <SettingRow
            separator
            icon="shield-checkmark-outline"
            tint="sand"
            label="Restore online access"
            value="Verify your existing account"
            onPress={() => requestOnlineRecovery(true)}
          />
        )}
      </Card>
      <Button kind="danger" label="SIGN OUT" busy={isLeaving} onPress={askToSignOut} />
    </>
  );
}
