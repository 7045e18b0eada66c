/*
 * Lets the person choose contacts and invite them to the open group, with one expiry for all. The
 * contacts are filtered against the members and invitations in the group's store, so the list
 * follows changes there. Sending runs as a task: the page closes if it succeeds, and otherwise
 * stays open with the problem shown above the list.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Page } from '@/areas/people/screens/Page';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { canBeAdded, inviteMembers } from '../../info/addMembers';
import { usualExpiry } from '../../invitations/expiry';
import { ExpiryPicker } from '../people/ExpiryPicker';
import { PeoplePicker } from '../people/PeoplePicker';
import { useInvitable } from '../people/useInvitable';
import { useGroup, useOpenGroup } from './groupContext';

export function AddMembersPage({ onClose }: { onClose: () => void }) {
  const group = useOpenGroup();
  // May be absent rather than empty. `candidates` is then null, which the picker receives instead
  // of an empty list.
  const contacts = useInvitable(group.me);
  const groupMembers = useGroup((state) => state.groupMembers);
  const groupInvitations = useGroup((state) => state.groupInvitations);
  // Ids in the order of choosing. The array is replaced, not changed in place, so that React and
  // the memo below notice it.
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [expiry, setExpiry] = useState(usualExpiry);
  const { isBusy, problem, run } = useTask('Could not send these invitations.');

  // Whoever is chosen stays visible after a partial failure.
  const candidates = useMemo(
    () =>
      contacts?.filter(
        ({ ovUserId }) =>
          chosen.includes(ovUserId) || canBeAdded({ groupMembers, groupInvitations }, ovUserId),
      ) ?? null,
    [contacts, chosen, groupMembers, groupInvitations],
  );

  // A shorter list after filtering means that the person was chosen. From ['a', 'b'], toggling 'b'
  // gives ['a'], while 'c' removes nothing and is appended, giving ['a', 'b', 'c']. No id gets in
  // twice.
  function toggle(person: string) {
    const others = chosen.filter((id) => id !== person);
    setChosen(others.length < chosen.length ? others : [...chosen, person]);
  }
  // A falsy result of `run` keeps the page open with the choice intact, so the person can send
  // again.
  async function send() {
    if (await run(() => inviteMembers(group, chosen, expiry))) onClose();
  }
  // Does nothing while invitations are being sent, so the page isn't left before the outcome is
  // known.
  const close = () => !isBusy && onClose();

  // The button counts the chosen people: 1 gives "Invite 1 person", 2 gives "Invite 2 people", and
  // with 0 it is disabled.
  return (
    <Page
      title="Add Members"
      onBack={close}
      scrolls={false}
      top={
        <View style={styles.top}>
          <Text variant="note" color="mutedText">
            {chosen.length} selected
          </Text>
          <SectionLabel>INVITATION EXPIRY</SectionLabel>
          <ExpiryPicker isShort value={expiry} disabled={isBusy} onChange={setExpiry} />
          {problem !== '' && <Banner kind="error" message={problem} />}
        </View>
      }
      footer={
        <View style={styles.footer}>
          <Button
            label={`Invite ${chosen.length} ${chosen.length === 1 ? 'person' : 'people'}`}
            disabled={!chosen.length}
            busy={isBusy}
            busyLabel="Sending Invitations…"
            onPress={() => void send()}
          />
        </View>
      }
    >
      <PeoplePicker
        people={candidates}
        chosen={chosen}
        disabled={isBusy}
        onToggle={toggle}
        searchPlaceholder="Search your Orvanta contacts"
        emptyTitle="No eligible contacts found."
      />
    </Page>
  );
}

const styles = StyleSheet.create({
  top: { gap: spacing.small, paddingHorizontal: spacing.gutter, paddingBottom: spacing.snug },
  footer: { paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
