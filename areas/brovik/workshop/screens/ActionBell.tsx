import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { sizes, useColors } from '@/ui/theme';
import { pressTab } from '../../workspace/frame';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { isUrgent } from '../actionCenter';
import { useActionItems } from './useActionItems';

/** Opens the Action Center, and says how much there is new. */
export function ActionBell() {
  const workspace = useWorkspace();
  const colors = useColors();
  const open = useActionItems().filter(({ lifecycleStatus }) => lifecycleStatus !== 'resolved');
  const count = open.filter(({ lifecycleStatus }) => lifecycleStatus === 'new').length;
  const color = open.some(isUrgent) ? 'urgent' : 'accent';
  return (
    <Touchable
      accessibilityLabel={count ? `Action Center, ${count} new` : 'Action Center'}
      onPress={() => pressTab(workspace, 'notifications')}
      style={styles.bell}
    >
      <Icon name="notifications-outline" color={color} />
      {count > 0 && (
        <View style={[styles.badge, { backgroundColor: colors[color] }]}>
          <Text variant="caption" color="background" maxFontSizeMultiplier={1} style={styles.count}>
            {count > 99 ? '99+' : count}
          </Text>
        </View>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  bell: {
    width: sizes.touch,
    height: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sizes.touch / 2,
  },
  badge: {
    position: 'absolute',
    top: 4,
    right: 2,
    minWidth: 18,
    height: 18,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
  },
  count: { fontSize: 11, fontWeight: '700' },
});
