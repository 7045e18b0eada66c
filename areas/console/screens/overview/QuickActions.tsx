import { StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { Badge } from '@/ui/Badge';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { isSuperAdmin } from '../../consoleAccess';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';

interface QuickAction {
  label: string;
  icon: IconName;
  /** Where to find it. Without it, it's still to come. */
  message?: string;
  onlyChiefs?: boolean;
}

const actions: QuickAction[] = [
  { label: 'Users', icon: 'people-outline', message: 'User search is shown below' },
  {
    label: 'Review Login Requests',
    icon: 'key-outline',
    message: 'Login requests are shown below',
  },
  { label: 'Withdrawal Queue', icon: 'wallet-outline', message: 'Withdrawal queue is shown below' },
  {
    label: 'Verification Queue',
    icon: 'shield-checkmark-outline',
    message: 'Verification queue is shown below',
  },
  {
    label: 'T/B Catalog Media Policy',
    icon: 'images-outline',
    message: 'T/B Catalog Media Policy is shown below',
    onlyChiefs: true,
  },
  { label: 'Support Queue', icon: 'help-buoy-outline' },
  { label: 'Audit Logs', icon: 'reader-outline' },
];

export function QuickActions() {
  const { showMsg } = useConsole();
  const isChief = useAppStore(({ user }) => isSuperAdmin(user));
  return (
    <Block title="QUICK ACTIONS">
      <Card padded={false}>
        {actions.map(({ label, icon, message, onlyChiefs }, index) => {
          const isOpen = message !== undefined && (!onlyChiefs || isChief);
          return (
            <View key={label} style={!isOpen && styles.dimmed}>
              <ListRow
                inset
                separator={index > 0}
                title={label}
                note={isOpen ? 'Available now' : 'Coming in next console layer'}
                leading={<IconTile icon={icon} />}
                trailing={
                  <Badge label={isOpen ? 'OPEN' : 'SOON'} tone={isOpen ? 'accent' : 'neutral'} />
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
