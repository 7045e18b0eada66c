/*
 * Shows a grid of shortcuts to other tabs, drawn from one table. Where a tab should do more than
 * open, its entry carries a request, which is left in the inbox before the app navigates.
 */
import { type Href, useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';

import { type Inbox, inbox } from '@/navigation/inbox';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, radii, spacing, useColors } from '@/ui/theme';

interface QuickAction {
  label: string;
  icon: IconName;
  color: keyof Colors;
  route: Href;
  /** What the opened screen should do. */
  request?: Partial<Inbox>;
}

/**
 * Labels serve as React keys too, so they must differ. Routes may repeat: the last two open the
 * same tab and are told apart there by their requests alone.
 */
const actions: QuickAction[] = [
  { label: 'Open Chats', icon: 'chatbubbles-outline', color: 'accent', route: '/(tabs)/comms' },
  {
    label: 'Manage Contacts',
    icon: 'people-outline',
    color: 'accent',
    route: '/(tabs)/comms',
    request: { pendingOpenContacts: true },
  },
  {
    label: 'Open Brovik Manager',
    icon: 'cut-outline',
    color: 'services',
    route: '/(tabs)/services',
    request: { pendingShowModules: true },
  },
  {
    label: 'Open Cofra',
    icon: 'wallet-outline',
    color: 'wallet',
    route: '/(tabs)/services',
    request: { pendingOpenCofra: true },
  },
];

export function QuickActions() {
  const router = useRouter();
  const colors = useColors();
  return (
    <View style={styles.actions}>
      {actions.map(({ label, icon, color, route, request }) => (
        <Touchable
          key={label}
          onPress={() => {
            // Left before the navigation, so that the opened screen can already find it. "Open
            // Chats" has no request and leaves nothing.
            if (request) inbox.leave(request);
            router.push(route);
          }}
          style={[styles.action, { backgroundColor: colors.surface }]}
        >
          <Icon name={icon} color={color} />
          <Text variant="strong" style={styles.label}>
            {label}
          </Text>
        </Touchable>
      ))}
    </View>
  );
}

/**
 * With a basis of 45% two actions fit in a row and a third wraps. Growing then fills the rest of
 * the width.
 */
const styles = StyleSheet.create({
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  action: {
    flexBasis: '45%',
    flexGrow: 1,
    justifyContent: 'space-between',
    gap: spacing.medium,
    minHeight: 100,
    padding: spacing.medium,
    borderRadius: radii.large,
  },
  label: { fontSize: 15, lineHeight: 20 },
});
