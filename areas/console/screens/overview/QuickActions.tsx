/*
 * Lists shortcuts to the console's parts and marks each as open, closed to the user's role, or
 * still to come. The state of a row follows from two optional fields of its action and the roles
 * of the user in the app store. Pressing an open row only shows its message; it doesn't navigate
 * or scroll.
 */
import { StyleSheet, View } from 'react-native';

import { type AdminRole, deskDeciders, deskReaders } from '@/contract/staffRoles';
import { useAppStore } from '@/store/appStore';
import { Badge } from '@/ui/Badge';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { hasRole } from '../../roles';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';

interface QuickAction {
  label: string;
  icon: IconName;
  /** Where to find it. Without it, it's still to come. */
  message?: string;
  /** Without them, all staff may. */
  roles?: readonly AdminRole[];
}

/**
 * Adding a message is what turns a row from "SOON" to usable, so it belongs here only once the
 * part exists. Labels are the React keys and must differ.
 */
const actions: QuickAction[] = [
  {
    label: 'Users',
    icon: 'people-outline',
    message: 'User search is shown below',
    roles: deskReaders.people,
  },
  {
    label: 'Review Login Requests',
    icon: 'key-outline',
    message: 'Login requests are shown below',
  },
  {
    label: 'Withdrawal Queue',
    icon: 'wallet-outline',
    message: 'Withdrawal queue is shown below',
    roles: deskReaders.withdrawals,
  },
  {
    label: 'Verification Queue',
    icon: 'shield-checkmark-outline',
    message: 'Verification queue is shown below',
    roles: deskReaders.verifications,
  },
  {
    label: 'T/B Catalog Media Policy',
    icon: 'images-outline',
    message: 'T/B Catalog Media Policy is shown below',
    roles: deskDeciders.catalogs,
  },
  { label: 'Support Queue', icon: 'help-buoy-outline' },
  { label: 'Audit Logs', icon: 'reader-outline' },
];

export function QuickActions() {
  const { showMsg } = useConsole();
  const user = useAppStore((state) => state.user);
  return (
    <Block title="QUICK ACTIONS">
      <Card padded={false}>
        {actions.map(({ label, icon, message, roles }, index) => {
          const isThere = message !== undefined;
          // A missing message outweighs the roles. "Support Queue" has none and shows "SOON" to
          // everybody, "Review Login Requests" has no roles and is open to all, and "Users" shows
          // "CLOSED" to those outside deskReaders.people.
          const isOpen = isThere && (!roles || hasRole(user, roles));
          // Rows that aren't open stay in the list, dimmed and without a press handler, so the
          // user can still read why.
          return (
            <View key={label} style={!isOpen && styles.dimmed}>
              <ListRow
                inset
                separator={index > 0}
                title={label}
                note={
                  isOpen
                    ? 'Available now'
                    : isThere
                      ? 'Not for your role'
                      : 'Coming in next console layer'
                }
                leading={<IconTile icon={icon} />}
                trailing={
                  <Badge
                    label={isOpen ? 'OPEN' : isThere ? 'CLOSED' : 'SOON'}
                    tone={isOpen ? 'accent' : 'neutral'}
                  />
                }
                onPress={isOpen ? () => showMsg(message) : undefined}
              />
            </View>
          );
        })}
      </Card>
    </Block>
  );
}

const styles = StyleSheet.create({ dimmed: { opacity: 0.45 } });
