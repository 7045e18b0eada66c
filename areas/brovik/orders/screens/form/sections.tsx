/*
 * Builds the parts of the order form and lists them in jobFormSections, in the order they are
 * shown. The parts defined here take no props from the page: they read the shared form through
 * useJobForm, and those with inputs write back with edit, passing just the fields that change.
 * While an accepted request is in the form, isLocked turns off the client, garment, fabric,
 * pricing and delivery inputs. A part that may have nothing to show comes with an isShown test,
 * which the page asks before rendering it.
 */
import type { ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { FieldButton } from '@/ui/forms/FieldButton';
import { FieldGroup, PromptField } from '@/ui/forms/FieldGroup';
import { FieldLabel } from '@/ui/forms/FieldLabel';
import { FormSection } from '@/ui/forms/FormSection';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Segments } from '@/ui/Segments';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { ClientField } from '../../../clients/screens/ClientField';
import { garmentOf, wishedGarment } from '../../../garments/library';
import { FabricField } from '../../../garments/screens/FabricField';
import { GarmentPicker } from '../../../garments/screens/GarmentPicker';
import { policies } from '../../../policies/policies';
import { formatAmount } from '../../../records/money/formatAmount';
import { measurementFacts } from '../../../requests/wishFacts';
import { useSlice } from '../../../workspace/screens/useWorkspace';
import { chargesOf, type JobFormState } from '../../jobForm';
import { ScheduleFields } from '../ScheduleFields';
import { CarriedMedia, hasCarriedMedia } from './CarriedMedia';
import { useJobForm } from './useJobForm';

/**
 * Blanks the four client fields together, so that no id, account or phone of the earlier client
 * stays behind under a new name.
 */
const nobody = { selectedClientId: '', clientUid: '', clientName: '', clientPhone: '' };

function Client() {
  const { form, isLocked, edit } = useJobForm();
  const { selectedClientId, clientName, clientPhone, savedDraftOrder } = form;
  // The order of a request belongs to who has sent it, also once its draft is saved.
  if (isLocked || savedDraftOrder?.jobRequestId) {
    // A disabled button with just the name, so neither the book nor the free fields can put
    // another client on the order.
    return (
      <View style={styles.fields}>
        <FieldButton disabled label="Client" value={clientName} onPress={() => {}} />
      </View>
    );
  }
  // A choice from the book fills all four fields at once. Free text is offered only while no id is
  // chosen, and typing a name clears clientUid, so a name written by hand isn't tied to an account
  // left in the form. The link button brings the free fields back by clearing the id.
  return (
    <View style={styles.fields}>
      <ClientField
        label="Select Client"
        chosenId={selectedClientId}
        onChoose={({ id, clientUid, fullName, phone }) =>
          edit({ selectedClientId: id, clientUid, clientName: fullName, clientPhone: phone })
        }
      />
      {selectedClientId ? (
        <Button compact kind="link" label="Enter a new client" onPress={() => edit(nobody)} />
      ) : (
        <FieldGroup>
          <PromptField
            prompt="Or a name, for this job only"
            autoCapitalize="words"
            value={clientName}
            onChangeText={(text) => edit({ clientUid: '', clientName: text })}
          />
          <PromptField
            prompt="Phone"
            keyboardType="phone-pad"
            value={clientPhone}
            onChangeText={(text) => edit({ clientPhone: text })}
          />
        </FieldGroup>
      )}
    </View>
  );
}

/**
 * Another garment sets garmentAccepted back to false, since the acceptance was for the one before
 * and has to be given again. The number of pieces keeps just its digits: '12 pcs' becomes 12,
 * while an emptied field becomes 0, which is shown as an empty field and not as '0'.
 */
function Garment() {
  const { form, isLocked, edit } = useJobForm();
  return (
    <FormSection
      title="Choose a Garment"
      note="Select a professional garment template for this order."
    >
      <GarmentPicker
        name={form.garmentType}
        garment={garmentOf(form)}
        disabled={isLocked}
        onPick={(name, garment) =>
          edit({ ...wishedGarment(name, garment), garmentAccepted: false })
        }
        isAccepted={form.garmentAccepted}
        onAccept={() => edit({ garmentAccepted: true })}
      />
      <TextField
        multiline
        label="Style Description"
        placeholder="e.g. Senator suit with gold embroidery on collar..."
        editable={!isLocked}
        value={form.description}
        onChangeText={(description) => edit({ description })}
      />
      <View style={styles.row}>
        <View style={styles.cell}>
          <TextField
            label="No. of Pieces"
            placeholder="1"
            inputMode="numeric"
            editable={!isLocked}
            value={form.pieces ? String(form.pieces) : ''}
            onChangeText={(text) => edit({ pieces: Number(text.replace(/\D/g, '')) })}
          />
        </View>
        <YesNo
          label="Embroidery"
          value={form.embroidery}
          disabled={isLocked}
          onChange={(embroidery) => edit({ embroidery })}
        />
        <YesNo
          label="Lining"
          value={form.lining}
          disabled={isLocked}
          onChange={(lining) => edit({ lining })}
        />
      </View>
    </FormSection>
  );
}

interface YesNoProps {
  label: string;
  value: boolean;
  disabled: boolean;
  onChange: (value: boolean) => void;
}

/**
 * Segments work with the strings 'yes' and 'no', the form with a boolean, so the value is turned
 * one way for selected and back again in onSelect.
 */
const YesNo = ({ label, value, disabled, onChange }: YesNoProps) => (
  <View style={styles.answer}>
    <FieldLabel label={label} />
    <Segments
      question={label}
      segments={[
        { value: 'yes', label: 'Yes' },
        { value: 'no', label: 'No' },
      ]}
      selected={value ? 'yes' : 'no'}
      disabled={disabled}
      onSelect={(answer) => onChange(answer === 'yes')}
    />
  </View>
);

/**
 * Asks for the same facts that Measurements shows, so the section can't appear with an empty list.
 */
const hasMeasurements = (form: JobFormState): boolean => measurementFacts(form).length > 0;

function Measurements() {
  const { form } = useJobForm();
  return (
    <FormSection title="REQUEST MEASUREMENTS">
      <Facts tight facts={measurementFacts(form)} />
    </FormSection>
  );
}

/**
 * A change to 'client' also empties fabricCost, because its field disappears and an amount typed
 * earlier would stay in the form unseen. A change to 'tailor' spreads false, which adds nothing,
 * so the other fields stay as they are. Picking a fabric sets its name and globalFabricId in one
 * edit, so that the two match.
 */
function Fabric() {
  const { form, isLocked, edit } = useJobForm();
  const isSourced = form.fabricSource === 'tailor';
  return (
    <FormSection title="FABRIC">
      <Segments
        segments={[
          { value: 'client', label: 'Client supplied' },
          { value: 'tailor', label: 'Tailor sources' },
        ]}
        selected={form.fabricSource}
        disabled={isLocked}
        onSelect={(fabricSource) =>
          edit({ fabricSource, ...(fabricSource === 'client' && { fabricCost: '' }) })
        }
      />
      <FabricField
        value={form.fabricType}
        disabled={isLocked}
        onPick={({ id, name }) => edit({ fabricType: name, globalFabricId: id })}
      />
      <View style={styles.row}>
        <View style={styles.cell}>
          <TextField
            label="Qty (yards)"
            placeholder="e.g. 5"
            inputMode="decimal"
            editable={!isLocked}
            value={form.fabricQty}
            onChangeText={(fabricQty) => edit({ fabricQty })}
          />
        </View>
        {isSourced && (
          <View style={styles.cell}>
            <MoneyField
              label="Fabric Cost"
              placeholder="Fabric amount"
              editable={!isLocked}
              value={form.fabricCost}
              onChangeText={(fabricCost) => edit({ fabricCost })}
            />
          </View>
        )}
      </View>
    </FormSection>
  );
}

/**
 * The total goes into the form as the field gives it; the sums are left to PricingPreview, which
 * gets the same form. The note drops the word VAT when applyVat is off, so it agrees with the
 * preview below.
 */
function Pricing() {
  const { form, isLocked, edit } = useJobForm();
  return (
    <FormSection title="PRICING">
      <MoneyField
        label="Agreed Total"
        placeholder="Base service amount"
        editable={!isLocked}
        value={form.agreedTotal}
        onChangeText={(agreedTotal) => edit({ agreedTotal })}
      />
      <Text variant="note" color="mutedText">
        {`${form.applyVat ? 'VAT and service' : 'Service'} charges come on top, in the proforma invoice (PI).`}
      </Text>
      <Card padded={false}>
        <SwitchRow
          inset
          title="Apply VAT to this Proforma"
          note="Uses global VAT rate. Turn off for this transaction only."
          disabled={isLocked}
          value={form.applyVat}
          onChange={(applyVat) => edit({ applyVat })}
        />
      </Card>
      <PricingPreview form={form} />
    </FormSection>
  );
}

/**
 * Calculates nothing itself: chargesOf applies the policies to the form, and the rows just lay out
 * its results.
 */
function PricingPreview({ form }: { form: JobFormState }) {
  const rules = useSlice(policies, (now) => now);
  const charges = chargesOf(rules, form);
  const { fabricCost, vatPct, vanticPercent, fgcPercent, fgcAmount } = charges;
  // The third item decides whether a row is shown, and leaving it out counts as true. With a
  // fabricCost of 0 the Fabric Cost row is dropped, while VAT keeps its row even when it is off,
  // under a label that says so. The FGC row shows if either figure is above zero, so 0% with an
  // amount of 500 is still listed.
  const rows: [label: string, amount: number, isShown?: boolean][] = [
    ['Tailoring Cost', charges.subtotal],
    ['Fabric Cost', fabricCost, fabricCost > 0],
    [form.applyVat ? `VAT (${vatPct}%)` : 'VAT Disabled For This Proforma', charges.vatAmount],
    ['Gross Amount', charges.grossAmount],
    [`VANTIC - Brovik Manager Service Charge (${vanticPercent}%)`, charges.vanticAmount],
    [`FGC - Fabric Gateway Charge (${fgcPercent}%)`, fgcAmount, fgcPercent > 0 || fgcAmount > 0],
  ];
  // Formatted once for both places below, since the policy asks for the full amount due.
  const total = formatAmount(charges.total);
  return (
    <Card>
      <SectionLabel>Governed Pricing Preview</SectionLabel>
      <Facts
        tight
        facts={rows
          .filter(([, , isShown = true]) => isShown)
          .map(([label, amount]) => ({ label, value: formatAmount(amount) }))}
        total={{ label: 'Amount Due', value: total }}
      />
      <Facts tight facts={[{ label: 'Payment Policy — Full Funding Required', value: total }]} />
    </Card>
  );
}

/**
 * The form itself serves as the schedule, and what ScheduleFields reports goes to edit unchanged.
 */
function Timeline() {
  const { form, edit } = useJobForm();
  return (
    <FormSection title="TIMELINE">
      <ScheduleFields
        labels={{ due: 'Delivery Date', fitting: 'Fitting Date' }}
        schedule={form}
        onEdit={edit}
      />
    </FormSection>
  );
}

function Delivery() {
  const { form, isLocked, edit } = useJobForm();
  return (
    <FormSection title="DELIVERY METHOD">
      <Segments
        segments={[
          { value: 'pickup', label: 'Pickup' },
          { value: 'delivery', label: 'Delivery' },
        ]}
        selected={form.deliveryMethod}
        disabled={isLocked}
        onSelect={(deliveryMethod) => edit({ deliveryMethod })}
      />
    </FormSection>
  );
}

interface JobFormSection {
  /** Without it: always. */
  isShown?: (form: JobFormState) => boolean;
  /**
   * Rendered without props, so a new part has to take its data from useJobForm or another hook.
   */
  Section: ComponentType;
}

/** The parts of the form, from its top. */
export const jobFormSections: readonly JobFormSection[] = [
  { Section: Client },
  { Section: Garment },
  { Section: Measurements, isShown: hasMeasurements },
  { Section: Fabric },
  { Section: Pricing },
  { Section: Timeline },
  { Section: CarriedMedia, isShown: hasCarriedMedia },
  { Section: Delivery },
];

const styles = StyleSheet.create({
  fields: { gap: spacing.snug, paddingTop: spacing.small },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.snug },
  cell: { flex: 1, minWidth: 96 },
  answer: { flex: 1, minWidth: 96, gap: 6 },
});
