/*
 * Draws a card naming who created the group and when, both read from the loaded group info.
 * Without that info the name falls back to "Group Owner" and the date is left out.
 */
import { formatMoment } from '@/base/dates';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { useGroup } from './groupContext';
import { Heading } from './Heading';

/** Who made the group, and when. */
export function Creation() {
  const info = useGroup((state) => state.groupInfo);
  return (
    <Card>
      <Heading
        title="Creation information"
        note={`Created by ${info?.creator_display_name || 'Group Owner'}`}
      />
      {Boolean(info?.created_at) && (
        <Text variant="note" color="mutedText">
          {formatMoment(info?.created_at)}
        </Text>
      )}
    </Card>
  );
}
