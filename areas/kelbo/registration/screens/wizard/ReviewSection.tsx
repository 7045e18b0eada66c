/*
 * Sums up a draft before it is submitted: whose it is, what each checklist section still lacks,
 * and the button that sends it. Everything is worked out from the draft on each render, so an item
 * disappears from the list as soon as the draft has it. A row leads back to its section through
 * the wizard.
 */
import { REGISTRATION_COUNTRIES } from '@/contract/countries';
import {
  checklistLength,
  completedSections,
  missingForSection,
  nameOfItem,
  SECTIONS,
  textField,
} from '@/contract/kelbo/registrationForm';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { PanelCard, Surface } from '../../../workspace/screens/kit';
import type { WizardPartProps } from './ReviewPanel';

/** What is still missing, and the submission once nothing is. */
export function ReviewSection({ wizard, draft }: WizardPartProps) {
  const { isBusy } = useTaskOf(wizard.tasks);
  const { form_data: form, evidence } = draft;
  // Submitting needs every checklist section finished and no task running. The same value sets the
  // wording and colour at the top, so the button and the text agree.
  const isComplete = completedSections(form, evidence) === checklistLength;
  // Undefined for a country that is absent or not among the registration countries; both read as
  // "Country not selected".
  const country = REGISTRATION_COUNTRIES.find(({ value }) => value === form.country);
  return (
    <>
      <PanelCard>
        <Text variant="strong">{textField(form, 'legalName') || 'Untitled business'}</Text>
        <Text variant="note" color="mutedText">
          {country?.label ?? 'Country not selected'}
        </Text>
        <Text variant="note" color={isComplete ? 'accent' : 'pending'}>
          {isComplete
            ? 'Draft meets the provisional checklist.'
            : 'Complete the remaining sections.'}
        </Text>
      </PanelCard>
      <Surface>
        {SECTIONS.slice(0, checklistLength).map(({ title }, index) => {
          // The slice starts at zero, so the index here is also the index of the section in the
          // whole form. That is why it can go to missingForSection, nameOfItem and openSection as
          // it is; a slice from further on would need an offset.
          const missing = missingForSection(index, form, evidence);
          // Decides the note, the icon and its colour. Two missing keys give "2 item(s)
          // outstanding:" and their two names; none gives "Checklist complete".
          const { length } = missing;
          return (
            <ListRow
              key={title}
              inset
              chevron
              separator={index > 0}
              title={title}
              note={
                length > 0
                  ? `${length} item(s) outstanding: ${missing.map((key) => nameOfItem(index, key)).join(', ')}`
                  : 'Checklist complete'
              }
              leading={
                <Icon
                  name={length > 0 ? 'ellipse-outline' : 'checkmark-circle'}
                  color={length > 0 ? 'pending' : 'accent'}
                />
              }
              disabled={isBusy}
              onPress={() => wizard.openSection(index)}
            />
          );
        })}
      </Surface>
      <PanelCard>
        <Text variant="note" color="mutedText">
          Ridaviv Ozozaz will verify the business and your authority to act. Submission does not
          grant ownership or publish your profile.
        </Text>
        <Button
          label="Submit for Ridaviv Ozozaz review"
          disabled={!isComplete || isBusy}
          onPress={wizard.submit}
        />
      </PanelCard>
    </>
  );
}
