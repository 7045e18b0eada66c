/*
 * Shows a bell with a count and opens the notifications tab when pressed. Count and colour both
 * come from the action items that aren't resolved, so resolving an item takes it out of both.
 */
import { StyleSheet, View } from 'react-native';

import { CountBadge } from '@/ui/CountBadge';
import { Icon } from '@/ui/Icon';
import { Touchable } from '@/ui/Touchable';
import { sizes } from '@/ui/theme';
import { pressTab } from '../../workspace/frame';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { isUrgent } from '../actionCenter';
import { useActionItems } from './useActionItems';

/** Opens the Action Center, and says how much there is new. */
export function ActionBell() {
  const workspace = useWorkspace();
  const open = useActionItems().filter(({ lifecycleStatus }) => lifecycleStatus !== 'resolved');
  const count = open.filter(({ lifecycleStatus }) => lifecycleStatus === 'new').length;
  // Looks at all open items, not just new ones: an urgent item that was already seen keeps the
  // bell in the urgent colour while the count is 0.
  const color = open.some(isUrgent) ? 'urgent' : 'accent';
  return (
    <Touchable
      accessibilityLabel={count ? `Action Center, ${count} new` : 'Action Center'}
      onPress={() => pressTab(workspace, 'notifications')}
      style={styles.bell}
    >
      <Icon name="notifications-outline" color={color} />
      <View style={styles.badge}>
        <CountBadge count={count} color={color} />
      </View>
    </Touchable>
  );
}

/**
 * The badge is placed absolutely, so it lies over the icon without shifting it.
 */
const styles = StyleSheet.create({
  bell: {
    width: sizes.touch,
    height: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sizes.touch / 2,
  },
  badge: { position: 'absolute', top: 3, right: 1 },
});
