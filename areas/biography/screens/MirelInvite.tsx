/*
 * Invites contacts to confirm one claim of the owner's story. The claim's id, statement and count
 * of confirmations arrive as route parameters, while the contacts are read for the signed-in
 * owner. The list is narrowed by the search text on each render, and every row offers an
 * invitation. One task set is shared by all rows, so a running invitation disables the buttons of
 * the others too.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { PersonAvatar } from '@/areas/people/screens/person/PersonAvatar';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { numberOf } from '@/base/fields';
import { soughtConfirmations } from '@/contract/biography/records';
import { useLeave } from '@/navigation/useLeave';
import { useAppStore } from '@/store/appStore';
import { createTasks } from '@/store/tasks';
import { useList } from '@/store/useList';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { LoadedList } from '@/ui/LoadedList';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { createMirelAttestationInvitation } from '../service';

/**
 * The id is always a copy of ovUserId, set when the contacts are loaded, and it is what an
 * invitation is addressed to.
 */
type Candidate = LocalContact & { id: string };

/**
 * Takes the search once and returns a test for each contact, so the search text is lowercased only
 * once per filtering. 'ANN' finds 'Joanna', and digits find a phone number as long as they are
 * written the way it is stored. An empty search lets every contact through.
 */
const matches = (search: string) => {
  const wanted = search.toLowerCase();
  return ({ name, phone }: LocalContact) => `${name} ${phone}`.toLowerCase().includes(wanted);
};

/** Asks contacts to confirm a claim. */
export function MirelInvite() {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // Another account gets a fresh component, so contacts, search and a running invitation of the
  // previous owner do not stay on the screen.
  return <Candidates key={owner} owner={owner} />;
}

function Candidates({ owner }: { owner: string }) {
  const leave = useLeave();
  const { claimId = '' } = useLocalSearchParams<{ claimId?: string }>();
  const [search, setSearch] = useState('');
  // The function itself is passed, so React calls it once on mount. The task set has to survive
  // renders for isBusy to mean anything.
  const [tasks] = useState(createTasks);
  const { isBusy } = useTaskOf(tasks);
  // Keeps its value after the task has ended, so it tells something only together with isBusy.
  const [invited, setInvited] = useState('');
  const contacts = useList<Candidate>({
    failure: 'Your contacts could not be read.',
    // Contacts without an ovUserId are dropped before the id is set, since an invitation could not
    // be addressed to them and their rows would share an empty id.
    load: async () =>
      (await loadPhoneAuthoritativeContacts(owner))
        .filter(({ ovUserId }) => ovUserId)
        .map((contact) => ({ ...contact, id: contact.ovUserId })),
  });
  // Filters what has been loaded already; typing does not read the contacts again.
  const rows = useStore(contacts.store, (state) => state.rows).filter(matches(search));

  // The id is stored before the task starts, so that 'Sending…' appears on the pressed row while
  // the rest keep 'Invite' and are merely disabled.
  const invite = ({ id, name }: Candidate) => {
    setInvited(id);
    const options = {
      failure: 'The invitation could not be sent.',
      alertTitle: 'Could not invite',
    };
    return tasks.run(options, async () => {
      // The success alert waits for this request. If it throws, the task reports the failure with
      // the texts above.
      await createMirelAttestationInvitation(claimId, id);
      const message = `${name} can now confirm this part of your professional story.`;
      brovikAlertAlert('Invitation sent', message);
    });
  };

  return (
    <Screen
      scrolls={false}
      header={<ScreenHeader title="Who knows this part of your story?" onBack={leave} />}
    >
      <LoadedList
        list={contacts}
        rows={rows}
        header={<ClaimHeader search={search} onSearch={setSearch} />}
        empty={{
          icon: 'people-outline',
          title: 'No matching Orvanta contacts are available on this phone.',
        }}
      >
        {(contact, index) => (
          <ListRow
            title={contact.name}
            note="Orvanta contact"
            separator={index > 0}
            leading={
              <PersonAvatar
                name={contact.name || '?'}
                uid={contact.ovUserId}
                avatar={contact.avatar}
              />
            }
            trailing={
              <Button
                compact
                kind="quiet"
                label={isBusy && invited === contact.id ? 'Sending…' : 'Invite'}
                accessibilityLabel={`Invite ${contact.name}`}
                disabled={isBusy}
                onPress={() => void invite(contact)}
              />
            }
          />
        )}
      </LoadedList>
    </Screen>
  );
}

/**
 * The search text belongs to the parent, because the rows are filtered there while the field sits
 * in this header.
 */
interface ClaimHeaderProps {
  search: string;
  onSearch: (text: string) => void;
}

function ClaimHeader({ search, onSearch }: ClaimHeaderProps) {
  // The default covers a missing statement only; an empty one would be shown as it is.
  const { statement = 'This professional claim', count } = useLocalSearchParams<{
    statement?: string;
    count?: string;
  }>();
  // Route parameters are text, so the count is made a number first. It is capped at the number
  // sought: if three were sought, a count of 5 would read 3 of 3 with three filled dots, and a
  // count of 1 would fill the first dot and leave two as outlines.
  const confirmed = Math.min(soughtConfirmations, numberOf(count));
  return (
    <View style={styles.header}>
      <Text color="softText">
        People who studied, worked or practised with you can help establish this as part of your
        professional record.
      </Text>
      <Card style={styles.claim}>
        <SectionLabel>Claim</SectionLabel>
        <Text variant="strong">{statement}</Text>
        <View style={styles.progress}>
          {Array.from({ length: soughtConfirmations }, (_dot, index) => (
            <Icon
              key={index}
              name={index < confirmed ? 'ellipse' : 'ellipse-outline'}
              size={12}
              color={index < confirmed ? 'accent' : 'mutedText'}
            />
          ))}
          <Text variant="note" color="mutedText">
            {confirmed} of {soughtConfirmations} confirmations
          </Text>
        </View>
      </Card>
      <SectionLabel>Invite people from your contacts</SectionLabel>
      <SearchField value={search} onChangeText={onSearch} placeholder="Search your contacts" />
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    gap: spacing.medium,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.small,
  },
  claim: { gap: spacing.small },
  progress: { flexDirection: 'row', alignItems: 'center', gap: 6 },
});
