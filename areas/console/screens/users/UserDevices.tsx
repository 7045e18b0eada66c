/*
 * Shows a person's devices by class and lets staff revoke the active ones. Each class is matched
 * with a device from the records, and what was found decides the text, the badge and whether there
 * is a button. The list's status and the running action tasks are shared by all slots, so loading,
 * revoking or a failure changes every row at once. A failure adds one button below the slots that
 * refreshes the list.
 */
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import type { UserDevice } from '@/contract/userLookup';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { spacing } from '@/ui/theme';
import { actionTasks } from '../../runAction';
import { describeDevice, deviceClasses, deviceOfClass } from '../../users/userFacts';
import { revokeCommandCenterUserDevice, type UserRecords } from '../../users/userLookup';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';
import { FactRow } from './FactRow';

/**
 * Typed by the ids of deviceClasses, so a new id in that type needs an icon here before the code
 * compiles.
 */
const icons: Record<(typeof deviceClasses)[number]['id'], IconName> = {
  phone: 'phone-portrait-outline',
  tablet: 'tablet-portrait-outline',
  windows: 'logo-windows',
  linux: 'terminal-outline',
  macos: 'logo-apple',
  browser: 'globe-outline',
};

/**
 * No device at all is EMPTY, which is different from a device that is there but INACTIVE.
 */
const tagOf = (device?: UserDevice) =>
  !device ? 'EMPTY' : device.is_active ? 'ACTIVE' : 'INACTIVE';

/** Each class of devices has a slot, whether somebody uses it or not. */
export function UserDevices({ records }: { records: UserRecords }) {
  const page = useConsole();
  const list = records.devices;
  const { rows: devices, status, problem } = useStore(list.store);
  // Running actions are found by device id, so revoking one of these devices marks the whole block
  // as busy. The selector returns a boolean, which keeps other changes of the tasks from rendering
  // it again.
  const isRevoking = useStore(actionTasks.store, ({ busy }) =>
    devices.some(({ device_id: id }) => busy.includes(id)),
  );
  const isBusy = status === 'loading' || isRevoking;
  // Being busy comes first: while a refresh or a revocation runs, an earlier failure isn't shown.
  const hasFailed = !isBusy && status !== 'ready';
  return (
    <Block title="DEVICES">
      <Card padded={false}>
        {deviceClasses.map(({ id, label }, index) => {
          // Undefined for an empty slot, which describeDevice and tagOf both accept.
          const device = deviceOfClass(devices, id);
          const isActive = device?.is_active === true;
          // The button stands in place of the badge, so an active device shows ACTIVE only if it
          // can't be revoked. A device without an id gets no button either. Testing isActive first
          // also tells TypeScript that device is defined.
          const canRevoke = isActive && device.can_revoke && Boolean(device.device_id);
          // The first line says how the slot stands and is the one replaced while loading or after
          // a failure. The other lines stay, so details that are already known don't vanish during
          // a refresh.
          const [found = '', ...details] = describeDevice(device);
          const state = isBusy ? 'Loading device status...' : hasFailed ? problem : found;
          return (
            <FactRow
              key={id}
              icon={icons[id]}
              separator={index > 0}
              label={label}
              lines={[state, ...details]}
              deviceId={device?.device_id}
              isLive={isActive}
              trailing={
                !canRevoke && (
                  <Badge
                    label={isBusy || hasFailed ? '...' : tagOf(device)}
                    tone={isActive ? 'accent' : 'neutral'}
                  />
                )
              }
            >
              {canRevoke && (
                <Button
                  compact
                  kind="danger"
                  label="REVOKE / REPLACE"
                  accessibilityLabel={`Revoke this ${label.toLowerCase()}`}
                  busy={isBusy}
                  busyLabel="..."
                  onPress={() => void revokeCommandCenterUserDevice(page, records, device)}
                  style={styles.revoke}
                />
              )}
            </FactRow>
          );
        })}
        {hasFailed && (
          <Button compact kind="link" label="Try again" onPress={() => void list.refresh()} />
        )}
      </Card>
    </Block>
  );
}

/**
 * Without flex-start the button could stretch over the full width of the row.
 */
const styles = StyleSheet.create({
  revoke: { alignSelf: 'flex-start', marginVertical: spacing.small },
});
