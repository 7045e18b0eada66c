/*
 * Offers a card for restoring access, and renders nothing while useHasLostAccess is false. Being
 * open elsewhere changes only the text below the label; a tap calls restoreAccess either way.
 */
import { openElsewhere, restoreAccess } from '@/areas/account/session/restoreAccess';
import { useHasLostAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { SettingRow } from './SettingRow';

/** Shows once the session has ended, for example by signing in on another phone. */
export function RestoreAccess() {
  const needsRecovery = useHasLostAccess();
  const isOpenElsewhere = useAppStore((state) => state.isOpenElsewhere);
  // Stays below both hooks, because React needs the same hooks in each render.
  if (!needsRecovery) return null;
  return (
    <Card padded={false}>
      <SettingRow
        icon="shield-checkmark-outline"
        tint="sand"
        label="Restore online access"
        value={isOpenElsewhere ? openElsewhere : 'Verify your existing account'}
        onPress={restoreAccess}
      />
    </Card>
  );
}
