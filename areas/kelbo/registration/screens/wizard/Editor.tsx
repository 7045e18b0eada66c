/*
 * Shows the section that the draft's current_section points to: progress at the top, then the
 * fields, then the ways onward. The draft comes in as a prop and isn't changed here; typed changes
 * go to the wizard's saver and moves go through the wizard, which lead to a new draft being passed
 * in. The evidence, declaration and review sections get something extra beneath their fields. A
 * running task disables the fields and the buttons for moving.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import {
  checklistLength,
  completedSections,
  evidenceSection,
  missingForSection,
  reviewSection,
  SECTIONS,
} from '@/contract/kelbo/registrationForm';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { PanelCard } from '../../../workspace/screens/kit';
import { FormFields } from '../FormFields';
import { SectionBar } from '../RegistrationPage';
import { EvidenceRoom } from './EvidenceRoom';
import { ReviewPanel, type WizardPartProps } from './ReviewPanel';
import { ReviewSection } from './ReviewSection';

/**
 * Counted from zero like current_section, so this is the one headed "SECTION 7 OF 8".
 */
const declarationSection = 6;

/** One section of a registration that can be changed. */
export function Editor({ wizard, draft }: WizardPartProps) {
  const { isBusy } = useTaskOf(wizard.tasks);
  // Saving doesn't disable anything by itself. It only replaces the status text, so people can go
  // on typing meanwhile.
  const { status, isSaving } = useStore(wizard.saver.store);
  // The index counts from zero and the heading from one: at index 2 it says "SECTION 3",
  // continuing opens 3 and going back opens 1. The first section has no way back, and the review
  // section has no way onward.
  const { form_data: form, evidence, current_section: index } = draft;
  // An index that has no section falls back on the first one. Returning null is left for an empty
  // list of sections.
  const section = SECTIONS[index] ?? SECTIONS[0];
  if (!section) return null;
  // Counts finished checklist sections, for which the evidence matters as well as the answers. The
  // bar asks missingForSection about each one, but only below checklistLength, so the sections
  // after the checklist are not marked as finished.
  const done = completedSections(form, evidence);
  return (
    <>
      <ReviewPanel wizard={wizard} draft={draft} />
      <PanelCard style={styles.progress}>
        <View style={styles.line}>
          <Text variant="overline" color="mutedText">{`SECTION ${index + 1} OF 8`}</Text>
          <Text variant="note" accessibilityLiveRegion="polite" style={styles.status}>
            {isSaving ? 'Saving…' : status}
          </Text>
        </View>
        <SectionBar
          open={index}
          isComplete={(one) =>
            one < checklistLength && missingForSection(one, form, evidence).length === 0
          }
          disabled={isBusy}
          onOpen={wizard.openSection}
        />
        <Text variant="note" color="mutedText">
          {`${done} of ${checklistLength} checklist sections complete`}
        </Text>
      </PanelCard>
      <View>
        <Text variant="heading">{section.title}</Text>
        <Text variant="note" color="mutedText">
          {section.detail}
        </Text>
      </View>
      {section.note && <Text color="softText">{section.note}</Text>}
      <FormFields
        fields={section.fields}
        form={form}
        disabled={isBusy}
        onChange={(changes) => wizard.saver.change({ form_data: changes })}
      />
      {index === evidenceSection && <EvidenceRoom wizard={wizard} draft={draft} />}
      {index === declarationSection && (
        <Text variant="note" color="mutedText">
          Your public profile is a separate process. Supporting documents are not public profile
          content.
        </Text>
      )}
      {index === reviewSection && <ReviewSection wizard={wizard} draft={draft} />}
      <View style={styles.buttons}>
        {index < reviewSection && (
          <Button
            label="Save & continue"
            disabled={isBusy}
            onPress={() => wizard.openSection(index + 1)}
          />
        )}
        {index > 0 && (
          <Button
            kind="outlined"
            label="Previous section"
            disabled={isBusy}
            onPress={() => wizard.openSection(index - 1)}
          />
        )}
        <Button
          kind="outlined"
          label="Save and return to drafts"
          disabled={isBusy}
          onPress={wizard.returnToDrafts}
        />
        <Button kind="link" label="Save & exit" disabled={isBusy} onPress={wizard.leave} />
      </View>
      <DoublePressShield page={index} />
    </>
  );
}

const styles = StyleSheet.create({
  progress: { gap: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  status: { flex: 1, textAlign: 'right' },
  buttons: { gap: 10, marginTop: spacing.small },
});
