/*
 * Shows one step of group creation at a time inside a common page frame. The current step comes
 * from the store of a studio object kept for the life of the page, and nextSteps turns it into the
 * footer button's label, target and enabling rule. The step components receive that same studio
 * object. The last step hands it to createGroup, and a resulting group goes to onFounded.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Page } from '@/areas/people/screens/Page';
import { useTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { IconButton } from '@/ui/IconButton';
import { spacing } from '@/ui/theme';
import { createGroup, type FoundedGroup } from '../../founding/createGroup';
import { openStudio, type StudioState, type StudioStep } from '../../founding/studio';
import { useInvitable } from '../people/useInvitable';
import { DetailsStep } from './DetailsStep';
import { MembersStep } from './MembersStep';
import { ReviewStep } from './ReviewStep';
import { StudioStages } from './StudioStages';

interface StudioPageProps {
  me: string;
  onClose: () => void;
  onFounded: (group: FoundedGroup) => void;
}

/**
 * A step without next is the last one: its button creates the group instead of moving on.
 */
const nextSteps: Record<
  StudioStep,
  { label: string; next?: StudioStep; isReady: (state: StudioState) => boolean }
> = {
  details: {
    label: 'Next: Add Members',
    next: 'members',
    // A name made of spaces trims to nothing and keeps the button disabled.
    isReady: ({ name }) => name.trim() !== '',
  },
  members: {
    label: 'Review Group',
    next: 'review',
    // One invitee is too few, two are enough. The review step repeats the rule, so a list that has
    // shrunk by then blocks creation as well.
    isReady: ({ invitees }) => invitees.length >= 2,
  },
  review: { label: 'Create Group', isReady: ({ invitees }) => invitees.length >= 2 },
};

/** Sets up a new group in three steps. */
export function StudioPage({ me, onClose, onFounded }: StudioPageProps) {
  // The function form keeps one studio across renders; a later change of me does not replace it.
  const [studio] = useState(() => openStudio(me));
  const state = useStore(studio.store);
  // May have no value yet: MembersStep gets it as it is, ReviewStep gets an empty list instead.
  const people = useInvitable(me);
  const { step, error } = state;
  const { isBusy } = useTaskOf(studio.tasks);
  const { label, next, isReady } = nextSteps[step];

  async function create() {
    const group = await createGroup(studio);
    if (group) onFounded(group);
  }
  function goBack() {
    // Back does nothing while a task runs. Otherwise the studio tries to go back first, and the
    // page closes if it could not.
    if (!isBusy && !studio.goBack()) onClose();
  }

  return (
    <Page
      title="Create Group"
      onBack={goBack}
      scrolls={step !== 'members'}
      actions={<IconButton icon="close" label="Close" disabled={isBusy} onPress={onClose} />}
      top={
        <View style={styles.top}>
          <StudioStages step={step} isCreating={isBusy} />
          {error !== '' && <Banner kind="error" message={error} />}
        </View>
      }
      footer={
        <View style={styles.footer}>
          <Button
            label={label}
            disabled={!isReady(state)}
            busy={isBusy}
            busyLabel="Creating Group…"
            onPress={next ? () => studio.change({ step: next }) : () => void create()}
          />
          {/* "Create Group" takes the place of "Review Group". */}
          <DoublePressShield page={step} />
        </View>
      }
    >
      {step === 'details' && <DetailsStep studio={studio} />}
      {step === 'members' && <MembersStep studio={studio} people={people} />}
      {step === 'review' && <ReviewStep studio={studio} people={people ?? []} />}
    </Page>
  );
}

const styles = StyleSheet.create({
  top: { gap: spacing.snug, paddingHorizontal: spacing.gutter, paddingBottom: spacing.medium },
  footer: { paddingHorizontal: spacing.gutter, paddingVertical: spacing.snug },
});
