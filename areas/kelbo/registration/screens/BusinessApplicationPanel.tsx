/*
 * Takes a new business application through two steps, the identity and then the review with a
 * description. What is typed lives in a draft named after the desk, while the open step lives in
 * the desk's panels store, which BusinessProfilePage also reads to decide whether to show this
 * form. Continue hands the form to continueApplication, and the submit button hands it to
 * sendApplication along with callbacks that record what was sent and drop the draft.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { countryWithCode } from '@/contract/countries';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { CountryField } from '@/ui/forms/CountryField';
import { StepBar } from '@/ui/records/StepBar';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { joined } from '../../network/matches';
import { draftName } from '../../workspace/desk';
import { Heading, PanelCard, Row, Surface } from '../../workspace/screens/kit';
import { useDesk, useIsDeskBusy } from '../../workspace/screens/useDesk';
import { type ApplicationForm, emptyApplication } from '../application';
import { continueApplication, ownBusinessPanels, sendApplication } from '../ownBusinesses';

/**
 * The key "sent" is excluded because it is no typed text but the trace of an earlier attempt, and
 * form[key] has to fit a text field. The country has a field of its own, and the description is
 * asked for in the second step.
 */
const fields: [
  key: Exclude<keyof ApplicationForm, 'sent'>,
  label: string,
  placeholder: string,
  limit: number,
][] = [
  ['legalName', 'Legal name *', 'Registered legal name', 180],
  ['tradingName', 'Trading name', 'Optional', 180],
  ['category', 'Category *', 'Industry or business category', 180],
  ['registration', 'Registration number', 'Optional', 80],
];

const steps = ['01 · Business identity', '02 · Review & submit'];

/** The short application, where there is no guided registration. */
export function BusinessApplicationPanel() {
  const desk = useDesk();
  // Dropping the draft is left to two places: Cancel, and sendApplication, which receives dropForm
  // as its last argument.
  const [form, setForm, dropForm] = useDraft(draftName(desk, 'application'), emptyApplication);
  // While the desk is busy, submitting, going back and cancelling are disabled, so a running
  // submission can't be started twice or lose its form. Continue stays enabled.
  const isBusy = useIsDeskBusy();
  const panels = ownBusinessPanels(desk);
  // Steps count from 1, but StepBar and the names below count from 0: in step 2, open is 1 and
  // both parts of the bar are true.
  const step = useStore(panels, (now) => now.step);
  // Builds the handler for one field from the form of this render, which suits typing. The submit
  // button's callback runs later, perhaps after further changes, so it updates the newest form
  // instead.
  const change = (key: Exclude<keyof ApplicationForm, 'sent'>) => (text: string) =>
    setForm({ ...form, [key]: text });
  return (
    <>
      <Heading
        title="New business application"
        subtitle="Register your legal business identity for Ridaviv Ozozaz review."
      />
      <View style={styles.steps}>
        <StepBar steps={[true, step === 2]} open={step - 1} />
      </View>
      <View style={styles.names}>
        {steps.map((name, index) => (
          <Text
            key={name}
            variant="caption"
            color={index + 1 === step ? 'accent' : 'mutedText'}
            style={styles.name}
          >
            {name}
          </Text>
        ))}
      </View>
      {step === 1 ? (
        <>
          <PanelCard>
            <Text variant="strong">Legal identity</Text>
            <Text variant="note" color="mutedText">
              Use your registered legal business name. Fields marked * are required.
            </Text>
            {fields.map(([key, label, placeholder, limit]) => (
              <TextField
                key={key}
                label={label}
                placeholder={placeholder}
                maxLength={limit}
                value={form[key]}
                onChangeText={change(key)}
              />
            ))}
            <CountryField label="Country *" value={form.country} onChange={change('country')} />
          </PanelCard>
          <Button label="Continue" onPress={() => continueApplication(desk, form)} />
        </>
      ) : (
        <>
          <PanelCard>
            <Text variant="strong">{form.tradingName || form.legalName}</Text>
            <Text variant="note" color="mutedText">
              {joined(
                form.legalName,
                form.category,
                countryWithCode(form.country),
                form.registration,
              )}
            </Text>
            <TextField
              multiline
              label="Business description"
              placeholder="Describe the business (optional)"
              maxLength={4000}
              value={form.description}
              onChangeText={change('description')}
            />
          </PanelCard>
          <Surface>
            <Row
              icon="shield-outline"
              tint="pending"
              title="Verification required"
              detail="Ridaviv Ozozaz reviews your submission. A Business Passport is issued only after approval."
            />
          </Surface>
          <Button
            label="Submit for Ridaviv Ozozaz review"
            disabled={isBusy}
            onPress={() =>
              sendApplication(desk, form, (sent) => setForm((now) => ({ ...now, sent })), dropForm)
            }
          />
          <Button
            kind="outlined"
            label="Edit business identity"
            disabled={isBusy}
            onPress={() => panels.setState({ step: 1 })}
          />
        </>
      )}
      <Button
        kind="outlined"
        label="Cancel"
        disabled={isBusy}
        onPress={() => {
          // Both calls are needed: one discards what was typed, the other returns to the list and
          // sets the step back, so that the next application doesn't open at the review.
          dropForm();
          panels.setState({ isApplying: false, step: 1 });
        }}
      />
    </>
  );
}

/**
 * Each name takes an equal share of the row and so stands under its part of the bar.
 */
const styles = StyleSheet.create({
  steps: { flexDirection: 'row' },
  names: { flexDirection: 'row', gap: spacing.small },
  name: { flex: 1 },
});
