/*
 * Draws one wallet movement as a list row. Its kind and the sign of its amount decide the tile,
 * the colour and the plus sign. If waitingNote gives a text, that text takes the place of the time
 * and turns the line below into a warning.
 */
import type { ComponentProps } from 'react';

import { formatRecent } from '@/base/dates';
import { formatMoney, minorUnits } from '@/base/money';
import type { WalletMovement } from '@/contract/wallet';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { titleOf, waitingNote } from '../movementWords';

type Tile = Pick<ComponentProps<typeof IconTile>, 'icon' | 'tint'>;

const incoming: Tile = { icon: 'arrow-down', tint: 'sage' };
const outgoing: Tile = { icon: 'arrow-up', tint: 'slate' };
const payment: Tile = { icon: 'cut-outline', tint: 'mauve' };

interface MovementRowProps {
  movement: WalletMovement;
  separator: boolean;
  /** The present one. */
  hour: number;
  /** What the money was for. */
  onPress?: () => void;
}

export function MovementRow({ movement, separator, hour, onPress }: MovementRowProps) {
  const { kind, amount, at, note, title } = movement;
  const waiting = waitingNote(movement);
  // Empty parts are dropped, so the colon stands only between two texts. With neither the result
  // is '' and the line is left out.
  const reason = [waiting, note].filter(Boolean).join(': ');
  const isIncoming = amount > 0;
  // The kind goes before the sign: a 'pay' movement keeps its own tile whatever its amount is.
  // Zero counts as outgoing.
  const tile = kind === 'pay' ? payment : isIncoming ? incoming : outgoing;
  return (
    <ListRow
      separator={separator}
      leading={<IconTile {...tile} />}
      title={titleOf(movement)}
      note={waiting ? undefined : formatRecent(Date.parse(at), hour)}
      onPress={onPress}
      trailing={
        <Text variant="strong" color={isIncoming ? 'success' : 'text'}>
          {(isIncoming ? '+' : '') + formatMoney(minorUnits(amount))}
        </Text>
      }
    >
      {title !== '' && (
        <Text variant="note" color="mutedText" numberOfLines={1}>
          {title}
        </Text>
      )}
      {reason !== '' && (
        <Text variant="note" color={waiting ? 'warning' : 'mutedText'} numberOfLines={4}>
          {reason}
        </Text>
      )}
    </ListRow>
  );
}
