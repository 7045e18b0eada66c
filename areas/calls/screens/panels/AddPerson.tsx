/*
 * Lists the contacts who can still be invited into the running call and invites the one that is
 * pressed. The contacts load once for the signed-in user, then each render narrows them by who has
 * joined and by the search text. A successful invitation closes the panel, and so does a failure
 * to load the contacts, whereas a failed invitation keeps it open for another try.
 */
import { useEffect, useEffectEvent, useState } from 'react';

import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { reasonOf } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { Badge } from '@/ui/Badge';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { LoadingState } from '@/ui/LoadingState';
import { SearchField } from '@/ui/SearchField';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { inviteParticipant } from '../../groupCalls/inviteParticipant';
import { callEngine } from '../../phone/phoneEngine';
import { useCallEngine } from '../useCallEngine';

/**
 * The parent owns the number hiding choice, so the panel only shows it, asks for a change and
 * sends its present value with an invitation.
 */
interface AddPersonProps {
  hidesNumber: boolean;
  onHideNumber: (hidesNumber: boolean) => void;
  onClose: () => void;
}

/**
 * Limits how many rows are rendered at once, as they aren't in a virtualised list.
 */
const maxShown = 40;

/** Invites somebody into the live call. */
export function AddPerson({ hidesNumber, onHideNumber, onClose }: AddPersonProps) {
  const me = useAppStore(({ user }) => user?.ovUserId ?? '');
  const joined = useCallEngine((state) => state.callParticipants);
  const contacts = useContacts(me, onClose);
  const [text, setText] = useState('');
  // Holds the id of the person being invited, or '' when nobody is. Any other value disables all
  // rows, so a second invitation can't be started by pressing a row meanwhile.
  const [inviting, setInviting] = useState('');

  async function invite(person: LocalContact): Promise<void> {
    setInviting(person.ovUserId);
    try {
      await inviteParticipant(callEngine, person, { roRa: hidesNumber });
      onClose();
    } catch (error) {
      const fallback = 'The person could not be invited to this call.';
      brovikAlertAlert('Unable to add person', reasonOf(error) || fallback);
    }
    // Runs after a failure too, since the catch doesn't rethrow. Without it the rows would stay
    // disabled and the spinner would go on.
    setInviting('');
  }

  // Contacts without an id can't be invited, and their '' would also collide with the idle value
  // of inviting.
  const isAvailable = ({ ovUserId }: LocalContact) =>
    ovUserId !== '' && ovUserId !== me && !joined.some(({ identity }) => identity === ovUserId);
  // Stays undefined while the contacts are null, which shows the loading state, while an empty
  // array shows the empty one. The cut comes after the filter, so a search also finds somebody who
  // is 41st or later in the whole list.
  const found = contacts
    ?.filter((one) => isAvailable(one) && fitsPerson(one, text))
    .slice(0, maxShown);
  return (
    <>
      <Text variant="note" color="mutedText">
        Invite someone into this live call
      </Text>
      <NumberHiding isOn={hidesNumber} onChange={onHideNumber} />
      <SearchField value={text} onChangeText={setText} placeholder="Search contacts" />
      {!found && <LoadingState label="Loading contacts" />}
      {found?.length === 0 && (
        <EmptyState icon="people-outline" title="No available Orvanta contacts" />
      )}
      {found?.map((person) => (
        <ListRow
          key={person.ovUserId}
          inset
          title={person.name || 'Orvanta contact'}
          note={person.phone || 'Orvanta'}
          disabled={inviting !== ''}
          leading={<PersonAvatar name={person.name} uid={person.ovUserId} avatar={person.avatar} />}
          trailing={
            inviting === person.ovUserId ? <Spinner /> : <Icon name="person-add" color="accent" />
          }
          onPress={() => void invite(person)}
        />
      ))}
    </>
  );
}

/** Null while they are loading. */
function useContacts(me: string, onFail: () => void): LocalContact[] | null {
  const [contacts, setContacts] = useState<LocalContact[] | null>(null);
  // As an effect event it calls the latest onFail without being a dependency, so a parent that
  // passes a new function at each render doesn't cause another load.
  const fail = useEffectEvent((error: unknown) => {
    brovikAlertAlert('Add person', reasonOf(error) || 'Unable to load Orvanta contacts.');
    onFail();
  });
  useEffect(() => {
    loadPhoneAuthoritativeContacts(me).then(setContacts, fail);
  }, [me]);
  return contacts;
}

const hidden =
  'Only you keep access to this invitee’s number. Other call participants see the name, not the number.';
const visible = 'The invitee’s number may be visible to conference participants.';

const NumberHiding = ({ isOn, onChange }: { isOn: boolean; onChange: (isOn: boolean) => void }) => (
  <ListRow
    inset
    accessibilityRole="switch"
    aria-checked={isOn}
    title={`RoRa ${isOn ? 'ON' : 'OFF'} · Number Hiding`}
    note={isOn ? hidden : visible}
    color={isOn ? 'accent' : 'text'}
    leading={<Icon name={isOn ? 'eye-off' : 'eye'} color={isOn ? 'accent' : 'text'} />}
    trailing={<Badge label={isOn ? 'HIDDEN' : 'VISIBLE'} tone={isOn ? 'accent' : 'neutral'} />}
    onPress={() => onChange(!isOn)}
  />
);
