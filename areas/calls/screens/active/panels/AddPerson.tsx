/*
 * Lists the contacts who can still be invited to the live call and invites the one that is
 * pressed. Contacts are loaded for the signed-in user, then filtered by availability and search
 * text on each render, so a person who joins drops out of the list. An invitation takes the number
 * hiding setting as it stands at the press, and the panel closes only if it succeeds.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { groupNumber } from '@/base/phoneCountries';
import { useAppStore } from '@/store/appStore';
import { useList } from '@/store/useList';
import { useTask } from '@/store/useTask';
import { Badge } from '@/ui/Badge';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { ListStatus } from '@/ui/ListStatus';
import { SearchField } from '@/ui/SearchField';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { inviteParticipant } from '../../../groupCalls/inviteParticipant';
import { callEngine } from '../../../phone/phoneEngine';
import { useCallEngine } from '../../useCallEngine';

interface AddPersonProps {
  /**
   * Owned by the parent, so the choice isn't lost with this panel.
   */
  hidesNumber: boolean;
  onHideNumber: (hidesNumber: boolean) => void;
  onClose: () => void;
}

/**
 * Applied after the search, so a contact beyond the first 40 can still be found by typing.
 */
const maxShown = 40;

/** Invites somebody into the live call. */
export function AddPerson({ hidesNumber, onHideNumber, onClose }: AddPersonProps) {
  const me = useAppStore(({ user }) => user?.ovUserId ?? '');
  const joined = useCallEngine((state) => state.callParticipants);
  const contacts = useList<LocalContact>({
    failure: 'Unable to load Orvanta contacts.',
    load: () => loadPhoneAuthoritativeContacts(me),
  });
  const [text, setText] = useState('');
  // Tells which row shows the spinner. It isn't cleared afterwards, because the spinner also needs
  // `isBusy`.
  const [invited, setInvited] = useState('');
  // One busy flag serves the whole list: while an invitation runs, all contact rows are disabled.
  const { isBusy, run } = useTask('The person could not be invited to this call.', {
    alertTitle: 'Unable to add person',
  });

  // The person is stored before the task starts, so that the spinner appears in the right row.
  // After a failure the panel stays open for another try.
  async function invite(person: LocalContact): Promise<void> {
    setInvited(person.ovUserId);
    const isDone = await run(() => inviteParticipant(callEngine, person, { roRa: hidesNumber }));
    if (isDone) onClose();
  }

  // Leaves out contacts without an id, the user, and people already in the call. Ids also serve as
  // row keys, so empty ones would collide.
  const isAvailable = ({ ovUserId }: LocalContact) =>
    ovUserId !== '' && ovUserId !== me && !joined.some(({ identity }) => identity === ovUserId);
  // Filters outside the selector on purpose. A selector that filtered would return a new array on
  // each read, which zustand takes for a change.
  const found = useStore(contacts.store, ({ rows }) => rows)
    .filter((one) => isAvailable(one) && fitsPerson(one, text))
    .slice(0, maxShown);
  return (
    <>
      <Text variant="note" color="mutedText">
        Invite someone into this live call
      </Text>
      <NumberHiding isOn={hidesNumber} onChange={onHideNumber} />
      <SearchField value={text} onChangeText={setText} placeholder="Search contacts" />
      <ListStatus
        list={contacts}
        shown={found.length}
        empty={{ icon: 'people-outline', title: 'No available Orvanta contacts' }}
      />
      {found.map((person) => (
        <ListRow
          key={person.ovUserId}
          inset
          title={person.name || 'Orvanta contact'}
          note={groupNumber(person.phone) || 'Orvanta'}
          disabled={isBusy}
          leading={<PersonAvatar name={person.name} uid={person.ovUserId} avatar={person.avatar} />}
          trailing={
            isBusy && invited === person.ovUserId ? (
              <Spinner />
            ) : (
              <Icon name="person-add" color="accent" />
            )
          }
          onPress={() => void invite(person)}
        />
      ))}
    </>
  );
}

const hidden =
  'Only you keep access to this invitee’s number. Other call participants see the name, not the number.';
const visible = 'The invitee’s number may be visible to conference participants.';

/**
 * The whole row acts as the switch. It holds no state and reports the opposite of the value it was
 * given.
 */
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
