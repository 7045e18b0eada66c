/*
 * Draws one contact in the list. While the relationship stands, the row shows a picture with a
 * presence dot and, if there is one, the label from `partedLabel`; once it has ended, a plain
 * picture and the text of the ending. Whether presence is wanted depends on the row's own place in
 * the shared store.
 */
import { memo } from 'react';
import { type StoreApi, useStore } from 'zustand';

import { groupNumber } from '@/base/phoneCountries';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import type { LocalContact } from '../../contacts/localContacts';
import { partedLabel } from '../../presence/contactPresence';
import type { LocalRelationshipState } from '../../storedKeys';
import { endedText } from '../endedRelationship';
import { PersonAvatar } from '../person/PersonAvatar';
import { PresentAvatar, useSeenPresence } from '../person/PresentAvatar';

interface ContactRowProps {
  contact: LocalContact;
  /** Set if the relationship has ended: then no presence shows. */
  ended?: LocalRelationshipState;
  /** A line above: for every row but the first. */
  separator: boolean;
  place: number;
  /** The places that are in view. */
  inView: StoreApi<ReadonlySet<number>>;
  onPress: (contact: LocalContact) => void;
}

export const ContactRow = memo(function ContactRow({
  contact,
  ended,
  separator,
  place,
  inView,
  onPress,
}: ContactRowProps) {
  // Selects a boolean, so a row is redrawn only if its own answer changes: when the places go from
  // 0, 1, 2 to 1, 2, 3, rows 1 and 2 stay as they are.
  const isInView = useStore(inView, (places) => places.has(place));
  // A hook can't be skipped, so an ended relationship passes an empty id instead.
  const parted = partedLabel(useSeenPresence(ended ? '' : contact.ovUserId, isInView));
  const person = {
    name: contact.name,
    uid: contact.ovUserId,
    avatar: contact.avatar,
    size: 46,
  };
  return (
    <ListRow
      chevron
      title={contact.name}
      note={groupNumber(contact.phone)}
      leading={
        ended ? <PersonAvatar {...person} /> : <PresentAvatar isInView={isInView} {...person} />
      }
      separator={separator}
      onPress={() => onPress(contact)}
    >
      {ended && (
        <Text variant="caption" color="warning" numberOfLines={1}>
          {endedText(ended)}
        </Text>
      )}
      {parted !== '' && (
        <Text variant="caption" color="mutedText" numberOfLines={1}>
          {parted}
        </Text>
      )}
    </ListRow>
  );
});
