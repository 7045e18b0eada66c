/*
 * Shows the signed-in user's status, roles and number of permissions in three rows of one card.
 */
import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { getUserPermissions, roleTitles } from '../../roles';
import { Block } from '../pieces/Block';

/**
 * All three values derive from the same user in the app store, so they change together. A missing
 * or empty status shows as "NONE". roleTitles and getUserPermissions are handed the user
 * unchecked, so both must cope with there being none.
 */
export function StaffStatus() {
  const user = useAppStore((state) => state.user);
  return (
    <Block title="STAFF STATUS">
      <Card padded={false}>
        <ListRow
          inset
          title="ADMIN STATUS"
          leading={<IconTile icon="shield-outline" />}
          trailing={
            <Text variant="label" color="success">
              {(user?.adminStatus || 'none').toUpperCase()}
            </Text>
          }
        />
        <ListRow
          inset
          separator
          title="ROLE"
          note={roleTitles(user)}
          leading={<IconTile icon="person-outline" />}
        />
        <ListRow
          inset
          separator
          title="PERMISSIONS"
          note={`${getUserPermissions(user).length} permissions active`}
          leading={<IconTile icon="lock-open-outline" />}
        />
      </Card>
    </Block>
  );
}
