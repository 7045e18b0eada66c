/*
 * Draws one person of the client book as a row: a registered business with its shop id and owner,
 * or a client with a phone number and a job count. The parent counts the jobs and handles the tap,
 * so the row keeps no state.
 */
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { files } from '@/platform/storage/files';
import { Avatar } from '@/ui/Avatar';
import { Badge } from '@/ui/Badge';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import {
  isColleague,
  isLinkedBusiness,
  isMeasured,
  type Person,
  shopIdOf,
} from '../../book/people';

interface PersonRowProps {
  person: Person;
  jobs: number;
  hasLine: boolean;
  onOpen: () => void;
}

/**
 * The linked business is tested first, so the later branches deal with book entries alone. A
 * measured VIP who has a clientUid and is no colleague gets ORVANTA CLIENT, VIP, MEASURED, in that
 * order. The row uses the labels as React keys, so no label may occur twice in one result.
 */
function badgesOf(person: Person): { label: string; tone?: 'accent' | 'warning' }[] {
  const vip = person.isVip ? [{ label: 'VIP', tone: 'warning' as const }] : [];
  if (isLinkedBusiness(person)) {
    return [{ label: 'B2B CONNECTED', tone: 'accent' }, ...vip, { label: 'BUSINESS COLLEAGUE' }];
  }
  const link = person.clientUid ? 'ORVANTA CLIENT' : 'MANUAL CLIENT';
  if (isColleague(person)) return [{ label: link }, ...vip, { label: 'COLLEAGUE' }];
  return [
    { label: link },
    ...vip,
    isMeasured(person) ? { label: 'MEASURED', tone: 'accent' } : { label: 'NOT MEASURED' },
  ];
}

export function PersonRow({ person, jobs, hasLine, onOpen }: PersonRowProps) {
  const name = person.fullName || 'Unnamed';
  // This one test switches the note, the avatar seed and the trailing text together. For a client
  // the count reads "1 job", but "0 jobs" and "2 jobs".
  const isLinked = isLinkedBusiness(person);
  return (
    <ListRow
      separator={hasLine}
      title={name}
      note={
        isLinked ? shopIdOf(person) || 'Registered T/B' : groupNumber(person.phone) || 'No phone'
      }
      leading={
        <Avatar
          name={name}
          uri={files.sourceOf(person.image)}
          seed={isLinked ? name : person.clientUid || person.id}
          size={48}
        />
      }
      trailing={
        <Text variant="caption" color="mutedText">
          {isLinked ? 'Registered T/B' : `${jobs} job${jobs === 1 ? '' : 's'}`}
        </Text>
      }
      onPress={onOpen}
    >
      {isLinked && person.ownerName !== '' && (
        <Text variant="caption" color="mutedText">
          Represented by {person.ownerName}
        </Text>
      )}
      <View style={styles.badges}>
        {badgesOf(person).map((badge) => (
          <Badge key={badge.label} {...badge} />
        ))}
      </View>
    </ListRow>
  );
}

const styles = StyleSheet.create({
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 4 },
});
