import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { SettingRow } from './SettingRow';

/** Shows once the session has ended, for example by signing in on another phone. */
export function RestoreAccess() {
  const needsRecovery = useAppStore(
    (state) => state.onlineRecoveryRequired && state.networkAvailable,
  );
  const requestOnlineRecovery = useAppStore((state) => state.requestOnlineRecovery);
  if (!needsRecovery) return null;
  return (
    <Card padded={false}>
      <SettingRow
        icon="shield-checkmark-outline"
        tint="sand"
        label="Restore online access"
        value="Verify your existing account"
        onPress={() => requestOnlineRecovery(true)}
      />
    </Card>
  );
}
