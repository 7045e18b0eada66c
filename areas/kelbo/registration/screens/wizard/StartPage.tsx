/*
 * The page before any draft is open: a button for a new registration, the saved drafts, and the
 * sections that lie ahead. The drafts come from the wizard's own list, whose loading, empty and
 * failed states are left to ListStatus. Pressing a card passes its draft to the saver, and the
 * wizard's screen leaves this page once the saver's store has one.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { RegistrationDraft } from '@/contract/kelbo/registration';
import {
  checklistLength,
  completedSections,
  SECTIONS,
  textField,
} from '@/contract/kelbo/registrationForm';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ListStatus } from '@/ui/ListStatus';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';
import { PanelCard, Row, Section, Surface } from '../../../workspace/screens/kit';
import type { Wizard } from '../../wizard';
import { reviewLabels } from './ReviewPanel';

/** What somebody has begun, and the way to a new registration. */
export function StartPage({ wizard }: { wizard: Wizard }) {
  // The status matters for more than the list: a new registration can't be started while the saved
  // ones are still loading.
  const { rows: drafts, status } = useStore(wizard.drafts.store);
  const { isBusy } = useTaskOf(wizard.tasks);
  // The cards pass on the draft as it is in the list, without fetching it first. In the journey
  // the index counts from zero, so the first section reads "01"; the fixed zero in front suits up
  // to nine sections.
  return (
    <>
      <PanelCard>
        <Text variant="heading">Establish your business identity</Text>
        <Text color="softText">
          Build a trusted business presence through a guided application. Start now, save securely
          and return whenever you are ready.
        </Text>
        <Button
          label="Start business registration"
          disabled={status === 'loading' || isBusy}
          onPress={wizard.start}
        />
        <Text variant="note" color="mutedText">
          Registration establishes identity and authority. Your public Business Profile is separate.
        </Text>
      </PanelCard>
      <Section title="Continue your application" />
      <ListStatus
        list={wizard.drafts}
        empty={{ icon: 'documents-outline', title: 'No saved business applications yet.' }}
      />
      {drafts.map((draft) => (
        <DraftCard key={draft.id} draft={draft} onOpen={() => wizard.saver.open(draft)} />
      ))}
      <Section title="Your registration journey" />
      <Surface>
        {SECTIONS.map(({ title, detail, icon }, index) => (
          <Row
            key={title}
            icon={icon}
            title={`0${index + 1} · ${title}`}
            detail={detail}
            divider={index > 0}
          />
        ))}
      </Surface>
    </>
  );
}

/**
 * A draft with a review shows how that stands, and one without shows the section it was left at.
 * If that index has no section, the text is "Business identity". An empty legal name reads
 * "Untitled business".
 */
function DraftCard({ draft, onOpen }: { draft: RegistrationDraft; onOpen: () => void }) {
  const colors = useColors();
  const { form_data: form, evidence, review, current_section } = draft;
  // Used for the words and for the width of the bar, so the two agree. With a checklist of 8, for
  // example, 2 finished sections would fill 25% of it, and none leaves it empty.
  const done = completedSections(form, evidence);
  return (
    <PanelCard>
      <Touchable onPress={onOpen} style={styles.card}>
        <Text variant="strong">{textField(form, 'legalName') || 'Untitled business'}</Text>
        <Text variant="note" color="softText">
          {review
            ? reviewLabels[review.status]
            : (SECTIONS[current_section]?.title ?? 'Business identity')}
        </Text>
        <Text variant="note" color="mutedText">
          {`${done} of ${checklistLength} checklist sections complete`}
        </Text>
        <View style={[styles.bar, { backgroundColor: colors.pressed }]}>
          <View
            style={[
              styles.bar,
              { width: `${(done / checklistLength) * 100}%`, backgroundColor: colors.accent },
            ]}
          />
        </View>
        <Text variant="label" color="accent">
          Continue registration ›
        </Text>
      </Touchable>
    </PanelCard>
  );
}

/**
 * The track and its filled part share the bar style, so their height and corners match. The colour
 * and the width are added in place, since they depend on the theme and the draft.
 */
const styles = StyleSheet.create({
  card: { gap: 6, borderRadius: radii.small },
  bar: { height: 4, marginVertical: 0, borderRadius: 2, marginBottom: spacing.tiny / 2 },
});
