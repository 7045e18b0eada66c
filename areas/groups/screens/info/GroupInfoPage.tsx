/*
 * Lays out the group info page as one list: identity, creation, purpose and member search above
 * the member rows, further sections below them. The page puts the open group into GroupContext,
 * and the parts take the group and its state from there instead of getting them as props. The
 * search text lives in the page because it is typed in the list's header but filters the list's
 * rows. Which sections and buttons appear follows from the person's own role and membership.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import { Page } from '@/areas/people/screens/Page';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { dragDismissal } from '@/ui/dragDismissal';
import { IconButton } from '@/ui/IconButton';
import { SearchField } from '@/ui/SearchField';
import { Spinner } from '@/ui/Spinner';
import { SteadyList } from '@/ui/SteadyList';
import { Text } from '@/ui/Text';
import { sizes, spacing } from '@/ui/theme';
import { handleLeaveGroup } from '../../info/endings';
import { refreshGroupInfo, refreshing } from '../../info/loadGroupInfo';
import {
  isActiveMember,
  isManager,
  isStillMember,
  memberCount,
  type OpenGroup,
  ownRole,
} from '../../openGroup';
import { AddMembersPage } from './AddMembersPage';
import { Creation } from './Creation';
import { GroupContext, useGroup, useOpenGroup } from './groupContext';
import { Heading } from './Heading';
import { Identity, type KnownGroup, type ViewPhoto } from './Identity';
import { Invitations } from './Invitations';
import { MemberRow } from './MemberRow';
import { PastConversation } from './PastConversation';
import { Purpose } from './Purpose';
import { Seclusions } from './Seclusions';

interface GroupInfoPageProps {
  group: OpenGroup;
  known: KnownGroup;
  onViewPhoto: ViewPhoto;
  onClose: () => void;
}

/** Who is in the group and what it is for. Its managers run it from here. */
export function GroupInfoPage({ group, known, onViewPhoto, onClose }: GroupInfoPageProps) {
  // While the task named by `refreshing` runs, a spinner stands in for the refresh button, so a
  // second refresh can't be started from here.
  const { isBusy } = useTaskOf(group.tasks, refreshing);
  const members = useStore(group.store, (state) => state.groupMembers);
  const [text, setText] = useState('');
  // Keeps the members that isStillMember accepts and whose name fits the search. The phone is
  // passed as an empty string, so a search goes by the name, and a missing name counts as empty.
  // Memoized, so a render caused by the refresh state alone hands the list the same array and
  // doesn't filter again.
  const found = useMemo(
    () =>
      members.filter(
        (member) =>
          isStillMember(member) && fitsPerson({ name: member.display_name ?? '', phone: '' }, text),
      ),
    [members, text],
  );
  return (
    <GroupContext value={group}>
      <Page
        title="Group Info"
        onBack={onClose}
        scrolls={false}
        actions={
          isBusy ? (
            <View style={styles.spinner}>
              <Spinner size={22} />
            </View>
          ) : (
            <IconButton
              icon="refresh"
              label="Refresh"
              onPress={() => void refreshGroupInfo(group)}
            />
          )
        }
      >
        <SteadyList
          data={found}
          keyExtractor={({ membership_id, user_id }) => membership_id || user_id}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={dragDismissal}
          renderItem={({ item }) => <MemberRow member={item} />}
          ListHeaderComponent={
            <View style={styles.sections}>
              <Identity known={known} onViewPhoto={onViewPhoto} />
              <Creation />
              <Purpose />
              <MembersHead text={text} onSearch={setText} />
            </View>
          }
          ListFooterComponent={<MoreSections />}
        />
      </Page>
    </GroupContext>
  );
}

interface MembersHeadProps {
  text: string;
  onSearch: (text: string) => void;
}

/**
 * Heads the member rows. The count comes from the group's state and not from the rows found, so
 * typing a search leaves it unchanged. AddMembersPage is mounted only while isAdding is set, so
 * whatever state it holds itself starts anew at each opening.
 */
function MembersHead({ text, onSearch }: MembersHeadProps) {
  const count = useGroup(memberCount);
  const canAdd = useGroup(isManager);
  const [isAdding, setAdding] = useState(false);
  return (
    <>
      <View style={styles.members}>
        <Heading title="Members" note="Owner, Admins and active members" />
        <Text variant="label" color="softText">
          {count}
        </Text>
        {canAdd && <Button compact label="ADD" onPress={() => setAdding(true)} />}
      </View>
      <SearchField value={text} onChangeText={onSearch} placeholder="Search group members" />
      {isAdding && <AddMembersPage onClose={() => setAdding(false)} />}
    </>
  );
}

/**
 * The sections below the members, each with its own condition: invitations need a manager, the
 * past conversation and the ending need an active member, and Seclusions is drawn without a check
 * here.
 */
function MoreSections() {
  const canManage = useGroup(isManager);
  const mayParticipate = useGroup(isActiveMember);
  return (
    <View style={[styles.sections, styles.end]}>
      {canManage && <Invitations />}
      {mayParticipate && <PastConversation />}
      <Seclusions />
      {mayParticipate && <Ending />}
    </View>
  );
}

/**
 * Offers one way out, depending on the role: the owner can delete the group, everybody else,
 * administrators included, can leave it. The owner's button deletes nothing yet. It sets
 * deleteGroupConfirmVisible in the group's store, and GroupPages, which watches that flag, opens
 * the sheet where the name has to be typed.
 */
function Ending() {
  const group = useOpenGroup();
  // The comparison is made inside the selector, so the store triggers a render here when the
  // answer flips, not at every change of the group's state.
  const isOwner = useGroup((state) => ownRole(state) === 'owner');
  const { isBusy: isLeaving } = useTaskOf(group.tasks, 'leave');
  return (
    <Card style={styles.ending}>
      <Heading title="Group management" />
      {isOwner ? (
        <Button
          kind="danger"
          label="DELETE GROUP FOR EVERYONE"
          onPress={() => group.store.setState({ deleteGroupConfirmVisible: true })}
        />
      ) : (
        <Button
          kind="danger"
          label="LEAVE GROUP"
          busy={isLeaving}
          onPress={() => handleLeaveGroup(group)}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  spinner: {
    alignItems: 'center',
    justifyContent: 'center',
    width: sizes.touch,
    height: sizes.touch,
  },
  sections: { gap: spacing.snug, paddingHorizontal: spacing.gutter },
  end: { paddingTop: spacing.medium, paddingBottom: spacing.large },
  members: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    paddingTop: spacing.small,
  },
  ending: { gap: spacing.snug },
});
