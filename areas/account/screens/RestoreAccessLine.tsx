/*
 * Renders a one-line warning that calls restoreAccess when pressed, and renders nothing while
 * access is intact. Its wording depends on the isOpenElsewhere flag in the app store, which swaps
 * the general invitation for the openElsewhere text.
 */
import { StyleSheet } from 'react-native';

import { useHasLostAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing, useColors } from '@/ui/theme';
import { openElsewhere, restoreAccess } from '../session/restoreAccess';

/** Shows once the session has ended, where people would wait for messages. Leads to the sign-in. */
export function RestoreAccessLine() {
  const colors = useColors();
  const isOpenElsewhere = useAppStore((state) => state.isOpenElsewhere);
  // This return has to stay below the hooks, useHasLostAccess included, because React needs the
  // same hooks to run on each render.
  if (!useHasLostAccess()) return null;
  return (
    <Touchable
      onPress={restoreAccess}
      style={[styles.line, { backgroundColor: colors.warningSoft }]}
    >
      <Icon name="alert-circle" size={18} color="warning" />
      <Text variant="label" numberOfLines={1} style={styles.text}>
        {isOpenElsewhere ? openElsewhere : 'Restore online access to chat'}
      </Text>
      <Icon name="chevron-forward" size={16} color="mutedText" />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.gutter,
  },
  text: { flex: 1 },
});
