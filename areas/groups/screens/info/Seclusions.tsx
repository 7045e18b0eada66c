/*
 * Lists the private branches of a group that the user takes part in and, for managers, offers
 * members to start a new one without. Opening a listed branch and starting a new one end in the
 * same place: both produce a SeclusionAddress that goes to the open function, which pushes the
 * route. The candidate rows get that function as onStarted and hand it on to
 * startSeclusionDiscussion. Both lists are read from the group's store, so they follow its
 * changes.
 */
import { useRouter } from 'expo-router';
import { StyleSheet } from 'react-native';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { isManager, isStillMember } from '../../openGroup';
import type { GroupMemberRow } from '../../records';
import {
  addressOfSeclusion,
  type SeclusionAddress,
  startSeclusionDiscussion,
} from '../../seclusion/startSeclusion';
import { useGroup, useOpenGroup } from './groupContext';
import { Heading } from './Heading';
import { PersonEntry } from './PersonEntry';

/**
 * Both limits cut the list without a hint that more exist: of 7 branches the first 5 in store
 * order appear, and the other 2 have no row here.
 */
const maxShown = 5;
const maxCandidates = 12;

/** Discussions of the group without one of its members. */
export function Seclusions() {
  const group = useOpenGroup();
  const router = useRouter();
  const seclusions = useGroup((state) => state.mySeclusions);
  const canStart = useGroup(isManager);

  // The address is spread into the route parameters first, so parentConversationId is always that
  // of the group on this page, even if an address carried a field of the same name.
  const open = (address: SeclusionAddress) =>
    router.push({
      pathname: '/group-seclusion',
      params: { ...address, parentConversationId: group.conversationId },
    });
  // A missing or empty status counts as active. News replaces the word but not the colour, which
  // follows the status alone: a branch that is not active but has news reads "new" in the muted
  // colour.
  return (
    <Card style={styles.card}>
      <Icon name="shield-checkmark-outline" color="accent" />
      <Heading
        title="Seclusion Discussion"
        note="A separate encrypted branch for a private decision discussion. Excluded members remain in the ordinary Group and are not shown that the branch exists."
      />
      {seclusions.length > 0 && <SectionLabel>Your private branches</SectionLabel>}
      {seclusions.slice(0, maxShown).map((seclusion) => (
        <ListRow
          inset
          chevron
          key={seclusion.session_id}
          title={seclusion.title || 'Seclusion Discussion'}
          onPress={() => open(addressOfSeclusion(group, seclusion))}
        >
          <Text
            variant="overline"
            color={(seclusion.status || 'active') === 'active' ? 'success' : 'mutedText'}
          >
            {seclusion.has_news ? 'new' : seclusion.status || 'active'}
          </Text>
        </ListRow>
      ))}
      {canStart && <Candidates onStarted={open} />}
    </Card>
  );
}

/**
 * The filter runs before the cut, so the 12 places go to members who can really be excluded. With
 * 15 members, of whom one is the user and one has left, 13 remain and 12 are shown.
 */
function Candidates({ onStarted }: { onStarted: (address: SeclusionAddress) => void }) {
  const group = useOpenGroup();
  const members = useGroup((state) => state.groupMembers);
  // Users cannot exclude themselves, and a row whose member is no longer in the group offers
  // nothing to exclude.
  const canBeExcluded = (member: GroupMemberRow) =>
    member.user_id !== group.me && isStillMember(member);
  return (
    <>
      <Heading
        title="Start by excluding one member"
        note="The selected person remains a normal Group member and continues to use the main Group while this private branch runs."
      />
      {members
        .filter(canBeExcluded)
        .slice(0, maxCandidates)
        .map((member) => (
          <Candidate key={member.user_id} member={member} onStarted={onStarted} />
        ))}
    </>
  );
}

interface CandidateProps {
  member: GroupMemberRow;
  onStarted: (address: SeclusionAddress) => void;
}

/**
 * A component of its own because every row needs its own hook call for its task; a hook may not be
 * called inside the map above.
 */
function Candidate({ member, onStarted }: CandidateProps) {
  const group = useOpenGroup();
  // The task is looked up under the member's id, so starting with one person marks that person's
  // button as busy and not the whole list.
  const { isBusy } = useTaskOf(group.tasks, member.user_id);
  return (
    <PersonEntry
      name={member.display_name || 'Orvanta Member'}
      uid={member.user_id}
      avatar={member.photo_url}
    >
      <Button
        compact
        kind="quiet"
        label="SECLUDE"
        accessibilityLabel={`Seclude ${member.display_name || 'this member'}`}
        busy={isBusy}
        onPress={() => startSeclusionDiscussion(group, member, onStarted)}
      />
    </PersonEntry>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
});
