/*
 * Lists the participants that the engine derives from its state, each with a number or a
 * substitute text. Anyone whose status isn't 'joined' is marked as ringing.
 */
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { groupNumber } from '@/base/phoneCountries';
import { Badge } from '@/ui/Badge';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import type { CallParticipant } from '../../../engine/callEngine.types';
import { participantsOf } from '../../../engine/participants/participants';
import { useCallEngine } from '../../useCallEngine';

/** The other people in a call, and those whom it is ringing. */
export function CallPeople() {
  const people = participantsOf(useCallEngine((state) => state));
  // Leaves out the heading too when there is nobody to list.
  if (!people.length) return null;
  return (
    <>
      <SectionLabel>Conference participants</SectionLabel>
      {people.map((person) => (
        <ListRow
          key={person.ovUserId}
          inset
          title={person.name || 'Participant'}
          note={`${numberOf(person)}${person.status === 'joined' ? '' : ' · Ringing...'}`}
          leading={<PersonAvatar name={person.name} uid={person.ovUserId} size={36} />}
          trailing={person.isNumberHidden && <Badge label="RoRa" tone="accent" icon="eye-off" />}
        />
      ))}
    </>
  );
}

/**
 * A number that is present is shown even if `isNumberHidden` is set, and the badge still marks the
 * person. The flag only chooses the substitute text when `groupNumber` gives an empty result.
 */
const numberOf = ({ phone, isNumberHidden }: CallParticipant): string =>
  groupNumber(phone) || (isNumberHidden ? 'Number hidden · RoRa' : 'Orvanta participant');
